/*
 * Turns cleaned usage figures into the title, value, sentence and bar share of a limit row.
 * `messagesRow` and `voiceRow` choose between a rolling limit, which tells how long to wait, and a
 * fixed period, which names a time or date. Both paths end in `counted`, which writes the numbers.
 * The current time is passed in, so the results depend only on the arguments.
 */
import { DAY_MINUTES } from '../../../core/basics/numbers';
import { niceDate, niceTime } from './dates';
import type { Allowance, Usage } from './usage';

export interface LimitRow {
  title: string;
  value: string;
  sub: string;
  warn?: boolean;
  /** How much of the limit is used, from 0 to 1; absent without a limit. */
  share?: number;
}

type Words = Omit<LimitRow, 'title'>;

/**
 * Rounds up to whole minutes, so 61 seconds read "in 2 min". Hours and minutes are used up to 47 h
 * 59 min, then rounded days: 3600 minutes is 2.5 days and reads "in 3 days". An unreadable date
 * gives an empty string, which callers take as "say nothing".
 */
export function usIn(iso: string, now: number): string {
  const minutes = Math.ceil((Date.parse(iso) - now) / 60_000);
  if (Number.isNaN(minutes)) return '';
  if (minutes < 1) return 'in less than a minute';
  if (minutes < 60) return `in ${minutes} min`;
  if (minutes >= 2 * DAY_MINUTES) return `in ${Math.round(minutes / DAY_MINUTES)} days`;
  return `in ${Math.floor(minutes / 60)} h${minutes % 60 ? ` ${minutes % 60} min` : ''}`;
}

export function counted({ used, limit }: Allowance, sub: string): Words {
  if (limit === null) return { value: 'No limit', sub: `${used} used${sub && `. ${sub}`}` };
  // Use beyond the limit still fills the bar exactly, and a limit of 0 gives 1 without dividing by
  // zero.
  return { value: `${used} of ${limit}`, sub, share: used >= limit ? 1 : used / limit };
}

function usRolling(part: Allowance, now: number): Words {
  // `next` comes first when it is filled; otherwise the wait runs to `resets`.
  const when = usIn(part.next || part.resets, now);
  if (!when) return counted(part, part.used === 0 ? 'Nothing used yet' : '');
  const reached = part.limit !== null && part.used >= part.limit;
  return reached
    ? { ...counted(part, `Limit reached. Resets ${when}`), warn: true }
    : counted(part, `Resets ${when}`);
}

function usLine(part: Allowance, what: 'time' | 'date'): Words {
  const resets = new Date(part.resets);
  if (Number.isNaN(resets.getTime())) return counted(part, '');
  return counted(part, what === 'time' ? `Resets at ${niceTime(resets)}` : `Resets on ${niceDate(resets)}`);
}

/** An older answer has a five-hour limit on top of the day's. */
export const theDay = (messages: NonNullable<Usage['messages']>): Allowance =>
  (messages.rolling && messages.period.startsWith('5') && messages.day) || messages;

/** Rounded down, so that it reads 45 of 45 only when all are used. */
export const inWholeMinutes = (voice: Allowance): Allowance => ({
  ...voice,
  used: Math.floor(voice.used),
  limit: voice.limit && Math.round(voice.limit),
});

export function messagesRow(messages: NonNullable<Usage['messages']>, now: number): LimitRow {
  if (!messages.rolling) return { title: 'Messages today', ...usLine(messages, 'time') };
  return { title: 'Messages, 24-hour limit', ...usRolling(theDay(messages), now) };
}

export function voiceRow(voice: Usage['voice'], now: number): LimitRow | null {
  // Checked before rounding: a limit of 0 means no row, while null means unlimited and does get
  // one.
  if (!voice || voice.limit === 0) return null;
  const title = voice.rolling ? 'Voice, 30-day limit' : 'Voice minutes this month';
  if (voice.included === false)
    return { title, value: 'Not included', sub: 'Voice is not part of your plan.' };
  const minutes = inWholeMinutes(voice);
  return { title, ...(voice.rolling ? usRolling(minutes, now) : usLine(minutes, 'date')) };
}
