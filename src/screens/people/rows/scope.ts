import { route } from '../../../chrome/screens';
import { session } from '../../../core/session';

interface PendingRead {
  scope: string;
  answer: Promise<unknown>;
}

const profileReads = new Map<string, PendingRead>();

/** Grows with every load: in another save the same ids are other people. */
let profileMotionEpoch = 0;

/** Whose card it is, on whose phone, in which save. An answer may land only while this is what it was asked under. */
export const profileScope = (): string => `${session.ownerId}|${route.profileId}|${profileMotionEpoch}`;

export const cardShows = (): boolean => route.screen === 'profile';

export function nextEpoch(): void {
  profileMotionEpoch++;
}

/** Shares a read with one of the same key that is still pending for this card. Answers are not remembered. */
export function profileRead<T>(key: string, read: () => T | Promise<T>): Promise<T> {
  const pending = profileReads.get(key);
  if (pending?.scope === profileScope()) return pending.answer as Promise<T>;
  const answer: Promise<T> = new Promise<T>((settle) => settle(read())).finally(() => {
    if (profileReads.get(key)?.answer === answer) profileReads.delete(key);
  });
  profileReads.set(key, { scope: profileScope(), answer });
  return answer;
}

const signatures = new WeakMap<Element, string>();

/** Notes what a box is about to show. False when it shows just that already, and is best left alone. */
export function changedFor(box: Element, ...shows: unknown[]): boolean {
  const signature = JSON.stringify(shows);
  if (signatures.get(box) === signature) return false;
  signatures.set(box, signature);
  return true;
}

export const forgetShown = (box: Element): void => void signatures.delete(box);
