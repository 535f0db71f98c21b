/*
 * Ties the guided tour to the running app. The hooks read the route, the view and the settings at
 * each call, so the tour's timer notices a change while it runs. Once `tourSeen` is stored, the
 * automatic start stays off. At an announced end `finish` runs before `said`, so the jump to the
 * hub comes before the notice.
 */
import { askConfirm } from '../../chrome/dialogs/confirm';
import { releaseField } from '../../chrome/keyboard';
import { tourGo } from '../../chrome/nav';
import { route } from '../../chrome/screens';
import { tween } from '../../chrome/tween';
import { door } from '../../core/door';
import { session } from '../../core/session';
import { sharedCfg } from '../../core/settings';
import { view } from '../../core/view';
import type { TourEnv } from './env';

const NOTICES = {
  done: { title: 'Tutorial finished', msg: 'You can replay it any time from Settings > Replay tutorial.' },
  skipped: { title: 'Tutorial skipped', msg: 'You can start it again from Settings > Replay tutorial.' },
  call: { title: 'You are in a call', msg: 'Start the tutorial again when the call ends.' },
};

export const notice = (about: keyof typeof NOTICES): void =>
  askConfirm({ ...NOTICES[about], yes: 'OK', tone: 'primary', single: true });

const seen = (): boolean => sharedCfg().tourSeen === true;

/** What the tour gets of the app in either host. Each host lays its own over these. */
export const sharedHooks = {
  tween,
  screen: () => route.screen,
  go: tourGo,
  release: releaseField,
  ready: () => view.panelOpen && !view.lockShown,
  seen,
  markSeen(): void {
    // A replay finds the flag set and writes no settings.
    if (!seen()) door.cfg.update({ tourSeen: true });
  },
  hasHistory: () => door.chat.historyLength() > 0 || door.threads.list().length > 0,
  hasZoi: () => session.ownerId !== null,
  // A quiet end leaves the player on the screen they went to.
  finish(quiet): void {
    if (!quiet) tourGo('hub');
  },
  said: notice,
} satisfies TourEnv;
