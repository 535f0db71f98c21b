/*
 * Runs `explain` with made-up failed answers and checks the words, the `fatal` flag and any extra
 * hints that come back, then checks the helpers that read waiting times from a header or a body.
 * Rules are reached only through `explain`, so their order is tested along with their patterns.
 * One table covers providers of the player's own, another the maker's service, which also involves
 * a global hook. The time tests pass a fixed clock to the helpers and so give the same result on
 * any day.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { Settings } from '../../core/records/settings-record';
import { explain } from './explain';
import { freesWords, resetWords, waitOf } from './waits';
import * as words from './words';

const own = { url: 'https://api.openai.com' };
const groq = { url: 'https://api.groq.com/openai' };
const xai = { url: 'https://api.x.ai' };
const local = { url: 'http://localhost:1234/v1' };
const gemini = { url: 'https://generativelanguage.googleapis.com' };
/**
 * The expected words tell this host from `gemini`: a 401 saying that API keys are not supported
 * must produce the advice for Vertex AI.
 */
const vertex = { url: 'https://aiplatform.googleapis.com' };
const cloud: Settings = { provider: 'cloud' };
/**
 * The tier makes a difference: an empty 403 gives `WHY_DENIED` here but `WHY_KEY` for `cloud`.
 */
const linked: Settings = { provider: 'cloud', cloud: { tier: 'plus' } };

/**
 * The body is a list holding one error, the shape that `errorIn` unwraps. The first detail is
 * empty, so the search has to pass over it to find a reason. Without a `reason`, `JSON.stringify`
 * drops the key and both details are empty. The inner code stays 400 even in rows whose HTTP
 * status is 404 or 429.
 */
const google = (status: string, message: string, reason?: string) =>
  JSON.stringify([{ error: { code: 400, status, message, details: [{}, { reason }] } }]);
/**
 * One sentence, two outcomes: with the code `insufficient_quota` it means no credit and is fatal,
 * but with Google's `RESOURCE_EXHAUSTED` it means too many requests and may pass. The wording
 * alone must not decide.
 */
const QUOTA = 'You exceeded your current quota, please check your plan and billing details.';

// Removes the stubbed key hook, so that no row leaves its global behind for the next test.
afterEach(() => vi.unstubAllGlobals());

describe('an own provider', () => {
  // Each row gives the settings, the HTTP status, the body, a part of the expected words and
  // whether the failure is fatal. Several rows share a status and differ only in the body, so a
  // rule that is moved or widened can take over a neighbour's row.
  it.each<[Settings, number, string, string, boolean]>([
    [vertex, 401, 'API keys are not supported by this API', 'for Vertex AI. Use', true],
    [
      gemini,
      400,
      google('INVALID_ARGUMENT', 'key AIza1', 'API_KEY_INVALID'),
      'key. Google says: the key is not valid (INVALID_ARGUMENT, API_KEY_INVALID).',
      true,
    ],
    [own, 401, '', 'did not accept the key. Check it', true],
    [own, 402, '', 'no credit left', true],
    [
      own,
      429,
      JSON.stringify({ error: { message: QUOTA, code: 'insufficient_quota' } }),
      'no credit left',
      true,
    ],
    [gemini, 429, google('RESOURCE_EXHAUSTED', QUOTA), 'too many requests', false],
    [gemini, 400, google('FAILED_PRECONDITION', 'User location is not supported'), 'in your country', true],
    [gemini, 404, 'This model is no longer available to new users', 'no longer offers', true],
    [vertex, 404, google('NOT_FOUND', 'project 123'), 'in the address. Google says: NOT_FOUND.', true],
    [own, 404, '', 'address or model (HTTP 404)', true],
    [own, 400, 'The model `x` has been decommissioned', 'address or model (HTTP 400)', true],
    [own, 503, '', 'trouble right now (HTTP 503)', false],
    [own, 529, '{"type":"error","error":{"type":"overloaded_error"}}', 'trouble right now (HTTP 529)', false],
    [own, 400, 'Incorrect API key provided: na***ys.', 'did not accept the key. Check it', true],
    [
      own,
      403,
      '{"error":{"code":"unsupported_country_region_territory","type":"request_forbidden"}}',
      'in your country',
      true,
    ],
    [own, 403, 'x/y requires moderation. Your input was flagged for "violence".', 'safety filter', true],
    [own, 400, 'your prompt was flagged as potentially violating our usage policy', 'safety filter', true],
    [own, 400, '{"error":{"message":"Content Exists Risk"}}', 'safety filter', true],
    [own, 400, '{"error":{"message":"Model Not Exist"}}', 'address or model (HTTP 400)', true],
    [own, 400, 'model is required', 'address or model (HTTP 400)', true],
    [
      groq,
      429,
      'Rate limit reached on tokens per minute (TPM): Limit 12000. Please try again in 9s. Need more tokens? Upgrade at https://console.groq.com/settings/billing',
      'too many requests',
      false,
    ],
    [xai, 403, "Your newly created team doesn't have any credits or licenses yet.", 'no credit left', true],
    [
      xai,
      429,
      'Your team has either used all available credits or reached its monthly spending limit.',
      'no credit left',
      true,
    ],
    [own, 400, 'You have reached your specified API usage limits.', 'no credit left', true],
    [own, 429, 'RateLimitError: insufficient_quota, check your billing', 'no credit left', true],
    [
      own,
      403,
      'Your organization must be verified to use the model `o3`',
      'address or model (HTTP 403)',
      true,
    ],
    [own, 403, 'Project `p` does not have access to model `gpt-5`', 'address or model (HTTP 403)', true],
    [own, 403, '{"error":{"type":"forbidden","message":"Request not allowed"}}', 'in your country', true],
    [local, 400, 'the context length (n_keep: 13055>= n_ctx: 4096)', 'larger context length', true],
    [local, 500, 'the request exceeds the available context size', 'larger context length', true],
    [groq, 413, 'Request too large for model `x`', 'larger context length', true],
    [own, 504, '', 'trouble right now (HTTP 504)', false],
    [own, 524, '', 'trouble right now (HTTP 524)', false],
  ])('%j, %i %s', (cfg, status, body, why, fatal) => {
    // Only a part of the words has to match, but `toEqual` also fails on null and on an extra hint
    // such as `limit` or `keyRefused` that carries a value.
    expect(explain(cfg, status, body)).toEqual({ why: expect.stringContaining(why), fatal });
  });

  // The first case differs from the plain 404 of the table only in its `gateway` argument, which
  // turns a fatal explanation into null.
  it('has no words for what says nothing about the set-up', () => {
    expect([explain(own, 404, '', true), explain(own, 0), explain(own, 408), explain(null, 401)]).toEqual([
      null,
      null,
      null,
      null,
    ]);
  });
});

describe("the maker's service", () => {
  // The full sentence is compared here. A `retry_after_s` of 3900 is 65 minutes, hence "in 1 hour
  // and 5 minutes"; a body without a time gives "soon" and a `limit` of -1.
  const tired = (when: string) =>
    `Your Zoi will not answer any more messages for now. The next message frees up ${when}.`;

  // The last column counts the calls of the key hook. A refused key or a bare 403 calls it once,
  // while a model outside the plan, a pending link or a used-up allowance must not. With
  // `throttling_error` in the body, `daily_message_limit` gives the passing `WHY_LIMIT` instead of
  // the player's limit.
  it.each<[Settings, number, string, object | null, number]>([
    [linked, 401, 'team_model_access_denied', { why: words.WHY_MODEL, fatal: true }, 0],
    [{ ...linked, linkWait: { token: 't' } }, 401, '', { why: words.WHY_WAIT, fatal: true }, 0],
    [linked, 401, 'budget', { why: words.WHY_PATREON, fatal: true, keyRefused: true }, 1],
    [cloud, 401, '', { why: words.WHY_KEY, fatal: true }, 1],
    [linked, 403, '', { why: words.WHY_DENIED, fatal: true }, 1],
    [cloud, 403, '', { why: words.WHY_KEY, fatal: true }, 1],
    [linked, 403, 'Budget exceeded', { why: words.WHY_ALLOWANCE, fatal: true }, 0],
    [cloud, 429, 'auto_limit', { why: '', fatal: true, playerCap: 0 }, 0],
    [cloud, 429, 'auto_limit "reason": "player"', { why: '', fatal: true, playerCap: -1 }, 0],
    [
      cloud,
      429,
      'daily_message_limit "retry_after_s": 3900',
      { why: tired('in 1 hour and 5 minutes'), fatal: true, limit: 3900 },
      0,
    ],
    [cloud, 429, 'Daily message limit reached', { why: tired('soon'), fatal: true, limit: -1 }, 0],
    [cloud, 429, 'daily_message_limit throttling_error', { why: words.WHY_LIMIT, fatal: false }, 0],
    [cloud, 429, 'reroll_limit', { why: words.WHY_REROLLS, fatal: true }, 0],
    [cloud, 400, 'content_guardrail', { why: words.WHY_GUARD, fatal: false, guard: true }, 0],
    [cloud, 502, 'Overloaded', { why: words.WHY_BUSY, fatal: false }, 0],
    [cloud, 524, '', { why: words.WHY_DOWN, fatal: false }, 0],
    [cloud, 527, '', null, 0],
  ])('%j, %i %s', (cfg, status, body, explanation, hookCalls) => {
    // The hook throws on purpose: `explain` must still return its explanation when the code it
    // notifies fails.
    const hook = vi.fn(() => {
      throw new Error('the account is not there');
    });
    vi.stubGlobal('HalcyraKeyRefused', hook);
    expect(explain(cfg, status, body)).toEqual(explanation);
    // Zero is checked as well, so a limit or an outage that reported a refused key would fail its
    // row.
    expect(hook).toHaveBeenCalledTimes(hookCalls);
  });
});

describe('waits and reset times', () => {
  // A positive number in the header wins over the body. A date is not a number, so the body
  // decides, and its 0 seconds are raised to 1. In "2 months" the unit pattern finds no word
  // boundary after the "m", so no wait is read.
  it.each([
    ['7', '"resets_in_s": 9', 7000],
    ['Wed, 21 Oct 2026 07:28:00 GMT', '"resets_in_s" : 0', 1000],
    [null, 'Please try again in 2.5 seconds', 2500],
    [null, 'retry after 500ms', 500],
    [null, 'Try again in 2 min.', 120_000],
    [null, 'try again in 2 months', 0],
  ])('Retry-After %s with %s', (header, body, ms) => expect(waitOf(header, body)).toBe(ms));

  // The last day of a month, so "tomorrow" has to cross into February.
  const lastEvening = new Date(2026, 0, 31, 20, 0).getTime();
  // Day 32 rolls over to 1 February. The time is built in local time and written as UTC, so the
  // expected day and hour hold in any time zone.
  const pair = (day: number, hour: number, minute = 0) =>
    `"resets_at": "${new Date(2026, 0, day, hour, minute).toISOString()}"`;

  // Part minutes round up, so 59.5 seconds become 1 minute. 120 minutes leave no minutes part, and
  // a time already past gives empty words.
  it.each([
    ['"retry_after_s": 59.5', 'in 1 minute'],
    ['frees up in 120 minutes', 'in 2 hours'],
    [pair(31, 21, 1), 'in 1 hour and 1 minute'],
    [pair(31, 19), ''],
  ])('%s frees up "%s"', (body, when) => expect(freesWords(body, lastEvening)).toBe(when));

  // Under an hour no clock time is named. Midnight already counts as tomorrow, though it is only
  // four hours off. The last row has an offset other than UTC, which the pattern does not accept,
  // so the result is empty.
  it.each([
    [pair(31, 20, 30), 'in a little while'],
    [pair(31, 23, 5), 'later today at 11:05 PM'],
    [pair(32, 0), 'tomorrow at 12:00 AM'],
    [
      `Resets at ${new Date(2026, 1, 2, 12).toISOString().slice(0, 19).replace('T', ' ')} UTC`,
      'on Monday at 12:00 PM',
    ],
    ['"resets_at": "2026-02-03T10:00:00+02:00"', ''],
  ])('%s resets "%s"', (body, when) => expect(resetWords(body, lastEvening)).toBe(when));
});
