/** Jules, who is played, texts Mia: the least game and brain that a DM prompt can be built on. */
import { vi } from 'vitest';
import type { Brain } from '../../src/core/brain';
import type { Conversation, Message } from '../../src/core/conversation';
import type { Params } from '../../src/core/host-env';
import { session } from '../../src/core/session';
import { buildContext } from '../../src/game/prompt/gather/context';
import type { ReplyContext } from '../../src/game/prompt/reply-context';
import { convos } from '../../src/game/store/records';
import { world, worldReset } from '../../src/game/town/world';

export const JULES = '101';
export const MIA = '202';

type BrainParts = { [Module in keyof Brain]?: Partial<Brain[Module]> };

/** Puts these modules, and only the members given, in place of the ones before. */
export function withBrain(modules: BrainParts): void {
  for (const [name, members] of Object.entries(modules)) vi.stubGlobal(name, members);
}

/** Prompt texts that show their name and every variable but the two names: `<dm.notes notes=shy>`. */
function echo(name: string, vars: Record<string, string> = {}): string {
  const shown = Object.entries(vars).filter(([key, value]) => value && key !== 'name' && key !== 'other');
  return `<${[name, ...shown.map(([key, value]) => `${key}=${value}`)].join(' ')}>`;
}

/** A fresh save on a Tuesday evening, with two adults and a game that answers the commands given. */
export function setScene(answers: Record<string, unknown> = {}) {
  vi.unstubAllGlobals();
  const cli = vi.fn(async (command: string, _params: Params) => answers[command] ?? null);
  const save = vi.fn();
  vi.stubGlobal('wf', { state: {}, cli, save });
  withBrain({ HalcyraPrompts: { t: echo } });
  worldReset();
  Object.assign(world.ageById, { [JULES]: 'Adult', [MIA]: 'Adult' });
  Object.assign(session, {
    ownerId: JULES,
    ownerName: 'Jules Han',
    contacts: [{ entity_id: Number(MIA), first_name: 'Mia', last_name: 'Park' }],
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
  return { cli, save };
}

const textFrom =
  (from: string, ai: boolean) =>
  (t: string, more: Partial<Message> = {}): Message => ({ from, k: 'text', t, rc: 'read', ai, ...more });

export const jules = textFrom(JULES, false);
export const mia = textFrom(MIA, true);

/** Stores a chat, by default the one of the two. Its messages get the ids m0, m1 and so on. */
export function chatOf(msgs: Message[], more: Partial<Conversation> = {}): Conversation {
  const conv: Conversation = {
    ids: [JULES, MIA],
    names: { [JULES]: 'Jules Han', [MIA]: 'Mia Park' },
    portraits: {},
    msgs: msgs.map((message, i) => ({ id: `m${i}`, ...message })),
    unread: {},
    last: 0,
    ...more,
  };
  convos()[[...conv.ids].sort().join('_')] = conv;
  return conv;
}

/** Mia's context for answering Jules, with `more` laid over it. */
export async function miasContext(
  conv: Conversation,
  more: Partial<ReplyContext> = {},
): Promise<ReplyContext> {
  return { ...(await buildContext(conv, MIA, JULES, null, {}, more.initiate, more.unblock)), ...more };
}

export const statsOf = (values: Record<string, number>) => ({
  'relationships.get_value_between': {
    stats: Object.fromEntries(Object.entries(values).map(([kind, value]) => [kind, { value }])),
  },
});
