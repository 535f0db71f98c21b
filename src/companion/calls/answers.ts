/** The lines that the game writes whole: an answer, the opening of a Zoi who rang, and a reaction to an alert. */
import { msSince } from '../../core/basics/numbers';
import type { SpokenAnswer } from '../link/protocol/calls';
import { voice, voiceIsOurs } from '../speech';
import { streamOn } from '../speech/speaking/routes';
import { hangUp } from './hang-up';
import { ask, tell } from './requests';
import { addLine, call, change, peerName, sameCall, sameTurn, takeBackLine, toReady } from './state';
import { turnTimes } from './timing';

export const NO_ANSWER = 'They could not answer. Try again.';

const ALERT_GAP_MS = 5000;

const alerts = { asking: false, askedAt: 0 };

/** A line has been heard to its end. */
export function afterLine(hangsUp: boolean | undefined): void {
  if (hangsUp) return hangUp(`${peerName()} ended the call.`);
  const { speakNote } = voice();
  voice().speakNote = '';
  toReady(speakNote || call.note);
}

/**
 * The check on the turn is taken before the line is added and asked again once the voice is done.
 * `spoken` runs either way, but after an interruption `afterLine` is left out, so a "Bye!" with
 * `end: true` that the player talks over does not hang up.
 */
async function sayLine({ text = '', parts, end }: Partial<SpokenAnswer>, spoken?: () => void): Promise<void> {
  const uninterrupted = sameTurn();
  addLine('zoi', text, 'speaking');
  await voice().speak(text, parts);
  spoken?.();
  if (uninterrupted()) afterLine(end);
}

export async function classicAnswer(text: string): Promise<void> {
  // Taken before the request, because `call` may hold another call by the time the answer arrives.
  const [id, stillOn, t0] = [call.id, sameCall(), Date.now()];
  const answer = await ask('call.say', { id, text });
  if (!stillOn()) return;
  if (!answer) return takeBackLine('Could not reach the game. Say it again.');
  if (!answer.ok) return takeBackLine(answer.error || NO_ANSWER);
  const route = voiceIsOurs() && streamOn() ? 'stream' : 'whole';
  const times = {
    route,
    t0,
    tFirst: Date.now(),
    tAll: Date.now(),
    text: answer.text ?? '',
    cut: false,
  } as const;
  // Emptied before speaking, so that a timing left by an earlier line is not sent as this one's.
  voice().lastTiming = null;
  await sayLine(answer, () =>
    tell('call.timing', { id, t: turnTimes(times, route === 'stream' ? voice().lastTiming : null) }),
  );
}

export async function openingLine(): Promise<void> {
  const stillOn = sameCall();
  // `openingDue` has held `alertCheck` back until now; from here the act `thinking` does so.
  change({ act: 'thinking', openingDue: false });
  const answer = await ask('call.open', { id: call.id });
  if (!stillOn()) return;
  if (!answer) toReady('Could not reach the game.');
  else if (!answer.ok) toReady(answer.error || 'They could not say anything.');
  else await sayLine(answer);
}

/** In a pause, asks whether something has happened in the game that the Zoi would react to. */
export async function alertCheck(): Promise<void> {
  const stillOn = sameCall();
  if (alerts.asking || call.act !== 'ready' || call.openingDue || msSince(alerts.askedAt) < ALERT_GAP_MS)
    return;
  // The gap runs from the asking, not from the answer, and `asking` keeps a slow answer from being
  // overtaken by a second question.
  Object.assign(alerts, { asking: true, askedAt: Date.now() });
  const answer = await ask('call.alert', { id: call.id });
  alerts.asking = false;
  // The act is looked at again, since the player may have begun to talk while the game was
  // answering.
  if (answer?.ok && !answer.none && answer.text && stillOn() && call.act === 'ready') await sayLine(answer);
}
