import { expect, it } from 'vitest';
import { chatOf, MINA, pass, read, SORA, startCompanion, tap } from '../../../tests/support/node';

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
