/*
 * Reads an error of Google's out of a response body and turns it into one line that can follow the
 * player's words. The body is parsed, its status, reason and message are matched against a table
 * of meanings, and the line is put together from the result. The message only helps to pick a
 * meaning and is never copied into the output.
 */
import { asText, isRecord } from '../../core/basics/text';
import { jsonOf } from '../json';

interface GoogleError {
  /** Google's own fixed words, and ours for what they mean. */
  status: string;
  reason: string;
  meaning: string;
}

/**
 * The first fitting row wins, and one matching field is enough. Reasons therefore stand above the
 * broad statuses: `PERMISSION_DENIED` with the reason `SERVICE_DISABLED` is told as a switched-off
 * API.
 */
const MEANINGS: readonly { reason?: string; message?: RegExp; status?: string; meaning: string }[] = [
  { reason: 'API_KEY_INVALID', message: /API key not valid/i, meaning: 'the key is not valid' },
  {
    reason: 'API_KEY_SERVICE_BLOCKED',
    message: /are blocked/i,
    meaning:
      'the key is not allowed to use this Google API: switch the API on for the project of the key, or remove the restriction on the key, or make a key for this service',
  },
  { reason: 'SERVICE_DISABLED', meaning: 'this Google API is switched off for the project of the key' },
  {
    reason: 'CREDENTIALS_MISSING',
    message: /API keys are not supported/i,
    meaning: 'Google does not take an API key for this call',
  },
  { status: 'RESOURCE_EXHAUSTED', meaning: 'the key has used up its quota or rate limit' },
  { status: 'PERMISSION_DENIED', meaning: 'Google denied permission to this key' },
  { status: 'UNAUTHENTICATED', meaning: 'Google did not accept the key' },
];

function errorIn(body: string): Record<string, unknown> | null {
  const value = jsonOf(body);
  const holder: unknown = Array.isArray(value) ? value[0] : value;
  return isRecord(holder) && isRecord(holder.error) ? holder.error : null;
}

/**
 * Leaves only letters, digits and underscores, so quotes, spaces or markup from the body cannot
 * reach the player's line.
 */
const fixedWord = (word: string): string => word.replace(/\W/g, '');

export function googleError(body: string): GoogleError | null {
  const error = errorIn(body);
  // Another provider's error with a `code` passes too; with no status and no known meaning it
  // later adds no line.
  if (!error?.status && !error?.code) return null;
  const details = Array.isArray(error.details) ? error.details.filter(isRecord) : [];
  const reason = asText(details.find((detail) => detail.reason)?.reason ?? '');
  const status = asText(error.status ?? '');
  const message = asText(error.message ?? '');
  const known = MEANINGS.find(
    (row) =>
      (row.reason && reason.includes(row.reason)) ||
      (row.status && status.includes(row.status)) ||
      row.message?.test(message),
  );
  return { status: fixedWord(status), reason: fixedWord(reason), meaning: known?.meaning ?? '' };
}

/** Never the key, the project or Google's own message. */
function googleLine(error: GoogleError | null): string {
  if (!error?.meaning && !error?.status) return '';
  const words = [error.status, error.reason].filter(Boolean).join(', ');
  // `NOT_FOUND` without a known meaning gives "Google says: NOT_FOUND."; with a meaning, the words
  // follow in brackets.
  return `Google says: ${error.meaning && words ? `${error.meaning} (${words})` : error.meaning || words}.`;
}

/** Our words, followed by Google's line when the body is an error of Google's. */
export const withGoogleLine = (words: string, body: string): string =>
  `${words} ${googleLine(googleError(body))}`.trimEnd();
