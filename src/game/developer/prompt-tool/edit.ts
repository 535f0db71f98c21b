import type { ChatMessage } from '../../../ai/messages';
import type { PromptEdits } from '../../../core/brain/developer';

const MISSED_SHOWN = 40;

/** Takes out from `start` up to `end`, which stays; an empty `end` is the end of the text. */
function cutOut(text: string, start: string, end: string): string {
  const from = text.indexOf(start);
  const to = end ? text.indexOf(end, from + start.length) : text.length;
  return from < 0 || to < 0 ? text : text.slice(0, from) + text.slice(to);
}

const swapAll = (text: string, find: string, put: string): string => text.split(find).join(put);

/** A copy of the request with pieces cut and swapped, and the edits that changed nothing. */
export function knowsEdit(given: readonly ChatMessage[], { cut = [], swap = [] }: PromptEdits) {
  let messages = [...given];
  const missed: string[] = [];
  for (const [edit, pairs] of [
    [cutOut, cut],
    [swapAll, swap],
  ] as const) {
    for (const [first, second] of pairs) {
      const before = messages;
      messages = before.map((message) => ({ ...message, content: edit(message.content, first, second) }));
      if (messages.every(({ content }, at) => content === before[at]?.content))
        missed.push(first.slice(0, MISSED_SHOWN));
    }
  }
  return { messages, missed };
}
