import { sharedCfg } from '../../core/settings';
import { onTimer } from '../../core/timers';
import { themeIcons } from './dark-icons';
import { darkOn, repaintWalls } from './wallpaper';

/** Until then a phone keeps the theme that its boot module put on the first frame. */
let installed = false;

export function wantsDark(): boolean {
  try {
    return sharedCfg().theme === 'dark';
  } catch {
    return false;
  }
}

/** Brings the page in line with the setting. */
export function applyTheme(): void {
  if (!installed) return;
  const dark = wantsDark();
  const switched = dark !== darkOn();
  if (switched) {
    document.documentElement.classList.toggle('hc-dark', dark);
    repaintWalls();
  }
  themeIcons(dark, switched);
}

export function installTheme(): void {
  onTimer('theme', () => {
    installed = true;
    applyTheme();
  });
  onTimer('theme, with the settings read', applyTheme);
}
