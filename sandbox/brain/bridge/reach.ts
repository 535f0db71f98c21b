/** How the answers to the phone reach the rest of the game, and read what the phone sent. */
import type { ArgsOf, OpName, ResultOf } from '../../../src/companion/link/protocol/ops';
import { asText, isRecord } from '../../../src/core/basics/text';
import type { Later } from '../../../src/core/brain/later';
import { globals } from '../surroundings';

/** The answers to every op whose name fits. `owner` is the Zoi that the request is for. */
export type Answers<Names extends string> = {
  [Name in Extract<OpName, Names>]: (args: ArgsOf<Name>, owner: string) => Later<ResultOf<Name>>;
};

export function fail(word: string): never {
  throw new Error(word);
}

/** A request for something that this game lacks is refused. */
export const need = <T>(found: T | undefined): T => found ?? fail('not_supported');

export const door = () => need(globals.HalcyraHost);
export const phone = () => need(globals.HalcyraPhone);

export const text = (value: unknown): string => (typeof value === 'string' ? value : fail('bad_request'));

export const record = <T>(value: T): T => (isRecord(value) ? value : fail('bad_request'));

export const list = <T>(value: T): T => (Array.isArray(value) ? value : fail('bad_request'));

const idLike = (pattern: RegExp) => (value: unknown) =>
  pattern.test(asText(value)) ? asText(value) : fail('bad_request');

/** A Zoi's id, which may come as a number. */
export const zoi = idLike(/^\d+$/);

/** A Zoi, or the player. */
export const person = idLike(/^(\d+|talk|player)$/);
