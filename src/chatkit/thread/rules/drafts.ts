import { withoutThinking } from '../../../ai/inline-thinking';
import { noWords } from '../../../ai/no-words';
import type { Message } from '../../../core/records/conversation';

/** How much longer than a letter a typist rests on these. */
const PAUSES: Record<string, number> = { ' ': 0.5, ',': 3, ';': 3, ':': 3, '.': 4, '!': 4, '?': 4 };

/** Uneven like real typing, and the same every time for the same text. */
function keyTime(char: string, index: number, length: number): number {
  const jitter = (index * 7919 + length * 31 + char.charCodeAt(0) * 17) % 100;
  return 0.6 + jitter / 100 + (PAUSES[char] ?? 0);
}

/** What has been typed of a text after that fraction of its typing time. */
export function draftShown(text: string, fraction: number): string {
  if (fraction >= 1) return text;
  const chars = Array.from(text);
  let total = 0;
  const typedAt = chars.map((char, i) => {
    total += keyTime(char, i, chars.length);
    return total;
  });
  return chars.slice(0, typedAt.filter((at) => at <= fraction * total).length).join('');
}

/** The first text of a JSON reply that is still streaming in. */
export function partialText(raw: string | null | undefined): string {
  const soFar = /"texts"\s*:\s*\[\s*"((?:[^"\\]|\\[\s\S])*)/.exec(withoutThinking(raw))?.[1] ?? '';
  // Escapes are taken in pairs, so that an escaped backslash at the end is not mistaken for half of one.
  const whole = soFar.replace(/(\\u[\da-fA-F]{0,3}$)|\\[\s\S]/g, (pair, cutOff) => (cutOff ? '' : pair));
  try {
    return JSON.parse(`"${whole}"`);
  } catch {
    return '';
  }
}

type Worded = Pick<Message, 'k' | 't' | 'ai'>;

/** The player may text "..."; the AI may not. */
const saysNothing = ({ k, t, ai }: Worded): boolean =>
  (k === 'thought' || (k === 'text' && (ai || !t))) && noWords(t);

/** Takes the messages that say nothing out of the list itself. */
export function dropWordless(msgs: (Worded | null | undefined)[]): void {
  for (let i = msgs.length - 1; i >= 0; i--) {
    const message = msgs[i];
    if (message && saysNothing(message)) msgs.splice(i, 1);
  }
}
