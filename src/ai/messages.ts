export interface ChatMessage {
  role: 'system' | 'user' | 'assistant';
  content: string;
}

/** The live game state stands between these two marks, where the token budget and the log find it. */
export const LIVE_MARK = '[Right now, for this reply]\n';
export const LIVE_END = '\n\n[Their newest texts]\n';

/** Where the other side's closing run of texts begins; the list's length when it ends in anything else. */
export function newestRunStart(messages: readonly ChatMessage[]): number {
  let start = messages.length;
  while (start > 1 && messages[start - 1]?.role === 'user') start--;
  return start;
}
