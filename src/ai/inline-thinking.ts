/** How the local servers' models mark the thinking that they send in the answer itself. */
const OPENING = /<think(?:ing)?>|\[THINK\]|<\|channel\|>analysis<\|message\|>/i;
const CLOSING = /<\/think(?:ing)?>|\[\/THINK\]|<\|channel\|>final<\|message\|>/i;
const OPENING_TAGS = ['<think>', '<thinking>', '[think]', '<|channel|>analysis<|message|>'];

const OPENING_BLOCKS = new RegExp(
  String.raw`^(?:\s*(?:${OPENING.source})[\s\S]*?(?:(?:${CLOSING.source})\s*|$))+`,
  'i',
);

/** The last answer began inside its thinking: some chat templates write the opening tag themselves. */
const last = { beganInside: false };

function read(answer: unknown): { text: string; beganInside: boolean } {
  const text = String(answer ?? '').replace(OPENING_BLOCKS, '');
  const end = CLOSING.exec(text);
  if (!end || OPENING.test(text.slice(0, end.index))) return { text, beganInside: false };
  return { text: text.slice(end.index + end[0].length).trimStart(), beganInside: true };
}

/** A model's answer without the thinking that opens it. A block that never closes leaves nothing. */
export const withoutThinking = (answer: unknown): string => read(answer).text;

/** The same for an answer that has just ended. How it began tells how to follow the next one. */
export function withoutThinkingAtEnd(answer: string): string {
  const { text, beganInside } = read(answer);
  last.beganInside = beganInside;
  return text;
}

/** The same for an answer that is still arriving: what may yet turn out to be thinking is held back too. */
export function withoutThinkingSoFar(answer: string): string {
  const { text, beganInside } = read(answer);
  if (last.beganInside && !beganInside) return '';
  const start = text.trimStart().toLowerCase();
  return OPENING_TAGS.some((tag) => tag.startsWith(start.slice(0, tag.length))) ? '' : text;
}
