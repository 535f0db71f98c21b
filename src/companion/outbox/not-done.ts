import { askConfirm, confirmHasBox } from '../../chrome/dialogs/confirm';
import { msSince } from '../../core/basics/numbers';
import { isRecord } from '../../core/basics/text';

const BOX_GAP_MS = 2000;
const AFTER_BOX_MS = 300;

const lastBox = { at: -Infinity, waits: undefined as ReturnType<typeof setTimeout> | undefined };

/** Without words the box says that the game is closed. It waits for one in which something may be typed. */
export function sayNotDone(words: string): void {
  clearTimeout(lastBox.waits);
  if (confirmHasBox()) {
    lastBox.waits = setTimeout(sayNotDone, AFTER_BOX_MS, words);
    return;
  }
  askConfirm({
    title: words ? 'Not done' : 'The game is closed',
    msg: words || 'Open the game, then try again.',
    yes: 'OK',
    tone: 'primary',
    single: true,
  });
}

export const boxIsRecent = (): boolean => msSince(lastBox.at) < BOX_GAP_MS;

/** The same, but a burst of failures is said once. */
export function notDone(words: string): void {
  if (boxIsRecent()) return;
  lastBox.at = Date.now();
  sayNotDone(words);
}

/** The words for an answer that is a refusal: the game's own, else `usual`. Null for any other answer. */
export function refusalIn(answer: unknown, usual: string): string | null {
  if (answer === false) return usual;
  if (!isRecord(answer) || answer.ok !== false) return null;
  return (typeof answer.error === 'string' && answer.error) || usual;
}
