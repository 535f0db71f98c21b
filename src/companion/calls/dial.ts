/** From the press of Call to a live call, and the tick that watches over it. */
import { sleep } from '../../core/async';
import { errorText } from '../../core/basics/text';
import { link } from '../link';
import type { CallStart } from '../link/protocol/calls';
import { originNow, withContext } from '../outbox/ask';
import { voice } from '../speech';
import { autoQwen, catalog, qvoice } from '../speech/catalogue/shown';
import { fetchGameKey, hasVault, keys, refreshKey } from '../speech/keys';
import { voiceSettings } from '../speech/ports';
import { engine } from '../speech/prefs';
import { limitText } from '../speech/speaking/limit';
import { currentVoice, kokoroPick, langOf, limited, newSpeakCallId } from '../speech/speaking/routes';
import { noFallbacks } from '../speech/state';
import { alertCheck, openingLine } from './answers';
import { oweEnd, tellEnd } from './ends';
import { hangUp, playTone, stopTone } from './hang-up';
import { tell } from './requests';
import { call, change, inCall, lastedMs, type Peer, playedZoi, sameCall, toIdle } from './state';

const CALL_MAX_MINUTES = 15;
/**
 * `ringBack` adds a whole number from 0 to 1799 to the least time, so a call rings for 2600 to
 * 4399 ms.
 */
const PICK_UP = { leastMs: 2600, spreadMs: 1800 };
const TICK_MS = 1000;
/**
 * Sixteen waits of 250 ms: the opening line is held back for about 4 seconds at most.
 */
const VOICE_WAIT = { ms: 250, times: 16 };

const theyRang = ({ other, dir }: CallStart): boolean => Boolean(other) && dir === 'in';

/** For the whole call: a swap brings the next Zoi's voice settings. */
function chooseVoice({ voice: named = '', other, gender, teen }: CallStart): void {
  // A named voice comes first, though outside kokoro only if `qvoice` knows it. Otherwise the
  // automatic voice is seeded with the id of the other Zoi, when the call has one. The language
  // follows from the voice, so it is worked out last.
  const automatic = () => autoQwen(other ? { seed: other, gender, teen } : undefined);
  if (engine() === 'kokoro') voice().callVoice = named || kokoroPick();
  else voice().callVoice = qvoice(named) ? named : automatic();
  voice().callLang = langOf(voice().callVoice || currentVoice());
}

/** A ring may just have opened the app, and its first line must not fall to the phone's voice for that. */
async function voiceReady(): Promise<void> {
  // The refresh is not awaited; the loop looks at what it has brought so far. A key service that
  // hangs can therefore delay the opening but not stop it.
  const ready = () => keys.maker !== undefined && (engine() === 'kokoro' || catalog().length > 0);
  void refreshKey();
  for (let waits = 0; waits < VOICE_WAIT.times && !ready(); waits++) await sleep(VOICE_WAIT.ms);
}

/** At the limit nothing is cut off: the call ends in the next pause. */
function startTicking(): void {
  const stillOn = sameCall();
  // Each call has its own interval, which clears itself at the first tick after that call is over.
  const tick = setInterval(() => {
    if (!stillOn()) return clearInterval(tick);
    void alertCheck();
    if (call.act === 'ready' && lastedMs() >= CALL_MAX_MINUTES * 60_000)
      hangUp(`That's the ${CALL_MAX_MINUTES}-minute call limit. You can start a new call.`);
    else change({});
  }, TICK_MS);
}

/**
 * Sets up the voice and makes the call live. For a Zoi who rang it then waits for the voice and
 * lets them speak first.
 */
async function goLive(started: CallStart): Promise<void> {
  const stillOn = sameCall();
  Object.assign(voice(), { callWho: started.other ?? call.owner?.id ?? '', speakCallId: newSpeakCallId() });
  chooseVoice(started);
  voice().limitNoted = limited();
  const note = voice().limitNoted ? limitText() : call.note;
  // `openingDue` is set in the same change that makes the call live, so that no tick during
  // `voiceReady` can put an alert before the opening line.
  change({ phase: 'live', ringing: false, startedAt: Date.now(), openingDue: theyRang(started), note });
  startTicking();
  if (!started.other) voiceSettings.prepareAuto(call.id);
  if (!theyRang(started)) return;
  await voiceReady();
  if (!stillOn()) return;
  // Chosen a second time, because the catalogue may have been empty at the first choice and have
  // arrived during the wait.
  chooseVoice(started);
  await openingLine();
}

async function ringBack(started: CallStart): Promise<void> {
  const stillOn = sameCall();
  change({ ringing: true });
  playTone('ring');
  await sleep(PICK_UP.leastMs + Math.floor(Math.random() * PICK_UP.spreadMs));
  // A call given up while it rings ends here, before the game is told of a pickup.
  if (!stillOn()) return;
  stopTone();
  playTone('pickup');
  tell('call.pickup', { id: call.id });
  await goLive(started);
}

/**
 * A failed request becomes an answer with `ok: false`, so `start` has one path for refusals and
 * failures. An answered ring is named by its id alone; a new call carries the context of the
 * played Zoi.
 */
function askToStart(peer: Peer | null, ringId?: string): Promise<CallStart> {
  const whom = peer ? { other: peer.id, dir: 'out' as const } : {};
  const asked = ringId
    ? link.request('call.answer', { id: ringId })
    : link.request('call.start', withContext(whom, originNow()));
  return asked.then(
    (answer) => answer ?? { ok: false },
    (failure) => ({
      ok: false,
      error:
        errorText(failure) === 'conversation_changed'
          ? 'The game is on another Zoi now. Try again.'
          : 'Could not reach the game. Open it on your PC to call.',
    }),
  );
}

/** A ring that the player has answered. */
export interface AnsweredRing {
  id: string;
  notTaken(): void;
}

/** Calls that Zoi, or without one the played Zoi, who may have been played only since `whom` was called last. */
export async function start(whom: Peer | null, ring?: AnsweredRing): Promise<void> {
  if (inCall()) return;
  const owner = playedZoi();
  // The played Zoi cannot be the other side of their own call. Such a call goes on without a peer,
  // and the request names no `other`.
  const peer = whom?.id === owner.id ? null : whom;
  Object.assign(voice(), noFallbacks());
  change({
    phase: 'connecting',
    attempt: call.attempt + 1,
    peer,
    owner,
    endedItself: false,
    note: '',
  });
  // Taken after the change, so that it stands for the attempt just begun and not for the one
  // before.
  const stillOn = sameCall();
  if (hasVault()) void fetchGameKey().then((came) => (came ? refreshKey() : undefined));

  const started = await askToStart(peer, ring?.id);
  const { ok, id = '', name, error } = started;
  if (!ok) ring?.notTaken();
  // The player hung up while the game was still starting the call. `hangUp` had no id to tell
  // then, so the end is sent from here.
  if (!stillOn()) return void (ok && id && tellEnd(id));
  if (!ok) return toIdle({ lastPeer: peer, note: error || 'The call could not start.' });
  change({ id, peer: peer && { ...peer, name: name || peer.name } });
  // Owed before the first ring, so that the end is known to the next start of the app even if this
  // one is killed now.
  oweEnd(id);
  await (ring || theyRang(started) ? goLive(started) : ringBack(started));
}
