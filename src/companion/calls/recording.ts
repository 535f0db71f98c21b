/**
 * One press records and the next one sends. A lifted finger means nothing: the recognizer may take the focus, and
 * the phone then cancels the touch.
 */
import { msSince } from '../../core/basics/numbers';
import { errorText } from '../../core/basics/text';
import { voice, voiceIsOurs } from '../speech';
import { hasRecognizer } from '../speech/listening';
import { rigOn } from '../speech/listening/clip';
import { heard, MIC_FAILED, MIC_REFUSED } from '../speech/listening/listener';
import { classicAnswer } from './answers';
import { liveAnswer, liveOn } from './live/answer';
import { addLine, call, change, sameCall, sameTurn, toReady } from './state';

const LONGEST_MS = 25_000;
/** The phone's voice needs a moment to give up the speaker. */
const CUT_IN_MS = 450;
/** For recognizers that never say that they are ready. */
const ASSUME_READY_MS = { plugin: 2500, other: 500 };
const RETRY_MS = 450;
/** A stop this soon after the press is only the recognizer settling. */
const SETTLING_MS = 700;
/** Both kinds count on one tally. */
const RESTARTS = { afterError: 6, afterStop: 40 };
const NO_PERMISSION = 9;
const NOTHING_HEARD = [6, 7];

function whyNothing(): string {
  const { lastError } = voice();
  const { events, states } = heard;
  voice().lastError = '';
  if (lastError) return lastError;
  if (voiceIsOurs() && rigOn()) return 'I did not catch that. Press the button, talk, then press it again.';
  const trail =
    events || states ? `${events} events, ${states || 'no state'}` : 'nothing came from the recognizer';
  return `I did not catch that. Wait for "Listening...", then speak. (${trail})`;
}

async function send(): Promise<void> {
  const stillOn = sameCall();
  change({ act: 'thinking' });
  const words = await voice()
    .finish()
    .catch(() => null);
  if (!stillOn()) return;
  if (!words) return toReady(words === null ? call.note : whyNothing());
  addLine('me', words);
  await (liveOn() ? liveAnswer(words) : classicAnswer(words));
}

const isRecording = (): boolean => call.act === 'starting' || call.act === 'listening';

function giveUp(note?: string): void {
  toReady(note);
  voice().cancel();
}

/** Whoever puts the phone away is not talking to the Zoi any more. The call goes on. */
export function dropUnseen(): void {
  if (document.hidden && isRecording()) giveUp();
}

/** The recognizer stops at every pause and reports late, so each of its calls first asks whether this recording is still on. */
function record(waitMs: number): void {
  const pressAt = Date.now();
  const thisPress = sameTurn();
  const isOn = () => thisPress() && isRecording();
  const after = (ms: number, step: () => unknown) => void setTimeout(() => isOn() && step(), ms);
  let restarts = 0;

  function restart(ms: number): void {
    restarts++;
    after(ms, () =>
      voice()
        .begin(true)
        .catch(() => {}),
    );
  }

  function onReady(): void {
    if (isOn()) change({ act: 'listening' });
  }

  function recognizerStopped(): void {
    if (!isOn()) return;
    if (restarts < RESTARTS.afterStop) restart(0);
    else if (msSince(pressAt) >= SETTLING_MS) void send();
  }

  function recognizerError(code: number): void {
    if (!isOn()) return;
    if (code === NO_PERMISSION) giveUp(MIC_REFUSED);
    else if (NOTHING_HEARD.includes(code)) recognizerStopped();
    else if (restarts < RESTARTS.afterError) restart(RETRY_MS);
    else giveUp(`The phone's speech recognizer had a problem (code ${code}). Try again.`);
  }

  const listen = () =>
    voice()
      .begin()
      .then(
        () => after(ASSUME_READY_MS[voiceIsOurs() && hasRecognizer() ? 'plugin' : 'other'], onReady),
        (failure) => isOn() && giveUp((failure?.message && errorText(failure)) || MIC_FAILED),
      );

  Object.assign(voice(), { onReady, onStopped: recognizerStopped, onError: recognizerError });
  after(LONGEST_MS, send);
  if (waitMs) after(waitMs, listen);
  else void listen();
}

export function press(): void {
  const { phase, act, openingDue, presses } = call;
  if (act === 'listening') return void send();
  if (phase !== 'live' || openingDue || act === 'starting' || act === 'thinking') return;
  voice().hush();
  change({ act: 'starting', note: '', presses: presses + 1 });
  record(act === 'speaking' && voiceIsOurs() ? CUT_IN_MS : 0);
}
