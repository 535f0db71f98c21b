import { defineScreen } from '../../chrome/screens';
import { applyTheme, wantsDark } from '../../chrome/theme';
import { $, setHidden } from '../../core/dom';
import { door } from '../../core/door';
import { REMOTE } from '../../core/host-env';
import { log } from '../../core/log';
import { sharedCfg } from '../../core/settings';

const themeRows = () => document.querySelectorAll<HTMLElement>('#scr-appearance [data-theme]');
const shiftSegments = () => document.querySelectorAll<HTMLElement>('#cv-iconpos [data-shift]');

function syncAppearance(): void {
  const dark = wantsDark();
  for (const row of themeRows()) {
    const check = row.querySelector('.row-check');
    if (check) setHidden(check, (row.dataset.theme === 'dark') !== dark);
  }
}

function syncIconShift(): void {
  const segments = shiftSegments();
  const shift = Math.min(Math.max(Number(sharedCfg().iconShift) || 0, 0), segments.length - 1);
  for (const segment of segments) segment.classList.toggle('on', Number(segment.dataset.shift) === shift);
}

function chooseTheme(row: HTMLElement): void {
  const theme = row.dataset.theme === 'dark' ? 'dark' : 'light';
  door.cfg.update({ theme });
  log.info('settings', 'appearance', { theme });
  applyTheme();
  syncAppearance();
}

function chooseShift(segment: HTMLElement): void {
  door.cfg.update({ iconShift: Number(segment.dataset.shift) });
  syncIconShift();
}

export function installAppearance(): void {
  defineScreen({
    name: 'appearance',
    depth: 2,
    onShow() {
      syncAppearance();
      syncIconShift();
      setHidden($('cv-iconpos'), REMOTE);
    },
  });
  for (const row of themeRows()) row.addEventListener('click', () => chooseTheme(row));
  for (const segment of shiftSegments()) segment.addEventListener('click', () => chooseShift(segment));
}
