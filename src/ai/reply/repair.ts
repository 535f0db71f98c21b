import { isRecord } from '../../core/basics/text';
import { jsonOf } from '../json';

/** What a model wrote for each field, before any of it is trusted. */
export interface ReplyFields {
  status?: unknown;
  texts: readonly unknown[];
  thought?: unknown;
}

const INSIDE = String.raw`([^"\\]*(?:\\[\s\S][^"\\]*)*)`;
const QUOTED = `"${INSIDE}"`;
const STATUS_VALUE = /"status"\s*:\s*"(\w+)"/;
const THOUGHT_VALUE = new RegExp(String.raw`"thought"\s*:\s*${QUOTED}`);
const TEXTS_FIELD = /"texts?"\s*:\s*\[?/;
const LATER_FIELD = /"(?:thought|status)"\s*:/;
/** What stands before a string, its inside, and the colon that makes it a field's name. */
const NEXT_STRING = new RegExp(String.raw`([^"]*)${QUOTED}(\s*:)?`, 'gy');

const CODE_FENCE = '(?:```\\w*\\s*)';
/** In JSON that was encoded twice, line breaks and quotes stand behind a backslash. */
const GAP = String.raw`(?:\s|\\[nrt])*`;
const ANY_QUOTE = String.raw`(?:\\*["'“”‘’])`;
const FIRST_KEY = String.raw`${ANY_QUOTE}?(?:\w+${ANY_QUOTE}?\s*(?:[:：]|$)|$)`;
const OBJECT_OPENING = new RegExp(String.raw`^${CODE_FENCE}?["']?(?:\[${GAP})?\{${GAP}${FIRST_KEY}`);

/** A German, Polish or Czech quote that a plain mark closes, which to JSON is the string's end. */
const HALF_QUOTED = /„([^„"“”\\\n]{1,200})"(?!\s*(?:[\]}:]|,\s*["{]))/g;
const STRING_OR_WIDE_MARK = new RegExp(String.raw`${QUOTED}|[：，](?=\s*["[{\dtfn-])`, 'g');
const PLAIN_MARKS = new Map([
  ['：', ':'],
  ['，', ','],
]);

const BEFORE_A_STRING = String.raw`(?:[[{]|"\s*:|(?:["\]}\d]|true|false|null)\s*,)\s*`;
/** Also the next string, where the model left out the comma. */
const AFTER_A_STRING = String.raw`\s+"|"[^\s,\]}]|\s*(?:[\]}:]|,\s*["{]|$)`;
/** A plain quotation mark that neither begins nor ends a string: {"texts":["Il a dit "non" hier"]}. */
const INNER_QUOTE = new RegExp(String.raw`(?<!\\|${BEFORE_A_STRING})"(?!${AFTER_A_STRING})`, 'g');
/** A string that is closed twice: {"texts":["hey you""]}. */
const CLOSED_TWICE = new RegExp(String.raw`"(?<=${BEFORE_A_STRING}")${INSIDE}""(?=\s*[\]},])`, 'g');

/** From the first brace to the last. */
export const outerObject = (text: string): string =>
  text.slice(Math.max(text.indexOf('{'), 0), text.lastIndexOf('}') + 1);

/** The list that an answer is, but for a code fence around it. */
export const wholeList = (text: string): string =>
  /^(?:```\w*\s*)?(\[[\s\S]*\])\s*(?:```)?$/.exec(text)?.[1] ?? '';

/** An answer whose JSON broke on the quotes, colons or commas of its language, with marks that JSON takes. */
export function withJsonMarks(answer: string): string {
  const isWhole = (text: string) => isRecord(jsonOf(outerObject(text)));
  if (isWhole(answer)) return answer;
  const marked = answer
    .replace(HALF_QUOTED, '„$1“')
    .replace(STRING_OR_WIDE_MARK, (found) => PLAIN_MARKS.get(found) ?? found)
    .replace(CLOSED_TWICE, '"$1"');
  const escaped = marked.replace(INNER_QUOTE, '\\"');
  return isWhole(escaped) ? escaped : marked;
}

/** The text begins like an object, whatever its quotes, even one that is cut off inside its first key. */
export const opensAsObject = (text: string): boolean => OBJECT_OPENING.test(text);

export const namesReplyField = (text: string): boolean => /"(?:texts?|status|thought)"\s*:/.test(text);

/** The top-level `{…}` runs of a text, valid JSON or not. */
export function jsonObjects(text: string): string[] {
  const objects: string[] = [];
  let depth = 0;
  let start = 0;
  let inString = false;
  for (let at = 0; at < text.length; at++) {
    const char = text[at];
    if (char === '"') inString = !inString;
    else if (inString) at += char === '\\' ? 1 : 0;
    else if (char === '{' && depth++ === 0) start = at;
    else if (char === '}' && depth > 0 && --depth === 0) objects.push(text.slice(start, at + 1));
  }
  return objects;
}

function unquote(inside: string): string {
  const value = jsonOf(`"${inside}"`);
  return typeof value === 'string' ? value : inside.replace(/\\"/g, '"').replace(/\\n/g, '\n');
}

function looseTexts(text: string): string[] {
  const field = TEXTS_FIELD.exec(text);
  if (!field) return [];
  const [rest = ''] = text.slice(field.index + field[0].length).split(LATER_FIELD, 1);
  const texts: string[] = [];
  for (const [, before = '', inside = '', colon] of rest.matchAll(NEXT_STRING)) {
    if (before.includes(']') || colon) break;
    texts.push(unquote(inside));
  }
  return texts;
}

/** The fields that can still be picked out of broken JSON, or null when that is neither a status nor a text. */
export function looseFields(text: string): ReplyFields | null {
  const status = STATUS_VALUE.exec(text)?.[1];
  const texts = looseTexts(text);
  if (!status && texts.length === 0) return null;
  return { status, texts, thought: unquote(THOUGHT_VALUE.exec(text)?.[1] ?? '') };
}
