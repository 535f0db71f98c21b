// @vitest-environment happy-dom

import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { loadPage } from '../../../tests/support/page';
import { $, isHidden } from '../../core/basics/dom';
import { frame } from '../frame';
import { hideBanner, installBanner, notify } from './banner';
import { fitText } from './banner-fit';

const layout = vi.fn();
/**
 * Calls that leave out the key are about the same chat, so a second one counts as an update while
 * the banner is up.
 */
const text = (words: string, key = 'dm:1_2') => notify({ key, app: 'dms', title: 'Ines', text: words });
const shown = () => (isHidden($('banner')) ? null : $('bn-text').textContent);

beforeEach(() => {
  vi.useFakeTimers();
  loadPage();
  vi.spyOn(frame, 'layout').mockImplementation(layout);
  layout.mockClear();
});

afterEach(() => {
  // The banner's state lives in its module and outlasts a test. Hiding it before the real timers
  // return also clears its fake timer.
  hideBanner(true);
  vi.useRealTimers();
});

// The limit of 105 includes the ellipsis, so 106 letters keep 104. In the last row the cut at 104
// would split an emoji of two units, so 51 whole ones stay.
it.each([
  [' two\n\nlines ', 'two lines'],
  ['a'.repeat(105), 'a'.repeat(105)],
  ['a'.repeat(106), `${'a'.repeat(104)}…`],
  [`${'a'.repeat(100)} broken`, `${'a'.repeat(100)}…`],
  [`a${'😀'.repeat(60)}`, `a${'😀'.repeat(51)}…`],
])('fits text %#', (words, fitted) => {
  expect(fitText(words)).toBe(fitted);
});

// The second text at 4000 moves the end to 9000. It still shows at 8900 and is gone by 9300, after
// the slide of 220. `layout` runs once for the drop and once for the removal.
it('gives a second text of the same chat the same banner, and five new seconds', () => {
  text('first');
  vi.advanceTimersByTime(4000);
  text('second');
  expect([layout.mock.calls.length, $('banner').style.opacity]).toEqual([1, '']);
  vi.advanceTimersByTime(4900);
  expect(shown()).toBe('second');
  vi.advanceTimersByTime(400);
  expect([shown(), layout.mock.calls.length]).toEqual([null, 2]);
});

// An update needs the same key and the phase 'up'. The first row changes the key; in the second,
// 5100 falls within the slide away that began at 5000.
it.each([
  ['from another chat', 1000, 'dm:1_3'],
  ['while it slides away', 5100, 'dm:1_2'],
])('drops in again for a text %s', (_, after, key) => {
  text('first');
  vi.advanceTimersByTime(after);
  text('second', key);
  expect($('banner').style.opacity).toBe('0');
  vi.advanceTimersByTime(4900);
  expect([shown(), $('banner').style.opacity]).toEqual(['second', '']);
});

it('opens the chat of the text that it shows, once for a double click', () => {
  const openFrom = vi.fn();
  vi.spyOn(frame, 'openFrom').mockImplementation(openFrom);
  installBanner();
  notify({ key: 'dm:1_3', app: 'dms', target: { app: 'dms', id: '3' } });
  notify({ key: 'dm:1_2', app: 'dms', target: { app: 'dms', id: '2' } });
  $('banner').click();
  // Still within the slide of 220, so the banner can be clicked, but the first click has already
  // taken its target.
  vi.advanceTimersByTime(120);
  $('banner').click();
  expect(openFrom.mock.calls).toEqual([[{ app: 'dms', id: '2' }]]);
});
