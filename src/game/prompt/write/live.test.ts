/*
 * Checks what stands around the newest texts of a request: the changing facts in front, the
 * closing notes behind, an action's report and the turns of a phone call. Services are replaced by
 * stubs, several of which echo their input, so an expected string shows which piece ran and with
 * what. State left on the conversation or context is checked too, since telling something once
 * depends on it.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { chatOf, felix, felixContext, mina, setScene } from '../../../../tests/support/dm-scene';
import { FELIX, MINA, withBrain } from '../../../../tests/support/node';
import { dmActReport, takeActNote } from '../gather/act-note';
import { callMessages } from './call-lines';
import { liveBlock, liveNotes } from './live';

vi.mock('../../../chrome/screens');

beforeEach(() => {
  setScene();
  withBrain({
    HalcyraActions: {},
    HalcyraPlans: { line: (_id, other) => `plan with ${other}` },
    HalcyraBlockHold: { afterLine: () => 'after' },
    HalcyraVoice: { mannerLine: (_id, { noRomance }) => `manner noRomance=${noRomance}` },
    HalcyraChat: {
      // `tags` is spread last, so that `quiet` from the caller comes through in the result.
      actTexts: (ok, tags, _outcome, first) => ({
        prompt: `ok=${ok}`,
        note: `${first} could not`,
        why: '',
        ...tags,
      }),
    },
  });
});

it('writes the live block in its order', async () => {
  const conv = chatOf([felix('hm', { k: 'thought' })], { names: {} });
  // `memorySteady` lets `memNow` in and is not in the block itself. The closing reminder needs
  // `act`, `canAct` and `HalcyraActions` together.
  const ctx = await felixContext(conv, {
    memorySteady: 'steady',
    memNow: 'memNow',
    factsNow: ['now'],
    liveNow: 'cooking',
    otherFeelings: 'tired',
    opinion: 'kind',
    named: 'named',
    moments: { live: 'moment' },
    selfFacts: 'self',
    extras: 'extras',
    actNote: 'acted',
    suggestNote: 'suggested',
    prior: 'read',
    moved: 'evening',
  });
  expect(liveBlock(ctx, conv, FELIX).split('\n\n')).toEqual([
    'memNow',
    '<dm.facts facts=now>',
    '<dm.live live=cooking>',
    '<dm.otherFeelings seen=<dm.seen.apart> feelings=tired>',
    '<dm.opinion opinion=kind>',
    'plan with 101',
    '<reply.thoughts thoughts=- hm>',
    ...['named', 'moment', 'self', 'extras', 'acted', 'suggested'],
    ...['<reply.prior.read>', '<time.moved>', '<reply.remind>'],
  ]);
});

it('closes with the notes, and gives the reason for texting first to one answer and its tries', async () => {
  // The reason is already told, so a plain answer leaves it out and `openedUsed` stays unset;
  // `reroll` brings it back for another try at the same answer.
  const conv = chatOf([], { after: { by: FELIX, day: 9 }, opened: { by: FELIX, why: 'bored', told: true } });
  const told = await felixContext(conv);
  expect([liveNotes(told, conv, FELIX).includes('dm.opened'), told.openedUsed]).toEqual([false, undefined]);

  const notes = { askedNote: 'asked', pleadNote: 'plead', treatNote: 'treat', turn: { note: 'one text' } };
  const again = await felixContext(conv, { ...notes, reroll: { tried: ['a', 'b'], texts: ['b'] } });
  expect(liveNotes(again, conv, FELIX).split('\n\n')).toEqual([
    ...['asked', 'plead', 'treat', 'after', 'one text'],
    '<dm.opened why=bored>',
    '<reply.reroll tried=“a” ; “b”>',
    'manner noRomance=true',
    '<reply.style>',
  ]);
  expect(again.openedUsed).toBe(true);
});

describe('the report of an action', () => {
  it('leaves a note that only the Zoi who acted can take, once', () => {
    const conv = chatOf([]);
    dmActReport(conv, FELIX, MINA).done({});
    // `map` asks in order: Mina gets nothing and leaves the note in place, Felix takes it, and his
    // second call finds it gone.
    expect([MINA, FELIX, FELIX].map((who) => takeActNote(conv, who))).toEqual(['', 'ok=true', '']);
  });

  // `quiet` holds back the chat message alone: the note for the Zoi is still left.
  it.each([
    ['says in the chat that it failed', {}, false, 'ok=false', ['Felix could not']],
    ['keeps a quiet failure out of the chat', { quiet: true }, false, 'ok=false', []],
    ['writes nothing once another save is loaded', {}, true, undefined, []],
  ])('%s', (_, words, loaded, actNote, notes) => {
    const conv = chatOf([]);
    const report = dmActReport(conv, FELIX, MINA);
    // Setting the scene after the report was made acts as loading another save: the late failure
    // must then reach neither the note nor the chat.
    if (loaded) setScene();
    report.failed(words);
    expect([conv.actNote?.text, conv.msgs.map(({ t }) => t)]).toEqual([actNote, notes]);
  });
});

describe('a spoken line', () => {
  const [hello, mine] = [
    { r: 'them', t: 'Hello?' },
    { r: 'me', t: 'It is me.' },
  ];

  // The direction is the played Zoi's and the situation the answering one's, so "in" gives
  // `callOut`. "On" appears once the answering Zoi has a line. The last row ends with such a line,
  // so the connect line still closes it.
  it.each([
    ['in', [], 'callOut>', 'You rang Mina Park and they picked up: say hello and why you called.'],
    ['out', [], 'callIn>', 'Mina Park rang you and you picked up: say hello.'],
    ['in', [hello, mine], 'callOutOn>', '[Their newest texts]\nIt is me.'],
    ['out', [mine, hello], 'callInOn>', '(The call just connected.'],
  ])('of a call %s after %j', async (direction, spoken, situation, lastWords) => {
    const conv = chatOf([mina('hi')], { opened: { by: FELIX, why: 'bored' } });
    const request = callMessages(conv, await felixContext(conv), FELIX, spoken, direction, 'news');
    const [system, last] = [request.messages[0]?.content, request.messages.at(-1)?.content];
    expect(system).toContain(`<call.dm situation=<dm.situation.${situation}`);
    // A reason is passed in both directions, yet it is written just when they rang.
    expect(system?.includes('call.reason')).toBe(direction === 'in');
    expect(last).toContain(lastWords);
    expect(last).not.toMatch(/reply\.remind|reply\.style|manner/);
    expect([request.logPrompt, request.maxTokens, conv.opened?.told]).toEqual([spoken.length < 2, 120, true]);
  });
});
