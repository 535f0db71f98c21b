/** Nothing that the service says is shown, logged or handed on before it has passed one of these. */

export type Fields = Readonly<Record<string, unknown>>;

/** Status 0 means that the service was not reached. */
export interface Answer<Body = Fields> {
  status: number;
  body: Body;
}

const PLAIN_MAX = 160;
const NOT_PLAIN = /[<>{}]|sk-/;

export const cut = (value: unknown, max: number): string =>
  typeof value === 'string' ? value.slice(0, max) : '';

export const isFilled = (value: unknown): value is string => typeof value === 'string' && value !== '';

/** The service's message, or nothing when it could be markup or hold a key. */
export function linkPlain(message: unknown): string {
  const text = typeof message === 'string' ? message.trim() : '';
  return text.length > PLAIN_MAX || NOT_PLAIN.test(text) ? '' : text;
}

/** The answer's status word, fit for the log. */
export const linkWord = ({ status }: Fields): string =>
  typeof status === 'string' && /^[\w-]{1,24}$/.test(status) ? status : '';

/** A proxy or a network may answer in the service's place, with a page. The service then counts as not reached. */
export const serviceStatus = (status: number, body: string): number =>
  (status === 200 || status === 404) && /^\s*</.test(body) ? 0 : status;

/** No answer, too many requests or the service's own failure: it says nothing about the account. */
export const isOutage = (status: number): boolean => status === 0 || status === 429 || status >= 500;
