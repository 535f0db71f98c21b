const OPENING_TAG = '<think>';
const OPENING_BLOCKS = /^(?:\s*<think>[\s\S]*?(?:<\/think>\s*|$))+/i;

/**
 * A model's answer without the `<think>` block that opens it, which is how local servers send the thinking.
 * A block that never closes leaves nothing.
 */
export const withoutThinking = (answer: unknown): string => String(answer ?? '').replace(OPENING_BLOCKS, '');

/** The same for an answer that is still arriving: what may yet become the opening tag is held back too. */
export function withoutThinkingSoFar(answer: string): string {
  const rest = withoutThinking(answer);
  const start = rest.trimStart().slice(0, OPENING_TAG.length).toLowerCase();
  return OPENING_TAG.startsWith(start) ? '' : rest;
}
