/*
 * Turns the service's untyped strikes answer into bounded data, and that data into rows of text.
 * `stClean` forces the counts into range, so `strikeRows` can rely on `approved` lying between 0
 * and `limit`. Neither keeps any state between calls.
 */
import { clamp } from '../../../core/basics/numbers';
import { isRecord } from '../../../core/basics/text';
import { type Answer, cut, type Fields } from './answers';
import { niceDate } from './dates';

const USUAL_LIMIT = 3;
const MOST_STRIKES = 10;
const WORDS_MAX = 300;

export interface Strikes {
  limit: number;
  approved: number;
  /** Access to the service is turned off. */
  off: boolean;
  contact: string;
  strikes: { number: number; date: string; reason: string }[];
}

export type StrikesAnswer = Answer<Strikes | null>;

export const NO_STRIKES = { status: 0, body: null };

/** Null for anything but a strikes answer, such as the deletion status that shares its path. */
export function stClean(body: Fields): Strikes | null {
  if (body.ok !== true || typeof body.approved !== 'number' || !Array.isArray(body.strikes)) return null;
  // Worked out first, since it bounds the list, the strike numbers and `approved`. A missing, zero
  // or unreadable limit becomes 3, and 25 becomes 10.
  const limit = clamp(Number(body.limit) || USUAL_LIMIT, 1, MOST_STRIKES);
  const strikes = body.strikes.slice(0, limit).map((entry, index) => {
    // A malformed entry keeps its row and is numbered by position, so the second becomes strike 2.
    const { number, date, reason }: Fields = isRecord(entry) ? entry : {};
    return {
      number: clamp(Number(number) || index + 1, 1, limit),
      date: cut(date, 10),
      reason: cut(reason, WORDS_MAX),
    };
  });
  const approved = clamp(body.approved || 0, 0, limit);
  return { limit, approved, off: body.access_off === true, contact: cut(body.contact, WORDS_MAX), strikes };
}

function dateWords(date: string): string {
  // Noon, so that no time zone moves it to another day.
  const noon = new Date(`${date}T12:00:00`);
  // An unreadable date is shown as it came; an empty one drops out of the row's `sub`.
  return Number.isNaN(noon.getTime()) ? date : niceDate(noon);
}

/** Empty while there is nothing to tell. */
export function strikeRows({
  limit,
  approved,
  off,
  contact,
  strikes,
}: Strikes): { title: string; sub?: string; warn?: boolean }[] {
  if (approved < 1 && !off) return [];
  const listed = strikes.map(({ number, date, reason }) => ({
    title: `Strike ${number} of ${limit}`,
    sub: [dateWords(date), reason].filter(Boolean).join(' · '),
  }));
  // With a limit of 3, the warning shows at exactly 2 approved strikes.
  const rule = {
    title: 'Three strikes turns off access to Nimbla AI.',
    ...(approved === limit - 1 && { sub: 'One more strike turns off your access.', warn: true }),
  };
  const rows = off
    ? [{ title: 'Your access to Nimbla AI has been turned off.' }, ...listed]
    : [...listed, rule];
  return contact ? [...rows, { title: contact }] : rows;
}
