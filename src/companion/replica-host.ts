/**
 * Puts the replica behind the screens, and keeps it in step with the game. Nothing is polled: the link's status
 * reports and the game's pushes drive everything.
 */

import { fresh, sleep } from '../core/async';
import { isRecord } from '../core/basics/text';
import { door } from '../core/door';
import { publish } from '../core/services';
import { farGame } from '../screens/ports';
import { gameUp, installLinkBanner, startLinkBanner } from './banners/link';
import { drawServiceLines } from './banners/service';
import { drawYoung } from './banners/young';
import { link } from './link';
import { installOutbox } from './outbox/install';
import { withPending } from './outbox/pending-settings';
import { loadOutbox } from './outbox/queue';
import { takeUnshownBack } from './outbox/texts';
import { applySnapshot, installApply } from './replica/apply';
import { readCache } from './replica/cache';
import { copyOf, emptyReplica, replica } from './replica/record';
import { greeted, snapshotTaken } from './replica/steps';
import { profileFacts, voice } from './routes/card';
import { installRoutes } from './routes/install';
import { chat } from './substitutes/chat';
import { memory, sendItemEdits } from './substitutes/memory';
import { looks, people } from './substitutes/people';
import { setUp } from './substitutes/set-up';
import { setWriting, threads } from './substitutes/threads';
import { createTalk } from './talk/screen';

const remoteHost = {
  state: () => replica,
  apply: (snapshot: unknown): void => void takeSnapshot(copyOf(snapshot)),
  start: startReplica,
  drawYoung,
};

declare module '../core/services' {
  interface Services {
    HalcyraRemoteHost: typeof remoteHost;
    HalcyraTalkView: { refresh(): void; setTyping(on: boolean): void };
    HalcyraGameUp(): boolean;
  }
}

/**
 * A game at its main menu names no save, and neither does one that has yet to read its own. The phone goes on showing
 * the last one, and what is written there stays in it. False for such a snapshot, which tells nothing of any save.
 */
function takeSnapshot(told: unknown): boolean {
  const snapshot = isRecord(told) ? told : {};
  const { session } = snapshot;
  const isNameless = isRecord(session) && !session.saveId && replica.session.saveId !== '';
  if (!isNameless) applySnapshot(told);
  else {
    setWriting(null);
    const { cfg, status, keyTag } = snapshot;
    const over = {
      session: { ...replica.session, incoming: null },
      talk: { ...replica.talk, typing: false },
    };
    applySnapshot({ cfg, status, keyTag, ...over });
  }
  return !isNameless;
}

const HELLO_AGAIN_MS = 5000;

const host = { started: false, cached: null as ReturnType<typeof readCache>, hellos: 0 };

/**
 * What waits for the game goes out only after an answer, so this asks until there is one. The answer to an older hello
 * may lack what has gone off since.
 */
async function sayHello(): Promise<void> {
  host.hellos++;
  const isNewest = fresh(() => [host.hellos]);
  const answer = await link.request('hello').catch(() => null);
  // The whole state: what an older game leaves out must not stay as another told it.
  if (isRecord(answer?.snapshot) && takeSnapshot({ ...emptyReplica(), ...answer.snapshot }))
    return isNewest() ? greeted.run() : undefined;
  await sleep(HELLO_AGAIN_MS);
  if (isNewest() && link.status().game) return sayHello();
}

function takePush(push: unknown, setTyping: (on: boolean) => void): void {
  if (!isRecord(push)) return;
  if (push.type === 'snapshot') takeSnapshot(push.data);
  else if (push.type === 'typing' && push.scope === 'talk') setTyping(Boolean(push.on));
  else if (push.type === 'typing' && push.scope === 'dm') setWriting(push.writing);
}

/** The brain's objects do not exist on the phone: these stand under their names. */
function installSubstitutes(): void {
  const { hooks, refresh, setTyping } = createTalk();
  publish('HalcyraChat', { ...chat, ...hooks, profileFacts });
  publish('HalcyraMemory', memory);
  publish('HalcyraVoice', voice);
  publish('HalcyraLooks', looks);
  publish('HalcyraTalkView', { refresh, setTyping });
  door.provide('threads', threads);
  door.provide('people', people);
  door.provide('setUp', setUp);
  sendItemEdits();
  snapshotTaken.on('check Talk', refresh);
  link.onPush((push) => takePush(push, setTyping));
  link.onStatus(({ game }) => {
    if (game) return;
    // It would never say that anybody has finished writing.
    setWriting(null);
    replica.talk.typing = false;
    setTyping(false);
  });
}

export function installReplica(): void {
  installApply();
  installOutbox();
  installSubstitutes();
  installRoutes();
  installLinkBanner();
  snapshotTaken.on('draw the too-young cover', () => drawYoung());
  snapshotTaken.on('draw the service banners', ({ snapshot }) => drawServiceLines(snapshot.status));
  publish('HalcyraRemoteHost', remoteHost);
  publish('HalcyraGameUp', gameUp);
  farGame.join({ away: () => !gameUp() });

  // The saved theme has to be right from the first frame.
  host.cached = readCache();
  replica.cfg = withPending(host.cached?.cfg);
}

/** Once every step has been registered: shows the last known state, and waits for the game. */
export function startReplica(): void {
  if (host.started) return;
  host.started = true;
  loadOutbox();
  applySnapshot(host.cached, true);
  host.cached = null;
  startLinkBanner();
  link.onStatus(({ game }) => (game ? sayHello() : takeUnshownBack()));
}
