/** How the local servers' models mark the thinking that they send in the answer itself. */
const OPENING = /<think(?:ing)?>|\[THINK\]|◁think▷|<\|channel\|>analysis<\|message\|>|<\|channel>thought/i;
const CLOSING = /<\/think(?:ing)?>|\[\/THINK\]|◁\/think▷|<\|channel\|>final<\|message\|>|<channel\|>/i;
const OPENING_TAGS = [
  '<think>',
  '<thinking>',
  '[think]',
  '◁think▷',
  '<|channel|>analysis<|message|>',
  '<|channel>thought',
];
const LONGEST_TAG = Math.max(...OPENING_TAGS.map((tag) => tag.length));

/** The last answer began inside its thinking: some chat templates write the opening tag themselves. */
const last = { beganInside: false };

/**
 * The answer without its blocks of thinking. After words only a closed one counts, since "I <think> so" is
 * a text; while more may arrive, it is held back. From a brace on the answer is JSON, whose texts say what they like.
 */
function outsideBlocks(answer: string, arriving: boolean): string {
  let text = '';
  let rest = answer;
  for (let opening = OPENING.exec(rest); opening; opening = OPENING.exec(rest)) {
    const words = text + rest.slice(0, opening.index);
    const block = rest.slice(opening.index);
    const closing = CLOSING.exec(block);
    if (words.includes('{') || (words.trim() && !closing && !arriving)) break;
    text = words.trim() && (/\s$/.test(words) ? words : `${words} `);
    rest = closing ? block.slice(closing.index + closing[0].length).trimStart() : '';
  }
  return text + rest;
}

function read(answer: unknown, arriving = false): { text: string; beganInside: boolean } {
  const text = outsideBlocks(String(answer ?? ''), arriving);
  const end = CLOSING.exec(text);
  if (!end || OPENING.test(text.slice(0, end.index))) return { text, beganInside: false };
  return { text: text.slice(end.index + end[0].length).trimStart(), beganInside: true };
}

/** A model's answer without its thinking. A block that opens the answer and never closes leaves nothing. */
export const withoutThinking = (answer: unknown): string => read(answer).text;

/** The same for an answer that has just ended. How it began tells how to follow the next one. */
export function withoutThinkingAtEnd(answer: string): string {
  const { text, beganInside } = read(answer);
  last.beganInside = beganInside;
  return text;
}

/** Without an end that may be the first half of a tag. */
function withoutHalfTag(text: string): string {
  for (let length = LONGEST_TAG; length > 0; length--) {
    const end = text.slice(-length).toLowerCase();
    if (end && OPENING_TAGS.some((tag) => tag.startsWith(end))) return text.slice(0, -length);
  }
  return text;
}

/** The same for an answer that is still arriving: what may yet turn out to be thinking is held back too. */
export function withoutThinkingSoFar(answer: string): string {
  const { text, beganInside } = read(answer, true);
  if (last.beganInside && !beganInside) return '';
  const sure = withoutHalfTag(text);
  return sure.trim() && sure;
}
