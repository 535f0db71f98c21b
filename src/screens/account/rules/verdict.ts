/** Every new link replaces the member's key, so a doubtful answer must never make a key count as dead. */
import { msSince } from '../../../core/basics/numbers';
import type { Answer } from './answers';

const KD_CONFIRM_MS = 150_000;
const KD_FRESH_MS = 900_000;

export function keyVerdict({ status, body }: Answer): 'works' | 'dead' | 'unsure' {
  if (status === 200) return 'works';
  return status === 401 && body.error === 'invalid_key' ? 'dead' : 'unsure';
}

export interface Judged {
  keyDead: boolean;
  kdReason: string;
  /** When the first of two refusals came; 0 while none is pending. */
  kdFirstAt: number;
}

export type Finding =
  'turned off' | 'refused once' | 'refused twice' | 'still dead' | 'works' | 'nothing new';

/** What one answer of the account endpoints says about the key that it was asked with. */
export function judge({ keyDead, kdReason, kdFirstAt }: Judged, answer: Answer, now: number): Finding {
  const verdict = keyVerdict(answer);
  const { blocked } = answer.body;
  if (verdict === 'unsure') return 'nothing new';
  if (verdict === 'works') {
    if (blocked === true) return 'turned off';
    // Only the usage answer knows whether a key is turned off.
    const turnedOff = keyDead && (kdReason === 'access_off' || kdReason === 'blocked');
    return turnedOff && blocked !== false ? 'nothing new' : 'works';
  }
  if (keyDead) return 'still dead';
  if (!kdFirstAt || msSince(kdFirstAt, now) > KD_FRESH_MS) return 'refused once';
  return msSince(kdFirstAt, now) < KD_CONFIRM_MS ? 'nothing new' : 'refused twice';
}

/** The service gives a moment in seconds or in milliseconds since the epoch. */
export function kdTime(value: unknown): number {
  const time = Number(value);
  if (!(time > 0)) return 0;
  return time > 1e12 ? time : time * 1000;
}
