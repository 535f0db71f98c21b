/*
 * Fits the shared interface into the phone app. Installing it hands the frame, the system bars and
 * the browser their phone versions, most of which pass the work to the native side, and publishes
 * the functions that are reached by a global name. After that, control comes in from outside: a
 * tapped notification goes through openFrom, and a change of the page's visibility either stores
 * the open rows or redraws.
 */
import { defaultClock } from '../chatkit/thread/rules/clock';
import { drawPicker, hidePicker, openPicker } from '../chrome/dialogs/picker';
import { frame, type Target } from '../chrome/frame';
import { layoutFullPage } from '../chrome/full-page';
import { nav, show } from '../chrome/nav';
import { render, route } from '../chrome/screens';
import { refreshWallGeometry, systemBars } from '../chrome/theme/wallpaper';
import { setNote } from '../core/basics/dom';
import { door } from '../core/door';
import { log } from '../core/log';
import { publish } from '../core/services';
import { session } from '../core/session';
import { onTimer } from '../core/timers';
import { goTo } from '../screens/messages/go-to';
import { storeOpenRows } from '../screens/people/rows/edit';
import { browser } from '../screens/web-pages';
import { backPressed } from './back-button';
import { speech } from './native';

declare module '../core/services' {
  interface Services {
    HalcyraNav: typeof nav;
    HalcyraBackPressed: typeof backPressed;
    HalcyraOpenPicker: typeof openPicker;
    HalcyraPickerRedraw: typeof drawPicker;
    HalcyraPickerHide(): void;
    HalcyraPickerNote(text: string): void;
    HalcyraRefreshWallGeo: typeof refreshWallGeometry;
  }
}

function openFrom(target?: Target | null): void {
  if (!target) return;
  // Checked first, because a target for another Zoi must not open in the chats of the one played
  // now. A target that names no Zoi passes.
  if (target.zoi && String(target.zoi) !== session.ownerId) {
    log.info('phone', 'a notification for a Zoi who is not played now: the phone app does not switch Ruza');
  } else if (session.ownerId && door.people.tooYoung(session.ownerId)) {
    log.info('phone', 'banner tapped, but this Zoi is too young for a phone; not opening');
  } else {
    log.info('phone', `banner tapped; opening ${target.app}`);
    goTo(target, true);
  }
}

function backOut(): void {
  // On the hub there is nothing further back, so this does nothing there.
  if (route.screen !== 'hub') show('hub', 'pop');
}

/** An app that has left the screen may be killed without another word. Once back, the open chat is read. */
function leftOrBack(): void {
  // Storing has to happen on the way out, since no later event is certain to come.
  if (document.hidden) storeOpenRows();
  else render();
}

/** On a phone the panel is the whole page, between the system bars. */
export function installFrame(): void {
  frame.join({ layout: layoutFullPage, backOut, openFrom });
  systemBars.join({
    setBackdrop: async (paint) => speech('setBackdrop')?.setBackdrop(paint),
    // Null stands for insets that are unknown because the native side does not offer them.
    getInsets: async () => (await speech('getInsets')?.getInsets()) ?? null,
  });
  browser.join({
    // Without a native side the optional call gives undefined, which is turned into a rejection so
    // that the caller learns that nothing opened.
    openUrl: async (url) => speech('openUrl')?.openUrl({ url }) ?? Promise.reject(new Error('no browser')),
  });
  document.addEventListener('visibilitychange', leftOrBack);
  // The hour has to be asked for, because hour12 is resolved only for a format that shows hours.
  defaultClock(new Intl.DateTimeFormat(undefined, { hour: 'numeric' }).resolvedOptions().hour12);
  publish('HalcyraNav', nav);
  publish('HalcyraBackPressed', backPressed);
  publish('HalcyraOpenPicker', openPicker);
  publish('HalcyraPickerRedraw', drawPicker);
  publish('HalcyraPickerHide', () => hidePicker());
  publish('HalcyraPickerNote', (text) => setNote('pk-note', text));
  publish('HalcyraRefreshWallGeo', refreshWallGeometry);
  // Measured once now and then again on the timer, so a later change of the geometry is picked up
  // too.
  void refreshWallGeometry();
  onTimer('wallpaper geometry', refreshWallGeometry);
  layoutFullPage();
}
