/*
 * Checks the reading of a model's answer from end to end: read() builds a JSON answer, and
 * readDmReply takes it through the whole chain of steps, so a case may depend on several of them.
 * Brain services are stubbed per test with withBrain, and a step whose service is absent falls
 * back on the model's word. The scene is set anew before each test, and the two module-wide spies
 * are cleared with it.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { chatOf, felix, mina, setScene } from '../../../../tests/support/dm-scene';
import { FELIX, MINA, withBrain } from '../../../../tests/support/node';
import { failWhy } from '../../../ai/failures/limits';
import { run } from '../../../ai/pace/walk';
import type { BlockHoldBrain, CodeRead, TextReadBrain } from '../../../core/brain/social';
import { firstTexts } from '../ports';
import { type Answered, type ReadingFor, readDmReply } from './read-reply';

const proPicked = vi.spyOn(firstTexts, 'proPicked');
const proUncount = vi.spyOn(firstTexts, 'proUncount');

/**
 * Long enough to count as a repeat when Felix sends it again; his "ok" in the same chat is not.
 */
const LONG = 'i think we should get noodles at the old place';
/**
 * Its presence is what lets code decide blocks and good words in place of the model. The values
 * are neutral, since the stubs do not look at them.
 */
const codeRead: CodeRead = {
  burst: ['x'],
  mine: [],
  dials: {},
  friendship: 0,
  romance: 0,
  family: false,
  times: 0,
};

/**
 * By default Felix answers Mina's "so?", with his two earlier texts in reach of the repeat check.
 * upto follows whichever conversation is given, so all its messages count as earlier.
 */
function exchangeWith(more: Partial<ReadingFor>): ReadingFor {
  const conv = more.conv ?? chatOf([felix(LONG), felix('ok'), mina('so?')]);
  const askOpts = { name: 'Felix', other: 'Mina', young: false };
  const plain = { why: 'send', event: '', rr: null, cfg: {}, suggested: false, asked: ['so?'], askOpts };
  return { conv, sender: MINA, responder: FELIX, upto: conv.msgs.length, ...plain, ...more };
}

/**
 * Everything is allowed unless a case takes it away, and without a turn no plan limits the texts.
 * The answer goes in as raw JSON because both the parser and the mood pattern read that text.
 */
function read(answer: object, outcome: Partial<Answered> = {}, exchange: Partial<ReadingFor> = {}) {
  const text = JSON.stringify({ status: 'reply', texts: ['sure'], ...answer });
  const allowed = { bond: true, canBlock: true, canCall: true, canAct: true };
  const plain = { nums: { 1: 'm2' }, plead: [], actNote: '', tier: 'friend' as const, openedUsed: false };
  return readDmReply({ text, ...allowed, ...plain, ...outcome }, exchangeWith(exchange));
}

beforeEach(() => {
  setScene();
  vi.clearAllMocks();
});

// The columns after the title are the exchange, whether the texter is blocked, the status and the
// recorded picks. Only the proactive row records one, with a null reason as no model was asked.
it.each([
  ['texts to a sleeper wait', {}, false, 'unread', []],
  ['a block ends them', {}, true, 'skip', []],
  [
    'a sleeper starts nothing',
    { why: 'proactive', event: 'bored' },
    false,
    'skip',
    [[FELIX, null, 'asleep', MINA]],
  ],
])('without a request, %s', (_, exchange, blocked, status, picked) => {
  expect(readDmReply({ asleep: true, blocked }, exchangeWith(exchange))).toEqual({
    status,
    texts: [],
    asleep: true,
  });
  expect(vi.mocked(proPicked).mock.calls).toEqual(picked);
});

describe('the texts', () => {
  it('are held to the plan', () => {
    // The plan does not ask for a thought, so "hm" is emptied while the third text is cut.
    const reply = read({ texts: ['one', 'two', 'three'], thought: 'hm' }, { turn: { maxTexts: 2 } });
    expect([reply.texts, reply.thought]).toEqual([['one', 'two'], '']);
  });

  it('lose tags and a signature, and keep the feeling of a tag', () => {
    // The second text is nothing but a tag and disappears, and "glad" wins over "late" as the
    // first feeling found. The REACT tag is ignored, since a reaction counts only as a JSON field.
    const texts = ['[#1] sure [FEEL: glad] [REACT: love]', '[FEEL: late]', 'see you\n**Felix Brandt**'];
    expect(read({ texts })).toMatchObject({ texts: ['sure', 'see you'], feel: 'glad', react: null });
    expect(read({ texts, feel: 'calm' }).feel).toBe('calm');
  });

  it('may repeat a short text, but not within one reply', () => {
    // "ok" stays although Felix sent it before, "OK!" goes as its double within the reply, and
    // LONG goes as a repeat from the chat.
    expect(read({ texts: ['ok', 'OK!', LONG] }).texts).toEqual(['ok']);
  });

  it('fail for good when they only repeat an earlier reply, or the one just taken out', () => {
    const failure = expect.objectContaining({
      kind: 'repeat',
      fatal: true,
      why: 'The AI repeated an earlier reply.',
    });
    // The chat is empty here, so only the texts held in rr can make LONG a repeat.
    const again = { conv: chatOf([]), rr: { tried: [LONG], texts: [LONG] } };
    expect(() => read({ texts: [LONG] })).toThrow(failure);
    expect(() => read({ texts: [LONG] }, {}, again)).toThrow(failure);
  });

  it('that only repeat end the walk at once, with words for the player', async () => {
    const ask = vi.fn(async () => read({ texts: [LONG] }));
    const shown = { receipt() {}, typing() {}, text() {} };
    const result = await new Promise((finish) => run({ tag: 'dm', ask, finish, ...shown }));
    // One call to ask shows that the fatal flag stopped any further try.
    expect([result, ask.mock.calls.length]).toEqual([{ status: 'failed' }, 1]);
    expect(failWhy()).toBe('The AI repeated an earlier reply.');
  });
});

describe('the decisions', () => {
  // Serves both as the answer and as the expected result, so every allowed field must come through
  // unchanged.
  const everything = {
    bond: { Friendship: 2 },
    tone: 'kind',
    block: 'rude',
    call: true,
    do: 'cook',
    save: 'Ada',
  };

  it('count only where the reply was allowed them', () => {
    expect(read({ ...everything, reply_to: 1 })).toMatchObject({ ...everything, replyId: 'm2' });
    const nothing = { bond: false, canBlock: false, canCall: false, canAct: false };
    // Number 5 is not among the nums, so the quote falls away along with the forbidden fields.
    const reply = read({ ...everything, reply_to: 5 }, nothing);
    expect(reply).toMatchObject({
      bond: null,
      tone: null,
      block: null,
      call: null,
      do: null,
      save: null,
      replyId: null,
    });
  });

  it('tell the two moods apart, also in a reply without texts', () => {
    // Picks the word after the colon, so "[MOOD: sad 2]" gives "sad"; the level is fixed at 2. No
    // moodlet or title is returned, which shows that they default to empty strings.
    withBrain({ HalcyraActions: { parseTags: (tag) => ({ mood: /: (\w+)/.exec(tag)?.[1], level: 2 }) } });
    expect(read({ status: 'read', texts: [], texter_mood: 'sad 2', mood: 'happy 2' })).toMatchObject({
      mood: 'happy',
      moodlet: '',
      theirs: { mood: 'sad', level: 2, moodlet: '', title: '' },
    });
  });

  const provoked = { blockDecision: () => ({ why: 'insults' }) };
  // The model says "rude" in every row. An empty answer from keptRoll is final for the warning
  // check, so keptOn is not asked and the model's word stands; an unfair block is dropped even
  // when code found a reason.
  it.each<[string, TextReadBrain, Partial<BlockHoldBrain>, string | null]>([
    ['code decides it', provoked, {}, 'insults'],
    ['a warning was ignored', {}, { CODE_BLOCK_HOLD: true, keptOn: () => 'kept on' }, 'kept on'],
    [
      'the newer roll says no',
      {},
      { CODE_BLOCK_HOLD: true, keptRoll: () => '', keptOn: () => 'kept on' },
      'rude',
    ],
    ['it would be unfair', provoked, { unfair: () => true }, null],
  ])('block when %s', (_, HalcyraTextRead, HalcyraBlockHold, block) => {
    withBrain({ HalcyraTextRead, HalcyraBlockHold });
    expect(read({ block: 'rude' }, { codeRead }).block).toBe(block);
  });

  it('put in a good word that was asked for and agreed to', () => {
    const plead = [
      { id: '303', name: 'Ada' },
      { id: '404', name: 'Ben', dm: '101_404' },
    ];
    withBrain({
      HalcyraTextRead: {
        askedGoodWord: () => ({ asked: true, name: 'Ben' }),
        answer: ([text]) => (text === 'sure' ? 'yes' : 'no'),
      },
    });
    const names = { by: FELIX, byName: 'Felix', forName: 'Mina', blockerName: 'Ben' };
    expect(read({}, { plead, codeRead }).goodWord).toEqual({
      ...names,
      blocker: '404',
      said: 'sure',
      conv: '101_404',
    });
    // Where code can read the texts, its "no" settles the matter and the model's own plead is
    // ignored.
    expect(read({ texts: ['never'], plead: 'be nice' }, { plead, codeRead }).goodWord).toBeUndefined();
    // Without a code read the model's plead counts. Neither "so?" nor "be nice" names anyone, so
    // the first candidate is taken, and as Ada has no dm, conv is empty.
    expect(read({ plead: 'be nice' }, { plead }).goodWord).toMatchObject({
      blocker: '303',
      said: 'be nice',
      conv: '',
    });
  });

  // The first text matches both "Maria" and "Maria Eduarda", and the longer name wins. The last
  // names no candidate, which leaves Ada, the first in the list.
  it.each([
    ['Fala com a Maria Eduarda por mim?', 'Maria Eduarda'],
    ['Fala com a Maria por mim?', 'Maria'],
    ['Fala com ela por mim?', 'Ada'],
  ])('put in a good word with whom the texts name in any language: %s', (text, blockerName) => {
    const plead = ['Ada', 'Maria', 'Maria Eduarda'].map((name) => ({ id: name, name }));
    const reply = read({ plead: 'Perdoa a Mina' }, { plead }, { asked: [text] });
    expect(reply.goodWord).toMatchObject({ blockerName });
  });

  // The two numbers are the expected calls of prepareAct and askAgreed. The first two rows run
  // with empty settings, so acting counts as on unless it is switched off.
  it.each<[string, object, Partial<ReadingFor>, number, number]>([
    ['an action is searched for at once', { do: 'cook' }, {}, 1, 0],
    ['an agreement in words is checked', {}, {}, 0, 1],
    ['a suggestion that code decided needs neither', { do: 'cook' }, { suggested: true }, 0, 0],
    ['nothing starts with acting switched off', { do: 'cook' }, { cfg: { act: false } }, 0, 0],
  ])('%s', (_, answer, exchange, searches, checks) => {
    const [prepareAct, askAgreed] = [vi.fn(), vi.fn()];
    withBrain({ HalcyraChat: { prepareAct, askAgreed, tagsOf: (action) => (action ? { action } : null) } });
    read(answer, {}, exchange);
    expect([prepareAct.mock.calls.length, askAgreed.mock.calls.length]).toEqual([searches, checks]);
  });
});

describe('an unblock decision', () => {
  it('lifts the block before the texts go out', () => {
    // An empty chat keeps the default "sure" from meeting any earlier text.
    const conv = chatOf([], { block: { by: FELIX } });
    expect(read({ unblock: true }, {}, { why: 'unblock', conv }).texts).toEqual(['sure']);
    expect(conv.block).toBeUndefined();
  });

  it('shows nothing when the block stays, and sets the day to think again', () => {
    // Three days times two earlier blocks make a wait of 6, which added to the scene's day 10
    // gives the 16 expected below.
    withBrain({ HalcyraGoodWord: { holdDays: (days, times) => Number(days) * times } });
    const conv = chatOf([], { block: { by: FELIX }, blockTimes: { [FELIX]: 2 } });
    expect(read({ unblock: false, wait_days: 3 }, {}, { why: 'unblock', conv })).toMatchObject({
      status: 'skip',
      texts: [],
    });
    expect(conv.block?.nextDay).toBe(16);
  });
});

// The last column counts the tries given back. Junk and untruths give theirs back, but a near copy
// does not. Every emptied text is recorded as "skip", even where dropCopies has set the reply to
// "unread".
it.each([
  ['keeps one text', ['free tonight?', 'or not'], ['free tonight?'], 'reply', 0],
  ['loses a status report', ["I'm at the mall lol. you free later?"], ['you free later?'], 'reply', 0],
  ['is not counted when it is junk', ['. . .'], [], 'skip', 1],
  ['is not counted when nothing honest is left', ['Just ran into him'], [], 'skip', 1],
  ['is dropped when it is like an earlier one', ['i think we should get noodles again'], [], 'skip', 0],
])('a first text %s', (_, texts, sent, status, givenBack) => {
  const first = { known: '', recent: false };
  expect(read({ texts, reason: 2 }, { first }, { why: 'proactive', event: 'bored' }).texts).toEqual(sent);
  expect(proPicked).toHaveBeenCalledWith(FELIX, 2, status, MINA);
  expect(proUncount).toHaveBeenCalledTimes(givenBack);
});
