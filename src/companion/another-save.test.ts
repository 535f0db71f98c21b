import { expect, it } from 'vitest';
import { chatOf, pass, read, SORA, screen, shown, startCompanion, tap } from '../../tests/support/node';

it('closes a question about the last save’s people, who have the same ids here', async () => {
  const { game } = await startCompanion();
  const { openMemory } = await import('../screens/open-profile');
  game.push({ cfg: { ...game.state.cfg, editFeelings: true } });
  await pass(100);
  openMemory(SORA);
  await pass(500);
  await tap('#mp-forget');
  expect(read('#cf-title')).toEqual(['Forget everything?']);

  game.session({ saveId: 'S2' }, { threads: chatOf(SORA) });
  await pass(500);
  expect([screen(), shown('#cf-yes').length, game.ops(/forget/)]).toEqual(['hub', 0, []]);
});
