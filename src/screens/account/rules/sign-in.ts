/*
 * Holds the rules of the Patreon sign-in without doing any network work. `sessionOf` turns the
 * first answer into a session, `polled` gives each later answer one meaning, and the timing
 * functions say how long to wait before the next poll. `linkWords` supplies the screen's text for
 * each state. Times and chance are passed in by the caller, so the same input gives the same
 * result.
 */
import { CLOUD } from '../../../ai/providers/cloud';
import { VERSION } from '../../../core/build';
import type { HostName } from '../../../core/wiring';
import { type Answer, isFilled } from './answers';
import { keyReasonInfo } from './reasons';

const LINK_POLL_MS = 3000;
const LINK_SLOW_AFTER_MS = 120_000;
const LINK_SLOW_MS = 10_000;
/**
 * Indexed by the number of hiccups in a row less one; its length also decides when `isAway` turns
 * true.
 */
const LINK_QUICK_MS = [3000, 6000];
const SLOW_RETRY = { least: 60_000, spread: 120_000 };
const USUAL_EXPIRY_S = 900;

/**
 * Taken from the keys of the word table, so a state can't exist without its words.
 */
export type LinkState = keyof ReturnType<typeof wordsByState>;
export type LinkReason = 'user_pressed' | 'key_rejected' | 'no_key' | 'rejoin_failed' | 'seat_freed';

/** A code that waits for the player's approval. */
export interface LinkSession {
  code: string;
  /** Collects the key: never logged, never shown. */
  token: string;
  /** Where the code can be typed. Only ever shown as text. */
  url: string;
  /** The sign-in page with the code in it. */
  openUrl: string;
  began: number;
  /**
   * The end in milliseconds, on the same clock as `began`.
   */
  until: number;
}

export const linkTag = (kind: 'manual' | 'fresh' | 'auto', reason: LinkReason, platform: HostName): string =>
  `kind=${kind}&build=${encodeURIComponent(VERSION)}&platform=${platform}&reason=${reason}`;

/**
 * The token is encoded so that a character such as "&" or "+" can't alter the query.
 */
export const pollPath = (token: string): string => `/link/poll?poll_token=${encodeURIComponent(token)}`;

/** Null unless the answer is whole, and its sign-in page is the service's own. */
export function sessionOf({ status, body }: Answer, now: number): LinkSession | null {
  const { user_code: code, poll_token: token, open_url: openUrl, url, expires_in: expiry } = body;
  if (status !== 200 || typeof code !== 'string' || typeof token !== 'string') return null;
  // The slash after the address matters: without it, a longer host name that merely starts the
  // same way would pass.
  if (typeof openUrl !== 'string' || !openUrl.startsWith(`${CLOUD.url}/`)) return null;
  // Zero, a negative number, NaN or a value that isn't a number falls back to 900 seconds.
  const seconds = typeof expiry === 'number' && expiry > 0 ? expiry : USUAL_EXPIRY_S;
  return {
    code,
    token,
    openUrl,
    url: typeof url === 'string' ? url : `${CLOUD.url}/link`,
    began: now,
    until: now + seconds * 1000,
  };
}

/**
 * Polls every 3 seconds during the first two minutes of a session, then every 10.
 */
export const linkEvery = (ageMs: number): number =>
  ageMs < LINK_SLOW_AFTER_MS ? LINK_POLL_MS : LINK_SLOW_MS;

/** After the quick retries the service counts as away. */
export const isAway = (hiccups: number): boolean => hiccups > LINK_QUICK_MS.length;

/**
 * Hiccups count from 1. The first two wait 3 and 6 seconds; from the third on the wait is at least
 * a minute, plus a random part: a chance of 0.5 gives 60,000 + 60,000 ms. The spread keeps many
 * players from retrying at the same moment.
 */
export const linkRetryMs = (hiccups: number, chance: number): number =>
  LINK_QUICK_MS[hiccups - 1] ?? SLOW_RETRY.least + Math.floor(chance * SLOW_RETRY.spread);

export type Polled =
  | 'hiccup'
  | 'too fast'
  | 'expired'
  | 'pending'
  | 'working'
  | 'ready'
  | 'waitlisted'
  | 'no-membership'
  | 'delivered'
  | 'senseless';

/** What an answer to a poll means, for the sign-in and for a place on the waitlist alike. */
export function polled({ status, body, json }: Answer & { json: boolean }): Polled {
  // The order matters. 429 and 404 are read from the status alone, before the JSON check, because
  // such answers may have no usable body. After that, anything that isn't JSON is a hiccup
  // whatever its status.
  if (status === 429) return 'too fast';
  if (status === 404) return 'expired';
  if (status === 0 || status >= 500 || !json) return 'hiccup';
  const word = body.status;
  // Accepted before the check for 200, so the service may send this word with another status, such
  // as 400.
  if (word === 'expired') return word;
  if (status !== 200) return 'senseless';
  // "Ready" without a key falls through to "senseless", so a caller that sees "ready" can count on
  // a filled key.
  if (word === 'ready' && isFilled(body.key)) return word;
  if (word === 'no-membership') return body.waitlisted === true ? 'waitlisted' : word;
  return word === 'pending' || word === 'working' || word === 'delivered' ? word : 'senseless';
}

type Words = [title: string, text: string, start?: string];

/**
 * The whole table is built on each call, because `tier` and `message` go into the sentences. An
 * empty `tier` or `message` picks the general wording. `satisfies` checks each entry's shape but
 * keeps the exact keys, which `LinkState` needs.
 */
function wordsByState(tier: string, message: string) {
  const later = keyReasonInfo('later');
  return {
    idle: tier
      ? [
          `Linked: ${tier}`,
          'Linking again replaces your key, and the key on your other device stops working.',
          'Link again',
        ]
      : [
          'Link your Patreon membership',
          'Sign in with Patreon in your browser. Nimbla never sees your Patreon password.',
          'Link with Patreon',
        ],
    have: [
      tier ? `Linked: ${tier}` : 'Already linked',
      'Already linked. Your key works, so there is no need to link again. Linking again replaces it, and the key on your other device stops working.',
      'Link again anyway',
    ],
    nocheck: [later.title, later.text, 'Check again'],
    starting: ['Getting a code...', ''],
    waiting: ['Sign in with Patreon', 'Sign in at the link, then come back. This screen finishes by itself.'],
    ready: [tier ? `Linked: ${tier}` : 'Linked', 'Nimbla AI is now in use.'],
    nomember: [
      'No active membership found',
      message ||
        'That Patreon account is not a member of the Nimbla page. Joining is free: join, then try again.',
      'Try again',
    ],
    expired: ['That code ran out', 'Start again to get a new one.', 'Start again'],
    delivered: ['This code was already used', 'If you lost the key, start again.', 'Start again'],
    limited: ['Too many tries', 'Too many tries, wait a minute.', 'Try again'],
    offline: [
      'Nimbla could not reach the link service',
      message || 'Check your internet connection and try again.',
      'Try again',
    ],
  } satisfies Record<string, Words>;
}

/** The Link screen's title, its sentence, and the words of its start button where it has one. */
export const linkWords = (state: LinkState, tier: string, message: string): Words =>
  wordsByState(tier, message)[state];

/**
 * Rounds up and never goes below 1: 61 seconds read "2 min", and a code already past its end still
 * reads "1 min".
 */
export const expiryWords = (msLeft: number): string =>
  `Expires in ${Math.max(1, Math.ceil(msLeft / 60_000))} min`;
