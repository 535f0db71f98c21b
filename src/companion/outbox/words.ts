import { errorText } from '../../core/basics/text';
import { gameWasAway } from '../link';

export const DID_NOT_GO = 'That did not go through.';
export const NO_TRY_AGAIN = 'That reply cannot be tried again right now.';
const NO_ANSWER = 'The game did not answer in time, so it may not have been saved.';

export const timedOut = (failure: unknown): boolean => errorText(failure) === 'timeout';

/** After a time-out the game may have done it all the same. `words` are for every other failure. */
export const unlessUnsure = (failure: unknown, words: string): string =>
  timedOut(failure) ? NO_ANSWER : words;

/** Empty words say that the game is closed. */
export const failureWords = (failure: unknown): string =>
  gameWasAway(failure) ? '' : unlessUnsure(failure, DID_NOT_GO);

export const keptChangeWords = (failure?: unknown): string =>
  timedOut(failure)
    ? 'A change kept while the game was away got no answer from the game, so it may not have been saved.'
    : 'A change kept while the game was away did not go through.';

export const givenUpWords = (count: number): string =>
  count === 1
    ? 'A text or change kept for another save for over two months was not sent.'
    : `${count} texts or changes kept for another save for over two months were not sent.`;

/** For what an older version of the app left in the outbox: entries for nobody, and Forgets. */
export function leftOverWords(nobodys: number, forgets: number): string {
  const seeMemory = 'the memory page shows what is kept once the game is open.';
  const several = `${nobodys + forgets} texts or changes kept by an older version of the app were not sent`;
  if (nobodys && forgets)
    return `${several}, ${forgets === 1 ? 'a Forget' : `${forgets} Forgets`} among them; ${seeMemory}`;
  if (forgets === 1) return `A Forget kept while the game was away was not done; ${seeMemory}`;
  if (forgets) return `${forgets} Forgets kept while the game was away were not done; ${seeMemory}`;
  return nobodys === 1
    ? 'A text or change kept by an older version of the app was not sent: the app did not note which Zoi and save it was for.'
    : `${several}: the app did not note which Zoi and save they were for.`;
}
