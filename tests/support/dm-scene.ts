/** Mina, who is played, texts Felix: what a DM prompt is built from, with no brain but the members that a test gives. */
import type { Conversation, Message } from '../../src/core/records/conversation';
import { session } from '../../src/core/session';
import { buildContext } from '../../src/game/prompt/gather/context';
import type { ReplyContext } from '../../src/game/prompt/reply-context';
import { convos } from '../../src/game/store/records';
import { world, worldReset } from '../../src/game/town/world';
import { FELIX, MINA, withBrain } from './node';
import { clearGlobals } from './node/realm';
import { type Answers, simulateGame } from './node/simulated-game';

/** Prompt texts that show their name and every variable but the two names: `<dm.notes notes=shy>`. */
function echo(name: string, vars: Record<string, string> = {}): string {
  const shown = Object.entries(vars).filter(([key, value]) => value && key !== 'name' && key !== 'other');
  return `<${[name, ...shown.map(([key, value]) => `${key}=${value}`)].join(' ')}>`;
}

/** What a prompt would otherwise say of the two in every test. */
const UNTOLD: Answers = {
  'relationships.get_value_between': {},
  'site.get_visitors': {},
  'world.get_loaded_sites': {},
};

/** A save without chats on a Tuesday evening, in a game that gives these answers in place of its own. */
export function setScene(answers: Answers = {}) {
  clearGlobals();
  const game = simulateGame({ state: {}, answers: { ...UNTOLD, ...answers } });
  game.deliverState();
  withBrain({ HalcyraPrompts: { t: echo } });
  worldReset();
  Object.assign(world.ageById, { [MINA]: 'Adult', [FELIX]: 'Adult' });
  Object.assign(session, {
    ownerId: MINA,
    ownerName: 'Mina Park',
    contacts: [{ entity_id: Number(FELIX), first_name: 'Felix', last_name: 'Brandt' }],
  });
  Object.assign(session.clock, {
    hour: 19,
    minute: 5,
    dayNum: 10,
    day_of_week: 'Tuesday',
    weather: 'Clear',
    season: 'Spring',
    paused: false,
  });
  return game;
}

const textFrom =
  (from: string, ai: boolean) =>
  (t: string, more: Partial<Message> = {}): Message => ({ from, k: 'text', t, rc: 'read', ai, ...more });

export const mina = textFrom(MINA, false);
export const felix = textFrom(FELIX, true);

/** Stores a chat, by default the one of the two. Its messages get the ids m0, m1 and so on. */
export function chatOf(msgs: Message[], more: Partial<Conversation> = {}): Conversation {
  const conv: Conversation = {
    ids: [MINA, FELIX],
    names: { [MINA]: 'Mina Park', [FELIX]: 'Felix Brandt' },
    portraits: {},
    msgs: msgs.map((message, i) => ({ id: `m${i}`, ...message })),
    unread: {},
    last: 0,
    ...more,
  };
  convos()[[...conv.ids].sort().join('_')] = conv;
  return conv;
}

/** Felix's context for answering Mina, with `more` laid over it. */
export async function felixContext(
  conv: Conversation,
  more: Partial<ReplyContext> = {},
): Promise<ReplyContext> {
  return { ...(await buildContext(conv, FELIX, MINA, null, {}, more.initiate, more.unblock)), ...more };
}

export const statsOf = (values: Record<string, number>) => ({
  'relationships.get_value_between': {
    stats: Object.fromEntries(Object.entries(values).map(([kind, value]) => [kind, { value }])),
  },
});
