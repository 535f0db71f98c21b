/*
 * Turns the status page's answer into the words of the settings and the status screen. The
 * functions touch no page and keep no state; headline gets the present time passed in, so equal
 * input gives equal words. Missing fields of an answer become empty text or are left out.
 */
import { MAKER_DOMAIN } from '../../ai/providers/hosts';
import { MONTHS, pad2 } from '../../core/basics/text';
import type { Incident, StatusAnswer } from './page';

const OVERALL_WORDS = new Map([
  ['ok', 'All working'],
  ['unknown', ''],
  ['maint', 'Maintenance'],
]);

export const STATE_WORDS = new Map([
  ['up', 'Working'],
  ['slow', 'Slow'],
  ['down', 'Down'],
  ['maint', 'Maintenance'],
  ['unknown', 'No data'],
]);

/** The first piece that a service's name holds says what it is for. */
const SERVICE_LINES = [
  ['ai', 'Replies are quick'],
  ['phone', 'Texts reach your phone'],
  ['voice', 'Spoken replies'],
  ['web', MAKER_DOMAIN],
] as const;

/**
 * An 'unknown' state has an empty entry, which `??` keeps; a state without an entry becomes 'Some
 * trouble'.
 */
export const settingsValue = (answer: StatusAnswer | null): string =>
  answer ? (OVERALL_WORDS.get(answer.overall ?? '') ?? 'Some trouble') : '';

export const serviceLine = (name: string): string =>
  SERVICE_LINES.find(([piece]) => name.toLowerCase().includes(piece))?.[1] ?? '';

const hourMinute = (time: Date): string => `${pad2(time.getHours())}:${pad2(time.getMinutes())}`;

function ago(ms: number): string {
  // A check that seems to lie in the future, after a clock change, counts as 0 s.
  const seconds = Math.max(0, Math.round(ms / 1000));
  if (seconds < 90) return `${seconds} s ago`;
  // 5399 s rounds to 90 min, while 5400 s is 1.5 h and rounds to 2 h.
  return seconds < 5400 ? `${Math.round(seconds / 60)} min ago` : `${Math.round(seconds / 3600)} h ago`;
}

export function headline(
  answer: StatusAnswer | null,
  failed: boolean,
  now: number,
): [title: string, line: string] {
  if (!answer)
    return failed
      ? ['Could not reach the status page', 'Check your connection and try again.']
      : ['Checking...', ''];
  const { text = '', maintenance, updated } = answer;
  // Maintenance replaces the time of the last check, and with it the words about a failed refresh.
  const pieces = maintenance
    ? [maintenance.note, maintenance.until && `back around ${hourMinute(new Date(maintenance.until))}`]
    : [updated && `Last checked ${ago(now - updated)}`, failed && 'could not refresh'];
  return [String(text), pieces.filter(Boolean).join(' · ')];
}

export function incidentWords({ name, from = 0, to }: Incident): { title: string; sub: string } {
  const what = String(name ?? '');
  // At least 1, so a trouble of ten seconds does not read as 0 min. Without `to` the result goes
  // unused.
  const minutes = Math.max(1, Math.round(((to ?? 0) - from) / 60_000));
  const lasted = minutes < 90 ? `${minutes} min` : `${Math.round(minutes / 60)} h`;
  const began = new Date(from);
  return {
    title: `${what.slice(0, 1)}${what.slice(1).toLowerCase()} ${to ? `was down for ${lasted}` : 'is down right now'}`,
    sub: `${began.getDate()} ${MONTHS[began.getMonth()]}, ${hourMinute(began)}`,
  };
}
