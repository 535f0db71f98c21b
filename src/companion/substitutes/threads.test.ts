import { expect, it } from 'vitest';
import { chatOf, MINA, pass, read, SORA, startCompanion, tap } from '../../../tests/support/node';

// Both m1 and m2 are only dots, but m2 has the `ai` mark and goes. Mina's own dots stay.
it("leaves the AI's wordless texts out of a chat that the game has never drawn", async () => {
  const { game } = await startCompanion();
  game.push({
    threads: chatOf(
      SORA,
      { id: 'm1', from: MINA, k: 'text', t: '...', rc: 'read' },
      { id: 'm2', from: SORA, k: 'text', t: '…', ai: true, rc: 'read' },
      { id: 'm3', from: SORA, k: 'text', t: 'what?', ai: true, rc: 'read' },
    ),
  });
  await pass(100);
  await tap('.hub2-tile[data-app="list"]');
  await tap('#thread-list .row', 'Sora');
  expect(read('#msgs .bubble')).toEqual(['...', 'what?']);
});

it('puts no new day between two texts when the second is written on a clock that lags', async () => {
  // The first text is set at 13:06 of day 8, and the second takes its time from the companion when
  // it is sent.
  const first = { id: 'm1', from: MINA, k: 'text', t: 'one', day: 8, time: '13:06', rc: 'read' } as const;
  const { door } = await startCompanion({
    before: (game) => {
      game.state.threads = chatOf(SORA, first);
      game.answer({ 'threads.send': null });
    },
  });
  await tap('.hub2-tile[data-app="list"]');
  await tap('#thread-list .row', 'Sora');
  door.threads.send(SORA, 'two');
  await pass(100);
  // One divider for two bubbles shows that the second text opened no day of its own.
  expect([read('#msgs .bubble'), read('#msgs .day-divider')]).toEqual([['one', 'two'], ['Today · 1:06 PM']]);
});
