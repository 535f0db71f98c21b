import { type ChatMessage, LIVE_END, LIVE_MARK, newestRunStart } from '../../ai/messages';

const CLOCK_LINE = /^(?:World time|Weather outside):.*(?:\r?\n)?/gm;
const FINAL_LINE_BREAKS = /(?<![\r\n])[\r\n]+$/;

const fromThem = (content: string): ChatMessage => ({ role: 'user', content });

/**
 * Puts the live game state before the other side's newest texts and the reminders after them. Everything
 * older stays byte for byte as it was, so a server that caches the start of a prompt reads only what is new.
 */
export function withLive(
  messages: ChatMessage[],
  live?: string | null,
  notes?: string | null,
): ChatMessage[] {
  if (!live && !notes) return messages;
  const start = newestRunStart(messages);
  const last = messages.length - 1;
  if (start > last) return [...messages, fromThem([live, notes].filter(Boolean).join('\n\n'))];
  return messages.map((message, at) => {
    const before = live && at === start ? LIVE_MARK + live + LIVE_END : '';
    const after = notes && at === last ? `\n\n${notes}` : '';
    return before || after ? fromThem(before + message.content + after) : message;
  });
}

/** The live state without its time and weather, for a prompt that tells them in a line of its own. */
export const dropClock = (live?: string | null): string =>
  (live ?? '').replace(CLOCK_LINE, '').replace(FINAL_LINE_BREAKS, '');
