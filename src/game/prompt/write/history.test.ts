/*
 * Builds whole requests for a Zoi's reply and checks which texts are sent, how they are numbered
 * and worded, and what `buildMessages` leaves on the context. The longest test replays six
 * exchanges to show that messages sent before stay identical, so changing facts have to go in the
 * last one. The others use short chats with exact expected turns, and the last table covers texts
 * that the Zoi starts.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { chatOf, felix, felixContext, mina, setScene, statsOf } from '../../../../tests/support/dm-scene';
import { FELIX, MINA, withBrain } from '../../../../tests/support/node';
import type { Message } from '../../../core/records/conversation';
import { session } from '../../../core/session';
import type { ReplyContext } from '../reply-context';
import { buildMessages } from './history';

/** The request without a live block or notes, which are prompt texts. */
async function turnsOf(msgs: Message[], more: Partial<ReplyContext> = {}) {
  withBrain({ HalcyraPrompts: undefined });
  const conv = chatOf(msgs);
  const ctx = await felixContext(conv, more);
  const turns = buildMessages(conv, ctx, FELIX).slice(1);
  return { ctx, said: turns.map(({ content }) => content) };
}

/**
 * Has to match the key order of the JSON that the history code writes. The text is not escaped, so
 * it can't hold quotes.
 */
const own = (text: string): string => `{"status":"reply","texts":["${text}"]}`;

beforeEach(() => void setScene());

it.each(['classic', 'cydonia', 'claude'])(
  'keeps all but the newest texts byte for byte (%s)',
  async (style) => {
    // One conversation lasts for all six turns. It ends with 11 sent texts, below the default of
    // 16, so the history still starts at the first; once older texts dropped out, the early
    // messages could not match.
    const conv = chatOf([]);
    let settled: unknown[] = [];
    let lastLive = '';
    for (let turn = 1; turn <= 6; turn++) {
      // Everything that may change between two turns does.
      setScene(statsOf({ Friendship: turn * 3 }));
      Object.assign(session.clock, { hour: 8 + turn * 2, weather: `weather ${turn}` });
      withBrain({
        HalcyraActions: {},
        HalcyraPlans: { line: () => `plan ${turn}` },
        HalcyraNewsAct: { asked: () => ({ line: `kind${turn}` }) },
        HalcyraChat: {
          promptStyle: () => style,
          context: (_id, done) => done({ who: 'A chef.', now: `activity ${turn}` }),
          feelingsData: async () => ({ mood: `mood ${turn}` }),
          peopleNamed: () => `named ${turn}`,
          selfFacts: () => `self ${turn}`,
        },
        HalcyraVoice: {
          plan: () => ({ note: `plan note ${turn}` }),
          moments: () => ({ steady: 'Met at school.', live: `moment ${turn}` }),
          caseOf: () => 'lowercase',
        },
        HalcyraMemory: {
          // The steady block stands in the system message, so it has to stay the same from turn to
          // turn.
          promptBlock: (_owner, _about, _name, steady) => (steady ? 'Memories.' : `Memories at ${turn}`),
          nowLine: () => `now ${turn}`,
          opinion: () => ({ t: `opinion ${turn}` }),
          heardAbout: () => [{ t: `rumour ${turn}`, about: 'talk' }],
        },
      });
      conv.actNote = { who: FELIX, text: `acted ${turn}` };
      conv.msgs.push(
        mina(`Question ${turn}`, { id: `q${turn}`, day: 10, time: `${8 + turn * 2}:00`, replyTo: 'a1' }),
      );

      const request = buildMessages(conv, await felixContext(conv), FELIX);
      expect(request.slice(0, settled.length)).toEqual(settled);
      // The last message carries the live block, so it is left out of what must stay.
      settled = request.slice(0, -1);
      lastLive = request.at(-1)?.content ?? '';

      conv.msgs.push(
        felix(`thought ${turn}`, { k: 'thought' }),
        felix(`Answer ${turn} 😀`, { id: `a${turn}` }),
      );
      // The reaction flips on a text sent long ago, so it may show in the extras but not in that
      // text's turn.
      Object.assign(conv.msgs[0] ?? {}, { rx: { [FELIX]: turn % 2 ? 'love' : 'haha' } });
    }
    // One system message and five questions with five answers: the sixth question is the last
    // message, and thoughts are not sent.
    expect(settled).toHaveLength(11);
    for (const word of ['activity', 'mood', 'opinion', 'rumour', 'acted'])
      expect(lastLive).toContain(`${word} 6`);
  },
);

describe('the history', () => {
  const thirty = Array.from({ length: 30 }, (_, i) => mina(`t${i}`));

  // 30 texts with the default of 16 start at t14, and a `keep` of 0 falls back to that default.
  // `upto: 4` leaves t0 to t3, of which `keep: 3` takes t1 to t3.
  it.each([
    [{}, 't14', 16],
    [{ keep: 0 }, 't14', 16],
    [{ from: 20 }, 't20', 10],
    [{ upto: 4, keep: 3 }, 't1', 3],
  ])('with %j starts at %s', async (more, first, count) => {
    const { said } = await turnsOf(thirty, more);
    expect([said[0], said.length]).toEqual([`[#1] ${first}`, count]);
  });

  it("numbers only the texter's texts that are sent", async () => {
    // "lost" did not arrive, so it is dropped, but Felix's own blocked text stays. "*waves*" is
    // empty once its action is cut and takes no number; "*C*" is not marked `ai`, so its asterisks
    // stay.
    const { said, ctx } = await turnsOf([
      mina('A', { time: '23:10', day: 9 }),
      mina('lost', { rc: 'jailed' }),
      felix('B', { rc: 'blocked' }),
      mina('*waves*', { ai: true }),
      mina('*C*'),
    ]);
    expect(said).toEqual(['[#1] [Monday, yesterday 23:10] A', own('B'), '[#2] *C*']);
    expect(ctx.nums).toEqual({ 1: 'm0', 2: 'm4' });
  });

  it("shows the Zoi's texts in the voice they have now, and a pet name only in the newest", async () => {
    withBrain({ HalcyraVoice: { caseOf: () => 'lowercase', emojiOf: () => 'none' } });
    // The first text loses its action, capital, pet name and emoji. The second is his newest and
    // keeps "babe"; Mina's emoji stays, as the voice applies to the responder's texts alone.
    const { said } = await turnsOf([
      felix('*yawns* Morning, babe! 😀'),
      felix('See you, babe'),
      mina('Sure 😀'),
    ]);
    expect(said).toEqual([own('morning!'), own('see you, babe'), '[#1] Sure 😀']);
  });

  it('says who wrote a quoted text, and shows one that is older than the history', async () => {
    // `keep: 2` leaves m2 and m3 in the history, so m0 is older and is shown with the text after
    // it, while the quoted m2 already has a turn.
    const { said, ctx } = await turnsOf(
      [felix('pizza?'), mina('later'), mina('yes', { replyTo: 'm0' }), mina('now', { replyTo: 'm2' })],
      { keep: 2 },
    );
    expect(said[0]).toContain('[#1] [They are replying to YOUR earlier text: "pizza?". You wrote');
    expect(said[1]).toBe(
      '[#2] [They are quoting their own earlier text: "yes". What follows is their new text.] now',
    );
    expect(ctx.extras).toBe(
      'Earlier in this chat (what a reply quotes is marked >):\n> You: pizza?\n  Mina: later',
    );
  });

  it('lists the tapbacks from the side of the Zoi', async () => {
    // Integer-like keys are walked in ascending order, so Felix (10) comes before Mina (101)
    // though she is written first.
    const rx = { [MINA]: 'haha', [FELIX]: 'love' } as const;
    expect((await turnsOf([mina('a', { rx }), felix('b', { rx })])).ctx.extras?.split('\n')).toEqual([
      'Reactions (tapbacks) on these texts:',
      `- You loved Mina's text: "a"`,
      '- Mina laughed at their own text: "a"',
      '- You loved your own text: "b"',
      '- Mina laughed at your text: "b"',
    ]);
  });
});

// The question at 18:05 counts as old, the one at 18:55 does not; `unblock` skips that check.
it.each<[string, Partial<ReplyContext>, string]>([
  ['18:05', { proactive: true }, '<text.firstOld>\n\n<dm.proactive.nudge>'],
  ['18:55', { proactive: true, plan: true }, '<dm.plan.nudge>'],
  ['18:55', {}, '<dm.initiate.nudge>'],
  ['18:05', { unblock: {} }, '<dm.unblock.nudge>'],
])('after a question at %s, a text the Zoi starts (%j) ends with its nudge', async (time, more, content) => {
  const conv = chatOf([mina('free?', { day: 10, time })]);
  // `initiate` adds the nudge and empties the live block and notes, so one message alone follows
  // the question.
  const request = buildMessages(conv, await felixContext(conv, { initiate: 'bored', ...more }), FELIX);
  expect(request.slice(2)).toEqual([{ role: 'system', content }]);
});
