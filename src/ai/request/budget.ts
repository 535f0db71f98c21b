import { guarded } from '../../core/async';
import { contentOf, type FitResult } from '../chat-options';
import { type ChatMessage, LIVE_MARK, newestRunStart } from '../messages';
import { isCloud, type Provider } from '../providers/providers';

/** The input budgets of the maker's models, in tokens. */
export const CTX_CAPS: Readonly<Record<string, number>> = {
  'nimbla-chat': 11_000,
  'nimbla-auto': 11_000,
  'nimbla-altavo': 31_000,
  default: 11_000,
};
/** The fewest messages that stay after the system prompt. */
const CTX_KEEP = 6;
/** Characters per token: a little fewer than English really has, so the estimate errs on the safe side. */
const CTX_CHARS = 3.5;
const CTX_PER_MESSAGE = 4;
/** The headings of the prompt's game extras, in the order they are given up. */
const CTX_EXTRAS = [
  '[People near you]',
  'Shared moments that fit',
  '[People who came up',
  '[Your memories from the game',
];
const MEMORY_HEADING = 'Your memories';
const BLANK_LINE = '\n\n';

/** Gives a memory paragraph back without its oldest unpinned memory, or nothing when none is left. */
type MemoryTrimmer = (paragraph: string) => string | null | undefined;

let memoryTrimmer: MemoryTrimmer | null = null;

export function setMemoryTrimmer(hook: MemoryTrimmer | null): void {
  memoryTrimmer = hook;
}

/** The model's input budget; 0 means none, as for every provider but the maker's service. */
export function ctxCap(cfg: Provider, model: string): number {
  if (!isCloud(cfg)) return 0;
  const overrides = cfg?.contextCaps;
  const cap = Number(overrides?.[model] || CTX_CAPS[model] || overrides?.default || CTX_CAPS.default);
  return Math.max(cap, 0) || 0;
}

export const charsOf = (messages: readonly ChatMessage[]): number =>
  messages.reduce((chars, message) => chars + contentOf(message).length, 0);

const tokensFor = (chars: number, count: number): number =>
  Math.ceil(chars / CTX_CHARS) + count * CTX_PER_MESSAGE;

export function estimateTokens(messages: readonly ChatMessage[], extraChars?: number): number {
  return tokensFor(charsOf(messages) + (Number(extraChars) || 0), messages.length);
}

/** The messages being cut, and what they must fit. */
interface Fitting {
  messages: ChatMessage[];
  cap: number;
  extraChars: number;
}

const isOver = ({ messages, cap, extraChars }: Fitting): boolean =>
  estimateTokens(messages, extraChars) > cap;

const opensWith = (paragraph: string, heading: string): boolean =>
  paragraph.startsWith(heading, paragraph.startsWith(LIVE_MARK) ? LIVE_MARK.length : 0);

/** Texts go a block at a time, so the history that stays opens on a user message, never on the model's own. */
function dropOldestTexts({ messages, cap, extraChars }: Fitting): string[] {
  const newestRun = newestRunStart(messages);
  if (messages[0]?.role !== 'system' || newestRun === messages.length) return [];

  let chars = charsOf(messages) + extraChars;
  let kept = 1;
  while (kept < newestRun && tokensFor(chars, 1 + messages.length - kept) > cap) {
    let blockEnd = kept + 1;
    while (messages[blockEnd]?.role !== 'user') blockEnd++;
    if (messages.length - blockEnd < CTX_KEEP) break;
    chars -= charsOf(messages.slice(kept, blockEnd));
    kept = blockEnd;
  }
  const dropped = messages.splice(1, kept - 1).length;
  return dropped > 0 ? [`texts:${dropped}`] : [];
}

function dropParagraphs(messages: ChatMessage[], heading: string): boolean {
  let dropped = false;
  for (const message of messages) {
    const paragraphs = contentOf(message).split(BLANK_LINE);
    const kept = paragraphs.filter((paragraph) => !opensWith(paragraph, heading));
    if (kept.length === paragraphs.length) continue;
    message.content = kept.join(BLANK_LINE);
    dropped = true;
  }
  return dropped;
}

function dropExtras(fitting: Fitting): string[] {
  return CTX_EXTRAS.flatMap((heading) =>
    isOver(fitting) && dropParagraphs(fitting.messages, heading) ? `extra:${heading}` : [],
  );
}

function dropOldestMemory(message: ChatMessage): boolean {
  const paragraphs = contentOf(message).split(BLANK_LINE);
  for (const [index, paragraph] of paragraphs.entries()) {
    if (!opensWith(paragraph, MEMORY_HEADING)) continue;
    const trimmed = guarded('ai', 'the memory trimmer', () => memoryTrimmer?.(paragraph));
    // Only a shorter paragraph counts, or the trimming would never end.
    if (typeof trimmed !== 'string' || trimmed.length >= paragraph.length) continue;
    paragraphs[index] = trimmed;
    message.content = paragraphs.join(BLANK_LINE);
    return true;
  }
  return false;
}

function dropOldestMemories(fitting: Fitting): string[] {
  let dropped = 0;
  while (isOver(fitting) && fitting.messages.some(dropOldestMemory)) dropped++;
  return dropped > 0 ? [`memories:${dropped}`] : [];
}

/** Each cuts only while the request is still too long. */
const CUTS = [dropOldestTexts, dropExtras, dropOldestMemories];

/** Cuts the messages, in place, until they fit the budget or nothing more may go. */
export function fitToBudget(messages: ChatMessage[], cap: number, extraChars?: number): FitResult {
  const start = estimateTokens(messages, extraChars);
  if (!cap || start <= cap) return { messages, steps: [], tokens: start, start, cap, over: false };
  const steps = CUTS.flatMap((cut) => cut({ messages, cap, extraChars: Number(extraChars) || 0 }));
  const tokens = estimateTokens(messages, extraChars);
  return { messages, steps, tokens, start, cap, over: tokens > cap };
}
