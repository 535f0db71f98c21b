/** Announces the new texts in each snapshot: by the app's banner while it is in front, else by a notification. */
import { frame } from '../../chrome/frame';
import { notify } from '../../chrome/notices/banner';
import { route } from '../../chrome/screens';
import { sameLoad } from '../../core/async';
import { door } from '../../core/door';
import { device } from '../../core/host-env';
import { publish } from '../../core/services';
import { screensApi } from '../../screens/phone-api';
import { linkEnded } from '../link/ended';
import { notifier, onAppEvent, quietly } from '../native';
import { playedId, replica } from '../replica/record';
import { snapshotTaken } from '../replica/steps';
import { type Chats, type Found, preview, scan, targetOf } from './scan';

const ASKED = 'hc_notif_asked';
/** By then the screens stand, and can open the chat whose notification started the app. */
const LAUNCH_AFTER_MS = 1500;

const watch = {
  /**
   * All ids seen with that Zoi of that save: an older copy of it lacks some, which are no news when the newest copy
   * comes back. Null, which an empty set is not, before the first look.
   */
  known: null as Set<string> | null,
  /** The save and the Zoi that they are for. */
  played: '',
  /** The keys of the notifications that the phone shows. */
  shown: new Set<string>(),
  foreground: true,
  asked: false,
};

const notifications = {
  seen,
  scan: (chats: Chats) => scan(chats, watch.known),
  setForeground(on: boolean): void {
    watch.foreground = on;
  },
};

declare module '../../core/services' {
  interface Services {
    HalcyraNotifyRemote: typeof notifications;
  }
}

const onScreen = ({ app, other }: Found): boolean =>
  app === 'talk' ? screensApi.isVisible('halcyra') : screensApi.isVisible('thread') && route.openId === other;

function announce(found: Found, zoi: string, unread: number): void {
  const { key, app, other, name, text, msg } = found;
  if (!watch.foreground || document.hidden) {
    const shown = { key, title: 'Nimbla', text: preview(found), app, other: other ?? '', zoi, msg, unread };
    watch.shown.add(key);
    void quietly(() => notifier('notify')?.notify(shown));
  } else if (!onScreen(found)) notify({ key, app, title: name, text, target: { app, id: other, zoi, msg } });
}

/** Once for each install. */
function askPermission(): void {
  const plugin = notifier('notify');
  if (watch.asked || !plugin) return;
  watch.asked = true;
  if (device.get(ASKED) !== '1' && device.set(ASKED, '1')) void quietly(() => plugin.permission?.());
}

function clearAll(): void {
  watch.shown.clear();
  void quietly(() => notifier('clearAll')?.clearAll());
}

/** It was read in the game. */
function clear(key: string): void {
  watch.shown.delete(key);
  void quietly(() => notifier('clear')?.clear({ key }));
}

function seen(chats?: Chats | null): void {
  if (!chats) return;
  const { me, all, found, unread, unreadKeys } = scan(chats, watch.known);
  const played = door.people.played();
  if (!me) return;
  if (watch.known === null || played !== watch.played) {
    // A tap on one of the last save's would open somebody else's chat.
    if (watch.known) clearAll();
    // What another Zoi's phone holds already is not new, nor what a save held when it was loaded.
    Object.assign(watch, { known: all, played });
    return;
  }
  for (const id of all) watch.known.add(id);
  for (const key of watch.shown) if (!unreadKeys.has(key)) clear(key);
  for (const text of found) announce(text, me, unread);
  askPermission();
}

/** Whatever the phone still shows, the player now sees in the app. */
function clearInFront(): void {
  if (!document.hidden) clearAll();
}

const openTapped = (tapped: unknown): void => frame.openFrom(targetOf(tapped));

function followTaps(): void {
  // Once the game has told of another save, the same id is somebody else.
  const current = sameLoad();
  let followed = false;
  const openLaunched = (tapped: unknown) => !followed && current() && openTapped(tapped);
  void quietly(() =>
    notifier('addListener')?.addListener('open', (tapped) => {
      openTapped(tapped);
      // It may be the tap that started the app, which the phone then tells twice.
      followed = playedId() !== null;
    }),
  );
  setTimeout(() => quietly(() => notifier('launch')?.launch()).then(openLaunched), LAUNCH_AFTER_MS);
}

export function installNotifications(): void {
  snapshotTaken.on('look for new texts', () => seen(replica));
  linkEnded.on('clear the notifications', clearAll);
  onAppEvent('appStateChange', ({ isActive }) => {
    notifications.setForeground(isActive);
    if (isActive) clearAll();
  });
  document.addEventListener('visibilitychange', clearInFront);
  // Those of an app that was killed have stayed.
  clearInFront();
  followTaps();
  publish('HalcyraNotifyRemote', notifications);
}
