import { expect, it } from 'vitest';
import type { door } from '../src/core/door';
import { CAST, type RunningGame } from './support/game';
import { gameForTest } from './support/vitest';

declare const HalcyraHost: typeof door;

const FRIEND = String(CAST.bestFriend);
const TURNS = [
  ['How was work?', 'busy morning'],
  ['Is it going to rain?', 'not a cloud'],
  ['Have you seen Felix?', 'he left early'],
] as const;

async function textAndWait(game: RunningGame, words: string, answer: string): Promise<void> {
  await game.ai.next({ texts: [answer] });
  await game.app.evaluate(([to, text]) => void HalcyraHost.threads.send(to, text), [FRIEND, words] as const);
  const answered = async () => {
    await game.clock.runFor(2000);
    return game.app.evaluate((id) => {
      const texts = HalcyraHost.threads.get(id)?.msgs.filter(({ k }) => k === 'text') ?? [];
      return texts.at(-1)?.from === id;
    }, FRIEND);
  };
  await expect.poll(answered, { interval: 10, timeout: 25_000 }).toBe(true);
}

it('sends the system message and all older texts byte for byte as in the turn before', async () => {
  const game = await gameForTest({ fakeClock: true });
  for (const [words, answer] of TURNS) await textAndWait(game, words, answer);

  const requests = (await game.ai.requests('reply')).map(({ messages }) => messages);
  expect(requests).toHaveLength(TURNS.length);
  for (const [turn, next] of requests.slice(1).entries()) {
    const settled = requests[turn]?.slice(0, -1) ?? [];
    expect(settled[0]?.role).toBe('system');
    expect(next.slice(0, settled.length)).toEqual(settled);
  }
});
