import type { Conversation } from '../../core/conversation';
import type { IncomingCall } from '../../core/session';
import type { PleaCandidate, ReplyContext } from '../prompt/reply-context';

/**
 * What other rooms ask of blocking, treatment, good words, calls and texting first, none of which is built yet.
 * Each function gives the answer that its callers take as "nothing there".
 */

/** Books how a text that a Zoi started themselves came out. `pick` is the number of the reason they took. */
export function proPicked(
  _responder: string,
  _pick: number | null,
  _status: string,
  _me: string,
  _unstarted?: boolean,
): void {}

/** Takes a first text that posted nothing off the day's count (`proToday`). */
export function proUncount(): void {}

/** The manner line drawn for the latest first text. */
export const proStyle = (): string => '';

/** The blocks on a Zoi that a good word from `speaker` could still reach. */
export const blocksOnMe = (_blocked: string, _speaker: string): PleaCandidate[] => [];

/** Whether a reply may offer to ring instead. */
export const callOffer = (_sender: string, _responder: string): boolean => false;

/** States on the context at most one fact about how the answering Zoi has been treated lately. */
export function treatRead(
  _conv: Conversation,
  _responder: string,
  _sender: string,
  _ctx: ReplyContext,
  _pair: { event: boolean; friendship: number },
): void {}

/** Texts sent into a Zoi's block may make it last a day longer. */
export function extendBlockHold(_conv: Conversation, _blocker: string): void {}

/** The blocker of this chat thinks it over; `now` skips the gap since they last did. */
export function blockCheck(_conv: Conversation, _now: boolean): void {}

/** The same for every blocked chat. */
export function blockChecks(_background: boolean): void {}

export function blockPair(_conv: Conversation, _by: string, _other: string, _why: string): void {}

/** An agreed good word becomes a visit to the blocker. */
export function goodWordGo(_word: object): void {}

export function ringIncoming(_conv: Conversation, _from: string, _to: string): void {}

/** A "read" counts as left on read. */
export function treatStatus(_zoi: string, _other: string, _status: string): void {}

/** The treatment fact stated for the prompt just built. */
export const treatFact = (): string => '';

/** Reads Talk's chat into the treatment record, and gives its fact line. */
export const treatTalk = (_who: string, _history: unknown, _options?: unknown): string => '';

// Calls between Ruza, which ring in the phone app.
export const incomingCall = (): IncomingCall | null => null;
export const callCheck = async (_other: string) => ({ error: 'Calls are not available.' });
export const callBuildDm = async (..._call: unknown[]): Promise<null> => null;
export const answerCall = (_id: string) => ({ ok: false, error: 'They hung up.' });
export const declineCall = (_id: string) => ({ ok: false });
export function callEnded(_who: string, _record: unknown): void {}
export function callSettingsChanged(): void {}

// The developers' views of texting first.
export const proForce = (_kind: string): string => '';
export const proPlan = (): string => '';
