import type { Message } from '../../src/core/records/conversation';
import type { Services } from '../../src/core/services';
import { CAST, type RunningGame } from './game';

const LINES = [
  'hey',
  'did you see what they did to the corner cafe? it has *plants* now',
  'no way 😂',
  'I am coming over after work, and this time you are **not** getting out of helping me carry the sofa upstairs',
  'fine. bring snacks',
];

export const ME = String(CAST.played);
export const OTHER = String(CAST.mother);

/** Texts of both sides over several days, some with a tapback or a quote. Their ids are the prefix and a count. */
export function manyTexts(count: number, prefix = 't'): Message[] {
  return Array.from({ length: count }, (_, i) => ({
    id: `${prefix}${i}`,
    from: i % 4 < 2 ? ME : OTHER,
    k: 'text',
    t: LINES[i % LINES.length] ?? '',
    time: '12:30',
    day: Math.floor(i / 60),
    rc: 'read',
    ...(i % 17 === 3 && { rx: { [ME]: 'haha' } }),
    ...(i % 23 === 22 && { replyTo: `${prefix}${i - 20}` }),
  }));
}

/** The globals of the app's frame. */
export type App = Services & typeof globalThis;

/** Puts these messages at the start or the end of the chat with `OTHER`, and redraws. */
export function addTexts(
  game: RunningGame,
  msgs: Message[],
  where: 'push' | 'unshift' = 'push',
): Promise<void> {
  return game.app.evaluate(
    ([other, added, how]) => {
      const { HalcyraHost, HalcyraPhone } = globalThis as App;
      HalcyraHost.threads.open(other)?.msgs[how](...added);
      HalcyraPhone.redraw();
    },
    [OTHER, msgs, where] as const,
  );
}

/** For a game started without chats: opens the app on a chat of these messages, and waits until it rests. */
export async function openChatOf(game: RunningGame, msgs: Message[]): Promise<void> {
  await game.openApp();
  await addTexts(game, msgs);
  await game.app.evaluate((id) => (globalThis as App).HalcyraPhone.openFrom({ app: 'dms', id }), OTHER);
  await game.app.locator('#msgs .bubble').last().waitFor();
  await atRest(game);
}

/** Waits until neither the screen nor the chat on it has moved for a while. */
export function atRest(game: RunningGame): Promise<void> {
  return game.app.locator('#msgs').evaluate(async (box) => {
    for (let still = 0, last = ''; still < 15; still++) {
      await new Promise(requestAnimationFrame);
      const now = `${box.scrollTop} ${box.getBoundingClientRect().left}`;
      if (now !== last) still = 0;
      last = now;
    }
  });
}
