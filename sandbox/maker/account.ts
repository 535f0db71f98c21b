/*
 * Answers a member's questions about usage, strikes and deletion requests from the books that come
 * with each call. It also decides whether a key works, and most of its routes pass that check
 * before they run. The check is more than a test, since a key that passes is written into the
 * books as the member's.
 */
import { jsonOf } from '../../src/ai/json';
import { isRecord } from '../../src/core/basics/text';
import { type Books, isKnown, isTurnedOff, STRIKE_LIMIT } from './books';
import { type Answer, type Call, ok, type Routes } from './route';
import { rejoin } from './sign-in';

const DAY_MS = 86_400_000;
const MESSAGE_LIMIT = 1000;
/**
 * A tier that is not listed here has no voice included.
 */
const VOICE_MINUTES: Record<string, number> = { 'cloud-voice': 45, 'altavo-voice': 120 };
const STRIKE_REASONS = ['Spam', 'Tried to get around the content rules', 'Shared the key'];

export const countedToday = ({ messages }: Books): number[] =>
  messages.filter((at) => Date.now() - at < DAY_MS);

/**
 * With 999 messages counted one more may go through; at 1000 the next is refused.
 */
export const isOverLimit = (books: Books): boolean =>
  books.overLimit || countedToday(books).length >= MESSAGE_LIMIT;

/** The service's refusal of a key that does not work. One that does is from then on the member's. */
export function refusalOf({ books, key }: Call): Answer | undefined {
  if (!key) return { status: 401, body: { error: 'missing_key' } };
  if (!isKnown(key) || books.ended.has(key))
    return { status: 401, body: { error: 'invalid_key', reason: books.ended.get(key) } };
  books.key = key;
  return undefined;
}

const withKey =
  (route: Routes[string]): Routes[string] =>
  (call) =>
    refusalOf(call) ?? route(call);

function usage({ books }: Call): Answer {
  const counted = countedToday(books);
  // Messages are added in order of time, so the first is the oldest. If it was counted an hour
  // ago, the next one comes free in 82800 seconds. A limit that is only switched on has no message
  // to go by and counts from now, a full day; with neither, the answer is null.
  const oldest = counted[0] ?? (books.overLimit ? Date.now() : null);
  const minutes = VOICE_MINUTES[books.tier];
  return ok({
    tier: books.tier,
    blocked: isTurnedOff(books),
    replaced_until: books.lastDays ? Date.now() + 3 * DAY_MS : 0,
    messages: {
      used: books.overLimit ? MESSAGE_LIMIT : counted.length,
      limit: MESSAGE_LIMIT,
      period: '24h',
      rolling: true,
      next_free_in_s: oldest && (oldest + DAY_MS - Date.now()) / 1000,
    },
    voice: { included: Boolean(minutes), used_minutes: 0, limit_minutes: minutes, rolling: true },
  });
}

/**
 * The list ends with the known reasons, so beyond three strikes only the approved number goes on
 * rising.
 */
const strikes = ({ books }: Call): Answer =>
  ok({
    ok: true,
    limit: STRIKE_LIMIT,
    approved: books.strikes,
    access_off: books.strikes >= STRIKE_LIMIT,
    contact: 'Think a strike is wrong? Write to us on the Nimbla page.',
    strikes: STRIKE_REASONS.slice(0, books.strikes).map((reason, i) => ({
      number: i + 1,
      date: `2026-10-${11 + 10 * i}`,
      reason,
    })),
  });

/**
 * To any other key a request looks as if it did not exist, so cancelling it gives 404.
 */
const deletionOf = ({ books: { deletion }, key }: Call) => (deletion?.key === key ? deletion : null);

export const ACCOUNT: Routes = {
  'GET /rules-version': () => ok({ version: 1 }),

  'GET /usage': (call) => (call.query.has('rejoin') ? rejoin(call.books, call.key) : withKey(usage)(call)),

  'GET /privacy/status'(call) {
    if (call.query.get('view') === 'strikes') return withKey(strikes)(call);
    const deletion = deletionOf(call);
    // Spreading null adds nothing, which leaves the status at "none". The key is blanked so that
    // it does not go out with the request's other fields.
    const answer = ok({ status: 'none', ...deletion, key: undefined });
    // A key that was deleted on request may still ask how the request ended.
    return deletion?.status === 'deleted' ? answer : (refusalOf(call) ?? answer);
  },

  'POST /privacy/delete-request': withKey(({ books, key, body }) => {
    const sent = jsonOf(body);
    // A body that is no record gives false, which fails the next check just as an unknown scope
    // does.
    const scope = isRecord(sent) && sent.scope;
    if (scope !== 'all' && scope !== 'data') return { status: 400, body: { error: 'bad_scope' } };
    const request_id = Date.now();
    // This takes the place of any earlier request, even a pending one.
    books.deletion = { key, status: 'pending', request_id, scope, created: new Date().toISOString() };
    return ok({ request_id, scope });
  }),

  'POST /privacy/cancel': withKey((call) => {
    const deletion = deletionOf(call);
    if (deletion?.status !== 'pending')
      return { status: deletion?.status === 'failed' ? 409 : 404, body: {} };
    deletion.status = 'cancelled';
    return ok({});
  }),
};
