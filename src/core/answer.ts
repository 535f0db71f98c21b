import { isRecord } from './basics/text';
import { log } from './log';

/** The game escapes characters that JSON does not, an apostrophe in a name above all. */
const fixEscapes = (text: string): string =>
  text.replace(/\\([\s\S])/g, (pair, next: string) => ('"\\/bfnrtu'.includes(next) ? pair : next));

export function parseJSON(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    const value: unknown = JSON.parse(fixEscapes(text));
    log.debug('json', 'repaired invalid escapes in a game reply', text.slice(0, 300));
    return value;
  }
}

function unwrapText(text: string): unknown {
  const trimmed = text.trim();
  if (!/^[{[]/.test(trimmed)) return text;
  try {
    return unwrap(parseJSON(trimmed));
  } catch {
    log.warn('json', 'game reply is not valid JSON, even after repair', trimmed.slice(0, 1000));
    return text;
  }
}

/** Peels the game's answer envelope, however many layers it has. */
export function unwrap(answer: unknown): unknown {
  if (typeof answer === 'string') return unwrapText(answer);
  if (!isRecord(answer)) return answer;
  if (answer.result !== undefined) return unwrap(answer.result);
  if (answer.data !== undefined) return unwrap(answer.data);
  const { message } = answer;
  return typeof message === 'string' && message.trim().startsWith('{') ? unwrapText(message) : answer;
}

export const isRefusal = (answer: unknown): boolean => isRecord(answer) && answer.success === false;

/** The host marks an answer that it took for none. */
export const isNoAnswer = (answer: unknown): boolean =>
  isRefusal(answer) || (isRecord(answer) && Boolean(answer._failed));

const dropGaps = <T>(value: T): T =>
  Array.isArray(value) ? (value.filter((entry) => entry !== null) as T) : value;

/** Without the empty entries that the game may leave in its lists, which would each stop a whole feature. */
export const withoutGaps = (answer: unknown): unknown =>
  isRecord(answer)
    ? Object.fromEntries(Object.entries(answer).map(([name, value]) => [name, dropGaps(value)]))
    : dropGaps(answer);

function listInText(text: unknown): unknown {
  if (typeof text !== 'string' || !text.includes('[')) return null;
  try {
    return parseJSON(text.slice(text.indexOf('[')));
  } catch {
    return null;
  }
}

/** The list that an answer holds under one of these names, in its message, or by itself, at times as text. */
export function findList(answer: unknown, ...names: string[]): unknown[] | null {
  const forms = isRecord(answer) ? [...names, 'message'].map((name) => answer[name]) : [answer];
  const lists = forms.map((form) => (Array.isArray(form) ? form : listInText(form)));
  return dropGaps(lists.find(Array.isArray)) ?? null;
}
