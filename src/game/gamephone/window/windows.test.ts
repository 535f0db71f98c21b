/*
 * Checks which windows count as covering the phone, and how the log line names what is on screen.
 * Each case of the table sets one other window beside the phone, whose z_order of 10 is the height
 * to beat.
 */
import { expect, it } from 'vitest';
import type { BlockingReport, GameWindow } from '../../../core/commands/ui';
import { coverList, onScreenLine } from './windows';

const phone: GameWindow = { ui_type: 'Smartphone', z_order: 10 };
const map: GameWindow = { ui_type: 'CityMap', layer: 'Game', z_order: 11 };

// Only a strictly higher z_order covers, so a window level at 10 does not. The guide box silences
// the whole list unless a popup is the primary blocker.
it.each<[string, GameWindow, BlockingReport, string[]]>([
  ['an app above it', map, {}, ['CityMap/Game@11']],
  ['a window without names', { z_order: 20 }, {}, ['?/@20']],
  ['a window level with it', { ...map, z_order: 10 }, {}, []],
  ['a tooltip', { ...map, ui_type: 'Tooltip' }, {}, []],
  ['a toast on another layer', { ...map, ui_type: 'CommonToastList' }, {}, []],
  ['the cheat layer', { ...map, layer: 'Cheatbox' }, {}, []],
  ['the guide box', map, { cat_talk: true }, []],
  [
    'a popup over the guide box',
    map,
    { cat_talk: true, primary_kind: 'popup' },
    ['CityMap/Game@11', 'popup'],
  ],
])('what covers the phone with %s', (_, other, blocking, names) => {
  expect(coverList({ windows: [phone, other], blocking }, phone)).toEqual(names);
});

// Twelve letters in reverse order show that sorting precedes the cut: A to J are named, K and L
// counted.
it('names ten windows and counts the rest', () => {
  const others = [...'LKJIHGFEDCBA'].map((ui_type) => ({ ui_type }));
  expect(onScreenLine({ windows: [phone, { ui_type: 'Hud' }, ...others] })).toMatch(
    /^A\/@0, B.*J\/@0 \(\+2 more\)$/,
  );
});
