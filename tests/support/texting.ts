/** Mina texts Felix on a Tuesday evening, in the whole product. The AI says "ok" unless it is told otherwise. */
import type { Step } from '../../sandbox/ai/script';
import type { ModState } from '../../sandbox/game/levers';
import { chatKey } from '../../sandbox/world/saves/chats';
import type { SaveState } from '../../src/core/host-env';
import type { Conversation, Message } from '../../src/core/records/conversation';
import { brain, CAST, changeBrain, FELIX, MINA, pass, startHost, until } from './node';

export const PAIR = chatKey(CAST.played, CAST.ten);

const GAME_ANSWERS_MS = 20;
const AI_ANSWERS_MS = 1500;

/** A reply of the model, with these fields beside or in place of its texts. */
export const replies = (fields: Record<string, unknown>): Step => ({ fields, waitMs: AI_ANSWERS_MS });
export const says = (...texts: string[]): Step => replies({ texts });
/** A failure that is not retried. */
export const FAILS: Step = { refuse: 'denied', waitMs: AI_ANSWERS_MS };

export const text = (from: string, t: string, more: Partial<Message> = {}): Message => ({
  id: `m-${t}`,
  from,
  k: 'text',
  t,
  ...more,
});

export const saveWith = (msgs: Message[], more: Partial<Conversation> = {}): SaveState => ({
  hcSaveId: 'S2',
  convos: { [PAIR]: { ids: [FELIX, MINA], names: {}, portraits: {}, msgs, unread: {}, last: 1, ...more } },
});

const NAMES: Record<string, string> = { [MINA]: 'Mina', [FELIX]: 'Felix' };

/** A chat in one line a message: "Mina: hi (read)", "note: Friendship +2". */
export const linesOf = (msgs: Message[] = []): string[] =>
  msgs.map(({ from, k, t, rc, ai }) =>
    k === 'text' ? `${NAMES[from]}: ${t}${rc && !ai ? ` (${rc})` : ''}` : `${k}: ${t}`,
  );

/** The words of every banner from now on, as the page shows them. */
function watchBanners(): string[] {
  const banners: string[] = [];
  const [title, words] = ['bn-title', 'bn-text'].map((id) => document.getElementById(id) as HTMLElement);
  const note = () => banners.push(`${title?.textContent}: ${words?.textContent}`);
  new MutationObserver(note).observe(words as HTMLElement, {
    childList: true,
    characterData: true,
    subtree: true,
  });
  return banners;
}

/** The two are friends at 40. Nobody has typing habits, and a prompt text is its name and its variables. */
export async function startTexting(saved: SaveState | string = {}) {
  const host = await startHost({
    state: typeof saved === 'string' ? JSON.parse(saved) : saved,
    settings: { tourSeen: true },
    answerMs: GAME_ANSWERS_MS,
    brain: {
      HalcyraVoice: undefined,
      HalcyraPrompts: { t: (name, vars = {}) => `<${name} ${Object.values(vars)}>` },
    },
    before({ sandbox, ai }) {
      sandbox.setClock(19);
      sandbox.setBond(CAST.played, CAST.ten, 'Friendship', 40);
      sandbox.setBond(CAST.ten, CAST.played, 'Friendship', 40);
      for (const id of [CAST.played, CAST.ten]) sandbox.sleep(id, false);
      ai.usually(says('ok'));
    },
  });
  const { sandbox, wf, ai } = host;
  const { session } = await import('../../src/core/session');
  const { refreshClock } = await import('../../src/core/clock');
  const { startExchange } = await import('../../src/game/exchange/start');
  const { chatOf, isBusy } = await import('../../src/game/store/chat-state');
  const { checkOwner } = await import('../../src/game/session/owner');

  const conv = () => wf.state.convos?.[PAIR] as Conversation;
  return {
    ...host,
    banners: watchBanners(),
    threads: host.globals.HalcyraHost.threads,
    conv,
    startExchange,
    state: () => chatOf(PAIR),
    lines: () => linesOf(conv()?.msgs),
    saved: () => JSON.stringify(sandbox.savedState()),
    savedLines: () => linesOf(sandbox.savedState().convos?.[PAIR]?.msgs),
    /** The words of each request so far. */
    prompts: () =>
      ai
        .requests()
        .filter(({ max_tokens }) => max_tokens !== 1)
        .map(({ messages }) => messages.map(({ content }) => content).join('\n')),
    bond: () => sandbox.tie(CAST.played, CAST.ten).values,
    load: (state: SaveState) => sandbox.loadSave('park', state as ModState),
    /** Gives what chooses the AI again. */
    chooseNoAi() {
      const { getCfg } = brain.HalcyraChat;
      changeBrain({ HalcyraChat: { getCfg: () => ({}) } });
      return () => changeBrain({ HalcyraChat: { getCfg } });
    },
    /** The product is made to look at once, so that next to no time passes. */
    async play(id: string): Promise<void> {
      sandbox.play(Number(id));
      void checkOwner();
      await until(() => session.ownerId === id);
    },
    async setClock(...time: Parameters<typeof sandbox.setClock>): Promise<void> {
      sandbox.setClock(...time);
      void refreshClock(true);
      await pass(1000);
    },
    /** Until no exchange runs and its late effects are in. */
    async settle(): Promise<void> {
      await until(() => !isBusy(PAIR));
      await pass(1000);
    },
  };
}

export type Page = Awaited<ReturnType<typeof startTexting>>;

/** Mina texts, and the exchange runs to its end with this answer. */
export async function exchange(page: Page, words: string, ...answers: Step[]): Promise<void> {
  page.ai.next(...answers);
  page.threads.send(FELIX, words);
  await page.settle();
}
