import { twelveHour, WEEKDAYS } from '../../core/basics/text';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;

const WAIT_IN_WORDS =
  /(?:try again|retry)\D{0,20}(\d+(?:\.\d+)?)\s*(?:(ms|milliseconds?)|(m|mins?|minutes?)|s|secs?|seconds?)\b/i;
const RESET_IN_WORDS = /resets at (\d{4}-\d\d-\d\d)[ T](\d\d:\d\d)/i;
const UTC_RESET_IN_WORDS = new RegExp(String.raw`${RESET_IN_WORDS.source}(?::\d\d)?\s*UTC`, 'i');
const UTC_RESET_PAIR = /"resets_at"\s*:\s*"(\d{4}-\d\d-\d\d)T(\d\d:\d\d)(?::\d\d(?:\.\d+)?)?(?:Z|\+00:00)"/;

export const wholeSeconds = (ms: number): number => Math.round(ms / 1000);

/** How long the message limit lasts, 0 when the body does not say. The server's clock is never trusted for it. */
export function limitSecsOf(body: string): number {
  const pair = /"resets_in_s"\s*:\s*(\d+)/.exec(body) ?? /"retry_after_s"\s*:\s*(\d+)/.exec(body);
  return pair ? Math.max(Number(pair[1]), 1) : 0;
}

function waitInWords(body: string): number {
  const [, amount = 0, millis, minutes] = WAIT_IN_WORDS.exec(body) ?? [];
  if (millis) return Number(amount);
  return Number(amount) * (minutes ? MINUTE_MS : 1000);
}

/** How long the server says to wait, in ms; 0 when it says nothing. */
export function waitOf(retryAfter: string | null, body: string): number {
  const seconds = Number(retryAfter) > 0 ? Number(retryAfter) : limitSecsOf(body);
  return Math.ceil(seconds * 1000 || waitInWords(body));
}

const utcTime = (found: RegExpExecArray | null): number =>
  found ? Date.parse(`${found[1]}T${found[2]}:00Z`) : Number.NaN;

function secondsUntilFree(body: string, now: number): number {
  const seconds = /"retry_after_s"\s*:\s*(\d+(?:\.\d+)?)/.exec(body)?.[1];
  if (seconds) return Number(seconds);
  const minutes = /frees up in (\d+) minute/i.exec(body)?.[1];
  if (minutes) return Number(minutes) * 60;
  const stamp = /"resets_at"\s*:\s*"([^"]+)"/.exec(body)?.[1];
  return ((stamp ? Date.parse(stamp) : utcTime(RESET_IN_WORDS.exec(body))) - now) / 1000;
}

const counted = (count: number, unit: string): string =>
  count > 0 ? `${count} ${unit}${count === 1 ? '' : 's'}` : '';

/** When the next message of the rolling limit frees up: "in 1 hour and 5 minutes", or empty. */
export function freesWords(body: string, now = Date.now()): string {
  const seconds = secondsUntilFree(body, now);
  if (!Number.isFinite(seconds) || seconds < 0) return '';
  const minutes = Math.max(Math.ceil(seconds / 60), 1);
  const parts = [counted(Math.floor(minutes / 60), 'hour'), counted(minutes % 60, 'minute')];
  return `in ${parts.filter(Boolean).join(' and ')}`;
}

const clockWords = (time: Date): string => twelveHour(time.getHours(), time.getMinutes());

function dayWords(time: Date, now: Date): string {
  const midnightIn = (days: number) => new Date(now.getFullYear(), now.getMonth(), now.getDate() + days);
  if (time < midnightIn(1)) return 'later today';
  return time < midnightIn(2) ? 'tomorrow' : `on ${WEEKDAYS[time.getDay()]}`;
}

/** When the daily limit resets, by the player's own clock: "tomorrow at 1:00 AM", or empty. */
export function resetWords(body: string, now = Date.now()): string {
  const at = utcTime(UTC_RESET_IN_WORDS.exec(body) ?? UTC_RESET_PAIR.exec(body));
  if (!(at > now)) return '';
  if (at - now < HOUR_MS) return 'in a little while';
  return `${dayWords(new Date(at), new Date(now))} at ${clockWords(new Date(at))}`;
}
