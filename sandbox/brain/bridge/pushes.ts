import type { Push } from '../../../src/companion/link/protocol/snapshot';
import { globals } from '../surroundings';
import { snapshot, talkIsTyping } from './snapshot';

/** Nothing tells the bridge of a change, so it looks, and pushes whatever differs from its last push. */
export function createPushes(push: (msg: Push) => void) {
  const last = new Map<number, string>();
  return {
    startOver: (): void => last.clear(),
    look(): void {
      const news: Push[] = [
        { type: 'snapshot', data: snapshot() },
        { type: 'typing', scope: 'talk', on: talkIsTyping() },
        { type: 'typing', scope: 'dm', writing: globals.HalcyraPhone?.writingNow?.() ?? {} },
      ];
      news.forEach((msg, kind) => {
        const text = JSON.stringify(msg);
        if (last.get(kind) !== text) push(msg);
        last.set(kind, text);
      });
    },
  };
}
