// @vitest-environment happy-dom
import { beforeEach, expect, it } from 'vitest';
import { clockText, defaultClock, learnClock, loadClockFormat } from './clock';

// The format is held in the module, so clearing the storage is not enough: loading from the empty
// storage sets it back to null.
beforeEach(() => {
  localStorage.clear();
  loadClockFormat();
});

it.each([
  ['08:15 PM', '07:05 PM', '7:05'],
  ['8:15 PM', '7:05 PM', '7:05'],
  ['20:15', '19:05', '19:05'],
  ['오후 8:15', '오후 7:05', '7:05'],
])('learns from %j once, and remembers it', (shown, full, bare) => {
  expect([learnClock(shown, 20, 15), learnClock(shown, 20, 15)]).toEqual([true, false]);
  // Reads the format back from storage, so the texts below also prove that it was stored.
  loadClockFormat();
  expect([clockText('19:05'), clockText('19:05', true)]).toEqual([full, bare]);
});

// At 20:15, 8:08 is seven minutes off, more than the five allowed, and 9 is not the hour on either
// clock. 12:15 at noon fits both clocks, so it cannot tell them apart.
it.each([
  ['8:08 PM', 20],
  ['9:15 PM', 20],
  ['12:15', 12],
  ['soon', 20],
])('learns nothing from %j at %i:15', (shown, hour) => {
  expect(learnClock(shown, hour, 15)).toBe(false);
  expect(clockText('19:05')).toBe('19:05');
});

it('knows the morning by the word for the evening', () => {
  learnClock('오후 8:15', 20, 15);
  expect(clockText('09:30')).toBe('오전 9:30');
  learnClock('8:15 PM', 20, 15);
  expect(clockText('09:30')).toBe('9:30 AM');
});

it.each([
  [true, ['12:30 AM', '12:30 PM']],
  [false, ['00:30', '12:30']],
])("falls back to the phone's own hours without storing that", (h12, shown) => {
  defaultClock(h12);
  expect(['00:30', '12:30'].map((time) => clockText(time))).toEqual(shown);
  expect(clockText('yesterday')).toBe('yesterday');
  expect(localStorage.getItem('hc_clock')).toBeNull();
});
