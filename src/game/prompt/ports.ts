import type { Conversation } from '../../core/conversation';
import { port } from '../../core/port';
import type { PleaCandidate, ReplyContext } from './reply-context';

/** The bookkeeping of the texts that Ruza start themselves. */
export const firstTexts = port('first texts', 'game', {
  /** Books how one came out. `pick` is the number of the reason that the Zoi took. */
  proPicked(
    _responder: string,
    _pick: number | null,
    _status: string,
    _me: string,
    _unstarted?: boolean,
  ): void {},
  /** Takes one that posted nothing off the day's count. */
  proUncount(): void {},
  /** The manner line drawn for the latest one. */
  proStyle: (): string => '',
});

/** Calls between Ruza, which ring in the phone app. */
export const ringing = port('ringing', 'game', {
  /** Whether a reply may offer to ring instead. */
  callOffer: (_sender: string, _responder: string): boolean => false,
  ringIncoming(_conv: Conversation, _from: string, _to: string): void {},
});

/** A friend's word for somebody who is blocked. */
export const goodWords = port('good words', 'game', {
  /** The blocks on a Zoi that a good word from `speaker` could still reach. */
  blocksOnMe: (_blocked: string, _speaker: string): PleaCandidate[] => [],
  /** An agreed good word becomes a visit to the blocker. */
  goodWordGo(_word: object): void {},
});

export const treatment = port('treatment', 'game', {
  /** States on the context at most one fact about how the answering Zoi has been treated lately. */
  treatRead(
    _conv: Conversation,
    _responder: string,
    _sender: string,
    _ctx: ReplyContext,
    _pair: { event: boolean; friendship: number },
  ): void {},
  /** A "read" counts as left on read. */
  treatStatus(_zoi: string, _other: string, _status: string): void {},
});

export const promptProbe = port('the prompt probe', 'developer', {
  /** True while the developers' tool for what a Zoi knows builds a prompt. */
  knowsProbe: (): boolean => false,
});
