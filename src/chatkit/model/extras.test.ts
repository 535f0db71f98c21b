/*
 * Runs tables of raw model answers through the readers: jsonExtras for the optional fields,
 * emptyReply and skippedReply for answers without words. It then checks withLive and dropClock,
 * which place and trim the live state. Many rows hold broken or misleading JSON, since a field
 * should be read from the answer itself and not from the prose around it.
 */
import { describe, expect, it } from 'vitest';
import { type ChatMessage, LIVE_END, LIVE_MARK } from '../../ai/messages';
import { jsonExtras } from './extras';
import { emptyReply, skippedReply } from './judge';
import { dropClock, withLive } from './live';

// Bond steps are rounded, then clamped: 2.6 gives 3, "-7" gives -3, and -2.5 gives -2 because
// Math.round rounds halves up. A step that rounds to zero is dropped. The pattern for reason takes
// at most two digits, so 123 reads as 12, and a null reply_to is passed over for the later "#4".
it.each([
  [
    '"bond": {"friendship": 2.6, "romance": 0, " FAMILY": "-7", "constructor": 3}',
    { bond: { Friendship: 3, Family: -3 } },
  ],
  ['"bond": {"romance": -0.4}', {}],
  ['"about": {"who": " Rowan ", "Romance": -2.5}', { about: { who: 'Rowan', bond: { Romance: -2 } } }],
  ['"about": {"who": "Rowan"}', {}],
  ['"block": true, "wait_days": 45', { block: '', waitDays: 10 }],
  ['"block": "None", "plead": "false", "mood": "N/A", "feel": "none", "save": "-"', {}],
  ['"block": "said \\"bye\\"", "do": "can\\\'t"', { block: 'said "bye"', do: "can\\'t" }],
  ['"Unblock": "No", "CALL": TRUE', { unblock: false, call: true }],
  [
    '"reply_to": null, "reply_to": "#4", "react": "heart", "reason": 123',
    { replyN: 4, react: 'love', reason: 12 },
  ],
  [
    '"tone": "Hostile", "texter_mood": "sad", "save": "Jo"',
    { tone: 'hostile', texterMood: 'sad', save: 'Jo' },
  ],
  ['"tone": "angry", "react": ""', {}],
])('reads the extras of a reply that is cut off after %s', (fields, extras) => {
  // Only null is filtered out, so an unblock of false and a block with an empty reason must still
  // be listed in a row.
  const given = Object.entries(jsonExtras(`{${fields}, "texts": ["so`)).filter(([, value]) => value !== null);
  expect(Object.fromEntries(given)).toEqual(extras);
});

// The result must be null, as an empty string would still be a block. Only the part before the
// first comma is judged, which is why "nein, alles gut" counts as a no.
it.each([
  'nein',
  '없음',
  'Não.',
  'HAYIR',
  'yok',
  'いいえ',
  'لا',
  'нет',
  '没有',
  'żaden',
  'n/a',
  'No reason.',
  '—',
  'nein, alles gut',
])('blocks nobody for "%s"', (block) =>
  expect(jsonExtras(JSON.stringify({ texts: ['ok'], block })).block).toBeNull(),
);

// An object that names a reply field wins over the prose around it. Without any brace there is
// nothing to search, so the fourth row gives null.
it.each([
  ['No reason to use "block": "they are rude" here. {"texts": ["sure"], "block": null}', null],
  ['You wrote {"block": "spam"}. {"status": "reply", "texts": ["ok"]}', null],
  ['Not "block": "rude", but: {"block": "lies"}', 'lies'],
  ['They wrote "block": "me"', null],
  ['{"texts"："，"，"block"："lies"}', 'lies'],
])('blocks for what the answer decides, not for what it mentions: %s', (raw, block) =>
  expect(jsonExtras(raw).block).toBe(block),
);

// The fenced row is neither empty nor skipped, because only an answer that is a whole JSON object
// is judged.
it.each([
  ['{"status": "reply", "texts": ["...", "…", null]}', true, false],
  ['{"status": "reply", "texts": [], "text": "ok"}', false, false],
  [' {"status": "READ"} ', false, true],
  ['```{"status": "read"}```', false, false],
])('judges %s', (raw, empty, skipped) =>
  expect([emptyReply(raw), skippedReply(raw)]).toEqual([empty, skipped]),
);

describe('withLive', () => {
  // Each content is the message's own index, so the expected lists show positions. Freezing makes
  // any write to a given message throw.
  const chat = (...roles: ChatMessage['role'][]) =>
    roles.map((role, n) => Object.freeze({ role, content: String(n) }));
  const contents = (messages: ChatMessage[]) =>
    withLive(messages, 'live', 'notes').map(({ content }) => content);

  it('wraps only the newest run of their texts', () => {
    const live = `${LIVE_MARK}live${LIVE_END}`;
    expect(contents(chat('system', 'user', 'assistant', 'user', 'user'))).toEqual([
      '0',
      '1',
      '2',
      `${live}3`,
      '4\n\nnotes',
    ]);
    expect(contents(chat('system', 'user'))).toEqual(['0', `${live}1\n\nnotes`]);
  });

  // Here the live state goes in without its marks, in one new message with the notes.
  it('appends a message when the last word is not theirs', () => {
    expect(contents(chat('system', 'user', 'assistant'))).toEqual(['0', '1', '2', 'live\n\nnotes']);
  });
});

it('drops the clock lines of the live state', () => {
  expect(dropClock('World time: 7\nAt home\nWeather outside: rain')).toBe('At home');
});
