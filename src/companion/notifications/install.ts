/** Announces the new texts in each snapshot: by the app's banner while it is in front, else by a notification. */
import { frame } from '../../chrome/frame';
import { notify } from '../../chrome/notices/banner';
import { route } from '../../chrome/screens';
import { door } from '../../core/door';
import { device } from '../../core/host-env';
import { publish } from '../../core/services';
import { screensApi } from '../../screens/phone-api';
import { linkEnded } from '../link/ended';
import { notifier, onAppEvent, quietly } from '../native';
import { replica } from '../replica/record';
import { snapshotTaken } from '../replica/steps';
import { type Chats, type Found, preview, scan, targetOf } from './scan';

const ASKED = 'hc_notif_asked';
/** By then the screens stand, and can open the chat whose notification started the app. */
const LAUNCH_AFTER_MS = 1500;

const watch = {
  /** The ids of the last look. Null, which an empty set is not, before the first. */
  known: null as Set<string> | null,
  /** The save and the Zoi that it was for. */
  played: '',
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

function seen(chats?: Chats | null): void {
  if (!chats) return;
  const { me, all, found, unread } = scan(chats, watch.known);
  const played = door.people.played();
  // What another Zoi's phone holds already is not new, nor what a save held when it was loaded.
  const firstLook = watch.known === null || played !== watch.played;
  Object.assign(watch, { known: all, played });
  if (firstLook) return;
  for (const text of found) announce(text, me ?? '', unread);
  askPermission();
}

const openTapped = (tapped: unknown): void => frame.openFrom(targetOf(tapped));

const clearAll = (): void => void quietly(() => notifier('clearAll')?.clearAll());

export function installNotifications(): void {
  snapshotTaken.on('look for new texts', ({ otherSave }) => {
    // A tap on one of the last save's would open somebody else's chat.
    if (otherSave) clearAll();
    seen(replica);
  });
  linkEnded.on('clear the notifications', clearAll);
  onAppEvent('appStateChange', ({ isActive }) => {
    notifications.setForeground(isActive);
    if (isActive) clearAll();
  });
  document.addEventListener('visibilitychange', () => document.hidden || clearAll());
  void quietly(() => notifier('addListener')?.addListener('open', openTapped));
  setTimeout(() => quietly(() => notifier('launch')?.launch()).then(openTapped), LAUNCH_AFTER_MS);
  publish('HalcyraNotifyRemote', notifications);
}
