/*
 * Checks the account rules as pure functions: fixed input goes in, and the finding or the words
 * for the player come out. Time is always measured from the one constant `NOW`, so no test depends
 * on the clock. Many tables join a row's parts with " | ", so one string covers title, value and
 * sentence together, and a part that is absent leaves no trace in it.
 */
import { describe, expect, it } from 'vitest';
import { CLOUD } from '../../../ai/providers/cloud';
import { linkPlain } from './answers';
import { niceDate, niceTime } from './dates';
import { messagesRow, usIn, voiceRow } from './limits';
import { privacyCard, privStale, privWhy } from './privacy';
import { keyReasonInfo } from './reasons';
import { polled, sessionOf } from './sign-in';
import { stClean, strikeRows } from './strikes';
import { accountView, type Standing } from './summary';
import { ALTAVO, patModelView } from './tiers';
import { cleanUsage } from './usage';
import { judge } from './verdict';

/**
 * Noon on 31 October 2026, as months count from 0. It is built in local time because the dates and
 * times under test are written in local time too.
 */
const NOW = new Date(2026, 9, 31, 12, 0).getTime();
const DAY = 86_400_000;
/**
 * A negative argument gives a moment in the future, which the test of waits relies on.
 */
const ago = (ms: number) => new Date(NOW - ms).toISOString();

describe('the verdict on a key', () => {
  const refusal = { status: 401, body: { error: 'invalid_key' } };
  const alive = { keyDead: false, kdReason: '', kdFirstAt: 0 };
  // A key still alive that was first refused that many seconds before `NOW`.
  const refusedAgo = (seconds: number) => ({ ...alive, kdFirstAt: NOW - seconds * 1000 });
  const turnedOff = { keyDead: true, kdReason: 'blocked', kdFirstAt: 0 };

  // One refusal is not enough to condemn a key. A second counts from 150 seconds after the first,
  // but at 901 seconds the first is too old and the count starts again. A 401 without the error
  // word, or a 403, proves nothing. A key that was turned off comes back only on a 200 that says
  // `blocked: false` outright; an absent flag or a 503 changes nothing.
  it.each([
    [alive, refusal, 'refused once'],
    [refusedAgo(149), refusal, 'nothing new'],
    [refusedAgo(150), refusal, 'refused twice'],
    [refusedAgo(901), refusal, 'refused once'],
    [refusedAgo(200), { status: 401, body: {} }, 'nothing new'],
    [refusedAgo(200), { ...refusal, status: 403 }, 'nothing new'],
    [alive, { status: 200, body: { blocked: true } }, 'turned off'],
    [turnedOff, { status: 200, body: {} }, 'nothing new'],
    [turnedOff, { status: 503, body: { blocked: false } }, 'nothing new'],
    [turnedOff, { status: 200, body: { blocked: false } }, 'works'],
  ])('%j and %j: %s', (state, answer, finding) => expect(judge(state, answer, NOW)).toBe(finding));
});

describe('the sign-in', () => {
  // An expiry of 0 is deliberate input: it has to fall back to the usual 900 seconds, which the
  // first test sees as `NOW + 900_000`.
  const start = {
    user_code: 'AB-12',
    poll_token: 't',
    open_url: `${CLOUD.url}/link?code=AB-12`,
    expires_in: 0,
  };

  it("takes only a sign-in page of the service's own", () => {
    expect(sessionOf({ status: 200, body: start }, NOW)).toMatchObject({
      url: `${CLOUD.url}/link`,
      until: NOW + 900_000,
    });
    // This address begins with the service's own but continues into another host name, so a prefix
    // check without the closing slash would let it through.
    expect(
      sessionOf({ status: 200, body: { ...start, open_url: `${CLOUD.url}.evil.test/link` } }, NOW),
    ).toBeNull();
  });

  // The third column says whether the body was JSON. Statuses 404 and 429 have their meaning even
  // without it, but a 200 without JSON is a hiccup. A 502 stays a hiccup even when its body says
  // "expired", and "ready" needs both status 200 and a key that isn't empty.
  it.each([
    [404, {}, true, 'expired'],
    [404, {}, false, 'expired'],
    [429, {}, false, 'too fast'],
    [200, {}, false, 'hiccup'],
    [502, { status: 'expired' }, true, 'hiccup'],
    [200, { status: 'ready', key: '' }, true, 'senseless'],
    [403, { status: 'ready', key: 'k' }, true, 'senseless'],
    [200, { status: 'no-membership', waitlisted: true }, true, 'waitlisted'],
  ])('reads a poll answered %i %j', (status, body, json, meaning) =>
    expect(polled({ status, body, json })).toBe(meaning),
  );

  it("shows the service's words only when they are plain", () => {
    // One input for each rule: trimmed, markup, a key's prefix, one character above the 160
    // allowed, and not a string.
    const sent = [' Join first. ', '<b>Join</b>', 'Use sk-123', 'x'.repeat(161), 7];
    expect(sent.map(linkPlain)).toEqual(['Join first.', '', '', '', '']);
  });
});

describe('limits', () => {
  // Runs the raw body through `cleanUsage` first, so these tests cover the cleaning and the
  // wording together. Voice is looked at only when no messages come out of the cleaning.
  const rowsOf = (body: Record<string, unknown>) => {
    const { messages, voice } = cleanUsage(body, NOW);
    const row = messages ? messagesRow(messages, NOW) : voiceRow(voice, NOW);
    return row && [row.title, row.value, row.sub, ...(row.warn ? ['warn'] : [])].join(' | ');
  };

  // 28,800 seconds are 8 hours, so noon becomes 8:00 PM, and 720 seconds become 12 minutes. A wait
  // of 1e30 seconds fits no date, so the sentence stays empty and the warning goes with it. With a
  // five-hour period the day's own figures, 0 of 80, win. A count sent as text gives no row.
  it.each([
    [{ used: 3, limit: null, resets_in_s: 28_800 }, 'Messages today | No limit | 3 used. Resets at 8:00 PM'],
    [
      { used: 9, limit: 9, rolling: true, next_free_in_s: 720 },
      'Messages, 24-hour limit | 9 of 9 | Limit reached. Resets in 12 min | warn',
    ],
    [{ used: 9, limit: 9, rolling: true, resets_in_s: 1e30 }, 'Messages, 24-hour limit | 9 of 9 | '],
    [
      { used: 4, limit: 5, rolling: true, period: '5h', day: { used: 0, limit: 80 } },
      'Messages, 24-hour limit | 0 of 80 | Nothing used yet',
    ],
    [{ used: '3' }, null],
  ])('messages %j', (messages, words) => expect(rowsOf({ messages })).toBe(words));

  // 44.7 minutes are rounded down to 44, so the row can't look used up too early. `included:
  // false` outranks the numbers, and a limit of 0 gives no row at all.
  it.each([
    [
      { used_minutes: 44.7, limit_minutes: 45, resets_in_s: 86_400 },
      'Voice minutes this month | 44 of 45 | Resets on Nov. 1st, 2026',
    ],
    [
      { used_minutes: 5, limit_minutes: 45, included: false },
      'Voice minutes this month | Not included | Voice is not part of your plan.',
    ],
    [{ used_minutes: 0, limit_minutes: 0 }, null],
  ])('voice %j', (voice, words) => expect(rowsOf({ voice })).toBe(words));

  it('writes waits, dates and times', () => {
    // 2879 and 2880 minutes lie on either side of two days, where the wording changes from hours
    // to days.
    const waits = [-5, 59, 60, 65, 2879, 2880].map((minutes) => usIn(ago(-minutes * 60_000), NOW));
    expect(waits).toEqual([
      'in less than a minute',
      'in 59 min',
      'in 1 h',
      'in 1 h 5 min',
      'in 47 h 59 min',
      'in 2 days',
    ]);
    // Splitting "Sept. 2nd, 2026" at spaces and commas leaves the day with its ending in second
    // place. 11 and 13 must take "th", although 23 takes "rd".
    const days = [2, 4, 11, 13, 23, 30].map((day) => niceDate(new Date(2026, 8, day)).split(/[ ,]/)[1]);
    expect(days).toEqual(['2nd', '4th', '11th', '13th', '23rd', '30th']);
    expect([0, 12].map((hour) => niceTime(new Date(2026, 0, 1, hour, 5)))).toEqual(['12:05 AM', '12:05 PM']);
  });
});

it('lists strikes within their limit, and warns before the last', () => {
  // A limit of 0 is replaced by 3. The first strike has no number and gets 1 from its place, while
  // number 9 is held to the limit. With 2 approved out of 3, one more would turn access off, hence
  // the warning. An unreadable date is shown as it was sent.
  const strikes = stClean({
    ok: true,
    limit: 0,
    approved: 2,
    strikes: [
      { date: '2026-10-31', reason: 'Spam' },
      { number: 9, date: 'soon' },
    ],
  });
  expect(strikes && strikeRows(strikes)).toEqual([
    { title: 'Strike 1 of 3', sub: 'Oct. 31st, 2026 · Spam' },
    { title: 'Strike 3 of 3', sub: 'soon' },
    {
      title: 'Three strikes turns off access to Nimbla AI.',
      sub: 'One more strike turns off your access.',
      warn: true,
    },
  ]);
  expect(stClean({ status: 'none' })).toBeNull();
});

// The saved model is the same in each row, so only the tier and the list decide. A list without
// the saved model moves the tick to the model that is offered, and without a list the tier
// decides.
it.each([
  ['Nimbla AI Free', undefined, undefined],
  ['Nimbla AI', undefined, undefined],
  ['Nimbla AI Cloud', [ALTAVO], CLOUD.model],
  ['Nimbla AI Altavo', [CLOUD.model], CLOUD.model],
  ['Nimbla AI Altavo', undefined, ALTAVO],
])('with Altavo saved on %s and the list %j, ticks %s', (tier, listed, checked) =>
  expect(patModelView(tier, { current: ALTAVO, listed })?.checked).toBe(checked),
);

describe('how the account stands', () => {
  // A healthy linked account; each case below overrides only the fields it is about.
  const linked: Standing = {
    on: true,
    tier: '',
    place: null,
    off: false,
    dead: null,
    reconnecting: false,
    checking: false,
    signingIn: false,
    missing: false,
    endsAt: 0,
  };
  // Position 2 with 0 for the other counts still reads "1 person is ahead of you", so that number
  // comes from the position.
  const place = { position: 2, present: 0, inLine: 0 };

  // A key that died offers linking again but no unlinking, while a membership with an end date
  // offers both. Someone in line gets a connect button only once a sign-in is under way.
  it.each<[Partial<Standing>, string]>([
    [{}, 'Linked | Nimbla AI is on for you. | good | unlink'],
    [{ checking: true, tier: 'Gold' }, 'Checking... | Tier: Gold | good | unlink'],
    [
      { dead: keyReasonInfo('free_closed') },
      'Access turned off | Check back later. | warm | Link Patreon again',
    ],
    [{ endsAt: NOW }, 'Linked | Nimbla AI is on for you. | good | Link Patreon again | unlink'],
    [
      { dead: keyReasonInfo('deleted') },
      'Link needs renewing | Link Patreon again to get a new key. | warm | Link Patreon again',
    ],
    [{ on: false, place }, 'Waitlisted · #2 | 1 person is ahead of you. | caution'],
    [
      { on: false, place, signingIn: true },
      'Waitlisted · #2 | Finish signing in with Patreon. | caution | Connect Patreon',
    ],
    [
      { on: false, missing: true },
      'Not linked | Your Nimbla key is missing here. Link again. | warm | Connect Patreon',
    ],
  ])('%j', (change, words) => {
    const { value, text, dot, connect, unlink } = accountView({ ...linked, ...change });
    // Absent parts are dropped before joining, so a missing button shows up as a shorter string.
    expect([value, text, dot, connect, unlink && 'unlink'].filter(Boolean).join(' | ')).toBe(words);
  });
});

describe('a deletion request', () => {
  // Seven days are promised: one day after the request 6 are left, and after seven the count is 0,
  // which reads as due. An empty date can't be counted from, so the general promise is shown.
  it.each([
    [ago(DAY), '6 days left at the latest.'],
    [ago(6 * DAY), '1 day left at the latest.'],
    [ago(7 * DAY), 'It is due any time now.'],
    ['', 'It is deleted within 7 days at the latest.'],
  ])('made at "%s"', (created, words) =>
    expect(privacyCard({ error: '', status: 'snoozed', created }, true, NOW)[1]).toContain(words),
  );

  it('is old news five days after it was made, or three after its end was first seen', () => {
    // Takes two ages in days: since the request was made, and since this device first saw how it
    // ended.
    const stale = (status: string, madeDays: number, seenDays: number) =>
      privStale({ error: '', status, created: ago(madeDays * DAY) }, NOW, () => NOW - seenDays * DAY);
    // The first is within both spans; the second is past five days; the third is only 4 days old
    // but was seen 3.5 days ago; a pending request never goes stale.
    expect([
      stale('deleted', 4, 2),
      stale('deleted', 6, 0),
      stale('declined', 4, 3.5),
      stale('pending', 9, 9),
    ]).toEqual([false, true, true, false]);
  });

  it("does not take a block page for the service's refusal", () => {
    const why = (error: string) => privWhy({ status: 403, body: { error } });
    expect([why('not_a_patron_key'), why('')]).toEqual([
      'Only Patreon members can ask for this here.',
      "Nimbla can't be reached right now. Try again later.",
    ]);
  });
});
