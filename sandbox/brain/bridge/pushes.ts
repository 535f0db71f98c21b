import type { Push } from '../../../src/companion/link/protocol/snapshot';
import { globals } from '../surroundings';
import { snapshot, talkIsTyping } from './snapshot';

/** Nothing tells the bridge of a change, so it looks, and pushes whatever differs from what it last told. */
export function createPushes(push: (msg: Push) => void) {
  const told = new Map<string, string>();

  function isNews(name: string, value: unknown): boolean {
    const text = JSON.stringify(value);
    if (told.get(name) === text) return false;
    told.set(name, text);
    return true;
  }

  /**
   * The phone keeps the parts that are left out, and all chats at each tick of the clock would be megabytes a minute.
   * It reads every push by the session that comes with it, and takes down the banners of a status that is missing.
   */
  function pushState(): void {
    const state = snapshot();
    const news = Object.entries(state).filter((part) => isNews(...part));
    const { session, status } = state;
    if (news.length > 0) push({ type: 'snapshot', data: { session, status, ...Object.fromEntries(news) } });
  }

  function pushTyping(msg: Extract<Push, { type: 'typing' }>): void {
    if (isNews(`${msg.type} ${msg.scope}`, msg)) push(msg);
  }

  return {
    startOver: (): void => told.clear(),
    look(): void {
      pushState();
      pushTyping({ type: 'typing', scope: 'talk', on: talkIsTyping() });
      pushTyping({ type: 'typing', scope: 'dm', writing: globals.HalcyraPhone?.writingNow?.() ?? {} });
    },
  };
}
