/*
 * Starts the keyboard, the growing fields, the dialogs, the banner and the theme, then hands the
 * navigation its set-up checks and publishes three functions as services.
 */
import { $ } from '../core/basics/dom';
import { door } from '../core/door';
import { publish } from '../core/services';
import { onTimer } from '../core/timers';
import { askConfirm, installConfirm } from './dialogs/confirm';
import { installPicker } from './dialogs/picker';
import { installGrowingFields } from './growing-fields';
import { installKeyboard } from './keyboard';
import { dropStrayClicks } from './kit/buttons';
import { back } from './nav';
import { setUpChecks } from './nav/ports';
import { aiBlocks, lacksAny, noAiApply, profileBlocks } from './nav/set-up';
import { installBanner } from './notices/banner';
import { installTheme } from './theme';

declare module '../core/services' {
  interface Services {
    HalcyraAskConfirm: typeof askConfirm;
    HalcyraEnterSends(): boolean;
    HalcyraSpellOn(): boolean;
  }
}

/** Sets up the panel around the screens. */
export function installChrome(): void {
  dropStrayClicks($('app-root'));
  installKeyboard();
  installGrowingFields();
  installConfirm();
  installPicker();
  installBanner();
  installTheme();
  setUpChecks.join({ lacksAny, profileBlocks, aiBlocks });
  onTimer('set-up fade', noAiApply);
  // Only the back buttons already in the page get the listener, so the markup must be there before
  // this runs.
  for (const button of document.querySelectorAll('.back-btn')) button.addEventListener('click', back);
  publish('HalcyraAskConfirm', askConfirm);
  // Wrapped, so that the setting is asked for at each call and not fixed when the panel starts.
  publish('HalcyraEnterSends', () => door.setUp.enterSends());
  publish('HalcyraSpellOn', () => door.setUp.spellOn());
}
