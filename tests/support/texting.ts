/**
 * The direct messages in plain Node, under a fake clock: the real store, prompt and walk, with a small game,
 * a small brain and a scripted AI around them. Each `startPage` is a page of its own, with fresh modules.
 */
import { onTestFinished, vi } from 'vitest';
import type { ChatOptions } from '../../src/ai/chat-options';
import type { ChatMessage } from '../../src/ai/messages';
import type { ChatBrain } from '../../src/core/brain/chat';
import type { MemoryBrain, MemoryRecord } from '../../src/core/brain/memory';
import type { Conversation, Message } from '../../src/core/conversation';
import type { GameEvent, Params, SaveState } from '../../src/core/host-env';
import type { Settings } from '../../src/core/settings-record';

export const MIA = '101';
export const LEO = '202';
export const KID = '303';
export const PAIR = `${MIA}_${LEO}`;

const PEOPLE = [
  { entity_id: 101, first_name: 'Mia', last_name: 'Park', age_group: 'Adult' },
  { entity_id: 202, first_name: 'Leo', last_name: 'Han', age_group: 'Adult' },
  { entity_id: 303, first_name: 'Kit', last_name: 'Han', age_group: 'Child' },
];
const GAME_ANSWERS_MS = 20;
const AI_ANSWERS_MS = 1500;

/** What the model writes, or under `fail` the failure of its request. */
type Scripted = Record<string, unknown>;

export const says = (...texts: string[]) => ({ status: 'reply', texts });
export const FAILS: Scripted = { fail: { kind: 'http', fatal: true, message: 'down' } };

export const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

export async function until(reached: () => unknown): Promise<void> {
  for (let looks = 0; !reached(); looks++) {
    if (looks > 6000) throw new Error(`never reached: ${reached}`);
    await pass(0.01);
  }
}

export const text = (from: string, t: string, more: Partial<Message> = {}): Message => ({
  id: `m-${t}`,
  from,
  k: 'text',
  t,
  ...more,
});

export const saveWith = (msgs: Message[], more: Partial<Conversation> = {}): SaveState => ({
  convos: { [PAIR]: { ids: [MIA, LEO], names: {}, portraits: {}, msgs, unread: {}, last: 1, ...more } },
});

const NAMES: Record<string, string> = { [MIA]: 'Mia', [LEO]: 'Leo' };

/** A chat in one line a message: "Mia: hi (read)", "note: Friendship +2". */
export const linesOf = (msgs: Message[] = []): string[] =>
  msgs.map(({ from, k, t, rc, ai }) =>
    k === 'text' ? `${NAMES[from]}: ${t}${rc && !ai ? ` (${rc})` : ''}` : `${k}: ${t}`,
  );

function smallGame(state: SaveState) {
  const game = {
    loads: 1,
    saved: JSON.stringify(state),
    time: { hour: 19, minute: 0, day: 1002, day_of_week: 'Tuesday' },
    bond: { Friendship: 40, Romance: 0 } as Record<string, number>,
    jailed: new Set<string>(),
    toasts: [] as string[],
    /** How long a command takes, where it is not the usual. */
    slow: {} as Record<string, number>,
    listeners: [] as ((event: GameEvent) => void)[],
  };
  const commands: Record<string, (params: Params) => unknown> = {
    'environment.get_state': () => ({ ...game.time, paused: false }),
    'world.list_characters': () => ({ characters: PEOPLE }),
    'crime.get_status': ({ entity_id }) => ({ serving_sentence: game.jailed.has(String(entity_id)) }),
    'toast.show': ({ message }) => game.toasts.push(String(message)),
    'relationships.get_value_between': () => ({
      stats: Object.fromEntries(Object.entries(game.bond).map(([kind, value]) => [kind, { value }])),
    }),
    'relationships.set_value_between': ({ relationship_id, Value }) => {
      game.bond[String(relationship_id)] = Number(Value);
      return { stats_set: 1 };
    },
  };
  const wf = {
    state,
    loadSeq: () => game.loads,
    save() {
      game.saved = JSON.stringify(wf.state);
    },
    cli(command: string, params: Params) {
      const answer = commands[command]?.(params) ?? {};
      return new Promise((settle) => setTimeout(settle, game.slow[command] ?? GAME_ANSWERS_MS, answer));
    },
  };
  vi.stubGlobal('wf', wf);
  vi.stubGlobal('engine', {});
  vi.stubGlobal('inzoi', { trigger: { onActivated: (heard: () => void) => game.listeners.push(heard) } });
  return Object.assign(game, { wf });
}

function smallBrain() {
  const mind = { asleep: false, cfg: { url: 'https://ai.example' } as Settings };
  const memories: Record<string, MemoryRecord> = {};
  const mem = (owner: string, about: string) => {
    memories[`${owner}>${about}`] ??= { summary: '', items: [], upto: {} };
    return memories[`${owner}>${about}`] as MemoryRecord;
  };
  const talk: ChatBrain = {
    getCfg: () => mind.cfg,
    update() {},
    context: (_id, done) => void setTimeout(done, 100, { asleep: mind.asleep }),
    romanceState: () => 'none',
  };
  const memory: MemoryBrain = {
    mem,
    start: (owner, about, key) => mem(owner, about).upto?.[key] ?? 0,
    saveContact: () => true,
    addItem: (owner, about, t, options) => void mem(owner, about).items.push({ t, ...options }),
  };
  vi.stubGlobal('HalcyraChat', talk);
  vi.stubGlobal('HalcyraMemory', memory);
  vi.stubGlobal('HalcyraPrompts', { t: (name: string, vars = {}) => `<${name} ${Object.values(vars)}>` });
  return Object.assign(mind, { talk, memory, mem });
}

function scriptedAi() {
  const ai = { script: [] as Scripted[], requests: [] as string[] };
  const chat = async (_cfg: unknown, messages: ChatMessage[], options: ChatOptions) => {
    const next: Scripted = ai.script.shift() ?? says('ok');
    const raw = JSON.stringify(next);
    ai.requests.push(messages.map(({ content }) => content).join('\n'));
    options.onStart?.();
    await new Promise((wake) => setTimeout(wake, AI_ANSWERS_MS));
    if (next.fail) throw next.fail;
    options.onPartial?.(raw.slice(0, raw.indexOf('[') + 6));
    return raw;
  };
  vi.doMock('../../src/ai/queue', () => ({ chat }));
  return ai;
}

/** Mia is played. Whatever page ran before is dead: its timers never fire. */
export async function startPage(saved: SaveState | string = {}) {
  vi.useFakeTimers();
  vi.clearAllTimers();
  vi.resetModules();
  onTestFinished(() => void vi.unstubAllGlobals().useRealTimers());

  const game = smallGame(typeof saved === 'string' ? JSON.parse(saved) : saved);
  const brain = smallBrain();
  const ai = scriptedAi();
  const banners: string[] = [];
  vi.doMock('../../src/chrome/notices/banner', () => ({
    notify: (banner: { title: string; text: string }) => banners.push(`${banner.title}: ${banner.text}`),
  }));
  vi.doMock('../../src/screens/messages/thread/composer', () => ({ syncReplying() {} }));
  vi.doMock('../../src/screens/messages/thread/thread', () => ({ pinToNewest() {} }));

  const { door } = await import('../../src/core/door');
  const { session } = await import('../../src/core/session');
  const { refreshClock } = await import('../../src/core/clock');
  const { ownerChange, saveLoaded } = await import('../../src/core/lifecycle');
  (await import('../../src/game/autonomy/install')).installAutonomy();
  (await import('../../src/game/town/install')).installTown();
  (await import('../../src/game/door/install')).provideDoor();
  (await import('../../src/game/exchange/install')).installExchange();
  (await import('../../src/core/timers')).startTimers('game');
  const { startExchange } = await import('../../src/game/exchange/start');
  const { chatOf, isBusy } = await import('../../src/game/store/chat-state');

  function play(id: string): void {
    const from = session.ownerId;
    session.ownerId = id;
    session.ownerName = id === MIA ? 'Mia Park' : 'Leo Han';
    ownerChange.run({ from, to: id, isSwap: from !== null, locked: false });
  }

  async function setTime(time: Partial<typeof game.time>): Promise<void> {
    Object.assign(game.time, time);
    void refreshClock(true);
    await pass(0.1);
  }

  function load(state: SaveState): void {
    game.loads++;
    game.wf.state = state;
    game.saved = JSON.stringify(state);
    saveLoaded.run({ state, real: true });
  }

  play(MIA);
  void door.people.goneSet();
  await setTime({});

  const conv = () => game.wf.state.convos?.[PAIR] as Conversation;
  return {
    ...{ game, brain, ai, banners, play, setTime, load, conv, startExchange },
    threads: door.threads,
    state: () => chatOf(PAIR),
    lines: () => linesOf(conv()?.msgs),
    savedLines: () => linesOf(JSON.parse(game.saved).convos?.[PAIR]?.msgs),
    /** Until no exchange runs and its late effects are in. */
    async settle(): Promise<void> {
      await until(() => !isBusy(PAIR));
      await pass(1);
    },
  };
}

export type Page = Awaited<ReturnType<typeof startPage>>;

/** Mia texts, and the exchange runs to its end with this answer. */
export async function exchange(page: Page, words: string, ...answers: Scripted[]): Promise<void> {
  page.ai.script.push(...answers);
  page.threads.send(LEO, words);
  await page.settle();
}
