import { BUILD, BUILD_NO, SHIPPING, VERSION } from '../build';

const HEAD_RE = /^(Nimbla version |Log written by |Covers )/;
const HEAD_MONTHS = 'Jan. Feb. March April May June July Aug. Sept. Oct. Nov. Dec.'.split(' ');
const SUFFIX: Record<number, string> = { 1: 'st', 21: 'st', 31: 'st', 2: 'nd', 22: 'nd', 3: 'rd', 23: 'rd' };

const day = (date: Date) =>
  `${HEAD_MONTHS[date.getMonth()]} ${date.getDate()}${SUFFIX[date.getDate()] ?? 'th'}`;
const dayAndYear = (date: Date) => `${day(date)}, ${date.getFullYear()}`;

/** The player's local days that the lines were written on. */
function coversLine(body: string): string[] {
  const times = body.match(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d/gm) ?? [];
  const dateAt = (i: number) => new Date(`${times[i]?.replace(' ', 'T')}Z`);
  const [first, last] = [dateAt(0), dateAt(times.length - 1)];
  if (Number.isNaN(first.getTime() + last.getTime())) return [];
  if (dayAndYear(first) === dayAndYear(last)) return [`Covers ${dayAndYear(last)}`];
  const from = first.getFullYear() === last.getFullYear() ? day(first) : dayAndYear(first);
  return [`Covers ${from} to ${dayAndYear(last)}`];
}

export function withHead(body: string): string {
  return [
    `Nimbla version ${VERSION} (build ${BUILD_NO}, ${BUILD}${SHIPPING ? '' : ', developer copy'})`,
    'Log written by this version; older sessions below may be from an earlier one (see each "new session" line).',
    ...coversLine(body),
    '',
    body,
  ].join('\n');
}

export function withoutHead(file: string): string {
  const lines = file.split('\n').filter((line) => !HEAD_RE.test(line));
  return lines.join('\n').replace(/^\s*\n/, '');
}

export const sessionMarker = (note = ''): string =>
  `======== new session: Nimbla ${VERSION}, build ${BUILD_NO}${note} ========`;
