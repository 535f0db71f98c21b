import { isRecord } from './basics/text';

const isRefused = (answer: unknown): boolean => isRecord(answer) && answer.ok === false;

/** The game answers at once. A refusal on the phone comes later, and its door shows a box of its own. */
export const refusedAtOnce = (...answers: unknown[]): boolean => answers.some(isRefused);

/**
 * Runs `then` once a change through the door has really been made: at once in the game, and on the phone when the
 * game has said so. `result` is the door's answer, or a list of them.
 */
export function whenHostDone(result: unknown, then: () => void, refused?: () => void): void {
  const answers: unknown[] = Array.isArray(result) ? result : [result];
  if (!answers.some((answer) => answer instanceof Promise)) {
    if (!answers.some(isRefused)) then();
    return;
  }
  const settled = answers.map((answer) => Promise.resolve(answer).catch(() => ({ ok: false })));
  void Promise.all(settled).then((all) => (all.some(isRefused) ? refused?.() : then()));
}
