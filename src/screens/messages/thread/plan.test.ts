/*
 * Checks the step from a conversation to thread rows, and the rule for offering Resend, on plain
 * objects without a page. Small builders make messages from either side with a fixed time of
 * 19:10, so a case states little more than the fields it is about. Undefined in an expected list
 * stands for a text that shows nothing of that sort.
 */
import { expect, it } from 'vitest';
import type { Conversation, Message, OwedReply } from '../../../core/records/conversation';
import type { TextRow } from '../../chat/rows';
import { planThread, resendable } from './plan';

const ME = '1';
const MIA = '2';
const owed = { status: 'read' } as OwedReply;

const mine = (more?: Partial<Message>): Message => ({ from: ME, k: 'text', t: 'hi', time: '19:10', ...more });
const hers = (more?: Partial<Message>) => mine({ from: MIA, ...more });
const chat = (msgs: Message[], more?: Partial<Conversation>): Conversation => ({
  ids: [ME, MIA],
  names: {},
  portraits: {},
  unread: {},
  last: 0,
  msgs,
  ...more,
});
const plan = (conv: Conversation, failWhy = '') =>
  planThread(conv, { me: ME, now: { day: 5 }, nameOf: () => 'Mia', failWhy });
/**
 * The cast holds because the chats passed in contain texts without a day, so no divider or thought
 * shifts the indexes.
 */
const texts = (conv: Conversation, failWhy?: string) => plan(conv, failWhy) as TextRow[];

it('puts a line only under the newest texts, remembered ones and those that did not arrive', () => {
  // An old read text shows nothing, a remembered one its time, one that ended as gone its time
  // without a status word, and the player's newest its receipt as well. The last is the newest of
  // all, but its receipt is ignored because it is hers.
  const msgs = [
    mine({ rc: 'read' }),
    hers({ mem: true }),
    mine({ rc: 'gone' }),
    mine({ rc: 'read' }),
    hers(),
    hers({ rc: 'read' }),
  ];
  expect(texts(chat(msgs)).map(({ meta }) => meta?.words)).toEqual([
    undefined,
    '19:10',
    '19:10',
    'Read 19:10',
    undefined,
    '19:10',
  ]);
});

it('explains only the newest failed text', () => {
  const rows = texts(chat([mine({ rc: 'failed' }), mine({ rc: 'failed' })]), 'No network.');
  expect(rows.map(({ trouble }) => trouble)).toEqual([
    undefined,
    { reason: 'No network. Tap to try again.', retry: true },
  ]);
});

// A block by the player alone gives an empty reason. When both have blocked, the other side's
// block is still named.
it.each([
  ['blocked', { block: { by: MIA } }, 'This person has blocked you.'],
  ['blocked', { block: { by: ME } }, ''],
  ['blocked', { block: { by: MIA, mine: { by: ME } } }, 'This person has blocked you.'],
  ['jailed', {}, 'This person is in jail right now.'],
  ['gone', {}, 'This number is no longer in service.'],
  ['gone', { gone: 'Disconnected.' }, 'Disconnected.'],
] as const)('says why a text ended %s in %j', (rc, more, reason) => {
  expect(texts(chat([mine({ rc })], more))[0]?.trouble).toEqual({ reason, retry: false });
});

it('shows an owed reply only while nothing has come back', () => {
  const asked = mine({ rc: 'read' });
  expect(texts(chat([asked], { wait: owed }))[0]?.meta?.owed).toBe(owed);
  expect(texts(chat([asked, hers()], { wait: owed }))[0]?.meta?.owed).toBeUndefined();
});

it("keeps the played Zoi's thoughts private, and divides days at anything but a thought", () => {
  // The first is dropped as the player's own. Mia's thought is from day 4 yet brings no divider,
  // while the note does, as Today, since now is day 5.
  const msgs = [
    mine({ k: 'thought', t: 'secret' }),
    hers({ k: 'thought', t: 'hm', day: 4 }),
    hers({ k: 'note', t: 'Call', day: 5 }),
  ];
  expect(plan(chat(msgs)).map(({ words }) => words)).toEqual(['hm', 'Today · 19:10', 'Call']);
});

it("quotes what is still in the chat, and puts the played Zoi's tapback last", () => {
  const rows = texts(
    chat([
      mine({ id: 'a', rx: { [ME]: 'love', [MIA]: 'haha' } }),
      hers({ replyTo: 'a' }),
      hers({ replyTo: 'trimmed' }),
    ]),
  );
  expect(rows.map(({ quote }) => quote?.name)).toEqual([undefined, 'You', undefined]);
  expect(rows[0]?.tapbacks?.map(({ kind }) => kind)).toEqual(['haha', 'love']);
});

// After the receipt come the later messages, extra chat fields, busy and the expected answer.
it.each([
  ['a failed text, however old', 'failed', [hers()], {}, true, true],
  ['the newest text with nothing on its way', 'delivered', [], {}, false, true],
  ['an answered text', 'delivered', [hers()], {}, false, false],
  ['a read text', 'read', [], {}, false, false],
  ['a text with a reply owed', 'delivered', [], { wait: owed }, false, false],
  ['a text while its answer is on the way', 'sent', [], {}, true, false],
] as const)('offers Resend or not for %s', (_, rc, later, more, busy, offered) => {
  // The rule compares by identity, so the very object placed in the chat must be passed.
  const text = mine({ rc });
  expect(resendable(chat([text, ...later], more), text, busy)).toBe(offered);
});
