/*
 * Floods a slow link with session changes, then checks that the phone's copy stays recent and that
 * one text still gets through, once.
 */
import { expect, it } from 'vitest';
import { farGame, MINA, pass, SORA, startCompanion } from '../../../tests/support/node';

it('stays near the game, and brings it texts and edits, on a line that cannot carry all that it tells', async () => {
  const { door, game, globals } = await startCompanion({ game: farGame({ snapshotMs: 17_000 }) });
  // The place carries the time at which it was made, so its age on the phone shows the lag.
  const clock = setInterval(() => game.session({ place: `${performance.now()}` }), 2000);
  await pass(300_000);
  expect(performance.now() - Number(globals.HalcyraRemoteHost.state().session.place)).toBeLessThan(90_000);

  door.memory.setNotes(MINA, SORA, 'Likes noodles');
  await pass(60_000);
  door.threads.send(SORA, 'Noodles?');
  await pass(120_000);
  clearInterval(clock);
  expect(game.sent('threads.send')).toHaveLength(1);
});
