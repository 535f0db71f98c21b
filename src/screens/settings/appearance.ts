/*
 * Runs the Appearance screen, with its theme rows and the segments for the icon's shift. Both
 * choices are written through `door.cfg.update`. A tap on a theme is stored first, then applied,
 * then drawn, and the same drawing function serves as the screen's redraw.
 */
import { drawTick } from '../../chrome/kit/rows';
import { drawSegments, wireSegments } from '../../chrome/kit/segments';
import type { Setting } from '../../chrome/kit/switch';
import { defineScreen } from '../../chrome/screens';
import { applyTheme, wantsDark } from '../../chrome/theme';
import { $, setHidden } from '../../core/basics/dom';
import { clamp } from '../../core/basics/numbers';
import { door } from '../../core/door';
import { log } from '../../core/log';
import { sharedCfg } from '../../core/settings';

const themeRows = () => document.querySelectorAll<HTMLElement>('#scr-appearance [data-theme]');

const SHIFT_MAX = 3;

const iconShift: Setting<string> = {
  // A missing or non-numeric value counts as 0 and the rest is held within 0 to 3, so 7 reads as
  // "3". Segments work with strings, hence the conversion both ways.
  get: () => String(clamp(Number(sharedCfg().iconShift) || 0, 0, SHIFT_MAX)),
  set: (shift) => door.cfg.update({ iconShift: Number(shift) }),
};

function syncAppearance(): void {
  // Comparing the two booleans ticks the dark row in dark mode and the other in light mode.
  for (const row of themeRows()) drawTick(row, (row.dataset.theme === 'dark') === wantsDark());
  drawSegments($('icon-shift'), iconShift.get());
}

function chooseTheme(row: HTMLElement): void {
  const theme = row.dataset.theme === 'dark' ? 'dark' : 'light';
  door.cfg.update({ theme });
  log.info('settings', 'appearance', { theme });
  applyTheme();
  syncAppearance();
}

export function installAppearance({ iconPosition }: { iconPosition: boolean }): void {
  setHidden($('cv-iconpos'), !iconPosition);
  defineScreen({ name: 'appearance', depth: 2, redraw: syncAppearance });
  for (const row of themeRows()) row.addEventListener('click', () => chooseTheme(row));
  wireSegments($('icon-shift'), iconShift);
}
