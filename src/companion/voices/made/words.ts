/*
 * Turns the voice server's statuses into sentences for the player, and the name of a life step
 * into the stage sent to that server. `dfail` uses the server's own reason for 400, 409 and 422
 * alone; other statuses get a fixed sentence from the table or a general one.
 */
import { oneLine, parsedObject } from '../../../chatkit/words';

const REASON_MAX = 140;

export const UNREACHED = "Nimbla's voice server could not be reached.";
export const SERVER_BUSY = 'The voice server is busy. Try again in a moment.';
export const KEY_NOT_ACCEPTED = 'Nimbla did not accept your key for voices.';

const FAILURES: Record<number, string> = {
  0: UNREACHED,
  401: KEY_NOT_ACCEPTED,
  403: 'Nimbla did not accept your key for voices, or you have reached your limit of voices.',
  404: 'Making voices is not available yet.',
  405: 'Making voices is not available yet.',
  413: 'That is too long.',
  429: SERVER_BUSY,
  503: 'Making voices is paused for a moment. Try again soon.',
};

/**
 * The first match wins, so the order counts: 'Older child' is a child although it also matches the
 * elder pattern. A step that matches nothing is an adult.
 */
const STAGES: [stage: string, steps: RegExp][] = [
  ['child', /baby|infant|toddler|child|kid/i],
  ['teen', /teen/i],
  ['elder', /old|elder|senior/i],
  ['young_adult', /young|youth/i],
];

export const stageOf = (step = ''): string => STAGES.find(([, steps]) => steps.test(step))?.[0] ?? 'adult';

/** All that is ever shown of the server's own words. */
function reasonOf(body: string): string {
  const { detail, reason } = parsedObject(body) ?? {};
  const given = [detail, reason].find((words) => typeof words === 'string') ?? '';
  const words = oneLine(String(given).replace(/[\p{Cc}<>]/gu, ' '));
  // A reason that is too long is dropped whole, not cut. Its closing marks go because `dfail` adds
  // a full stop: 'Name taken!' ends as 'Name taken.'
  return words.length <= REASON_MAX ? words.replace(/[.!?]+$/, '') : '';
}

export function dfail(status: number, body = ''): string {
  const reason = reasonOf(body);
  if (status === 409) {
    return reason
      ? `That could not be saved: ${reason}.`
      : 'That could not be saved. You may have as many voices as you can keep (delete one first), or that name is taken.';
  }
  if (status === 400 || status === 422)
    return reason ? `That was not accepted: ${reason}.` : 'That was not accepted. Try different words.';
  return FAILURES[status] ?? 'That did not work. Try again.';
}
