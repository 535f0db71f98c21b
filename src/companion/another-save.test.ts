/*
 * Loads another save, or swaps the played Zoi, while something of the last one is still open, and
 * checks that nothing is done to the wrong people. A page, dialog, picker or call is opened first,
 * then game.session brings the change, and the sent commands are read after a wait. Where that
 * wait is only 20 or 50 ms, the last page still shows and the test acts on it; 500 ms and more
 * look past the swap.
 */
import { expect, it } from 'vitest';
import { setCall } from '../../tests/support/call-scene';
import {
  chatOf,
  fill,
  JUN,
  MINA,
  pass,
  read,
  SORA,
  screen,
  shown,
  startCompanion,
  tap,
} from '../../tests/support/node';

async function atSorasMemory() {
  const { game } = await startCompanion();
  const { openMemory } = await import('../screens/open-profile');
  // The present cfg is spread first, so the push changes editFeelings and nothing else.
  game.push({ cfg: { ...game.state.cfg, editFeelings: true } });
  await pass(100);
  openMemory(SORA);
  await pass(500);
  return game;
}

it('closes a question about the last save’s people, who have the same ids here', async () => {
  const game = await atSorasMemory();
  await tap('#mp-forget');
  expect(read('#cf-title')).toEqual(['Forget everything?']);

  // The next save has a chat with the same SORA, so her id alone cannot tell that the question is
  // out of date.
  game.session({ saveId: 'S2', ownerName: 'me' }, { threads: chatOf(SORA) });
  await pass(500);
  expect([screen(), shown('#cf-yes').length, game.ops(/forget/)]).toEqual(['hub', 0, []]);
  expect(read('#hub-name')).toEqual(['Nimbla']);
});

it('gives nobody of this save a photo that was being chosen in the last', async () => {
  const { game, globals } = await startCompanion();
  const chosen: ((jpeg: string) => void)[] = [];
  globals.HalcyraPhotoPicker = (done) => void chosen.push(done);
  (await import('../screens/open-profile')).openProfile(SORA);
  await tap('#pf-face');
  await tap('#pk-list .set-row', 'Choose Photo');
  game.session({ saveId: 'S2' });
  await pass(500);
  // The photo arrives only now, after the save has changed. The count of 1 below proves that the
  // picker had really opened, so the empty list means a dropped photo.
  chosen[0]?.('abc');
  await pass(100);
  expect([chosen.length, game.sent('photo.set')]).toEqual([1, []]);
});

it('writes nothing into the next save while the lock has yet to cover the last one', async () => {
  const game = await atSorasMemory();
  await tap('#mp-forget');
  game.session({ saveId: 'S2', ownerId: JUN });
  await pass(20);
  (await fill('#mp-summary', 'We met at school.')).blur();
  shown('#cf-yes')[0]?.click();
  expect(screen()).toBe('memperson');
  await pass(1000);
  expect([screen(), game.ops(/^memory/)]).toEqual(['hub', []]);
});

it('keeps what is added under the rising lock of a swap for the Zoi who still shows', async () => {
  const game = await atSorasMemory();
  game.session({ ownerId: JUN, ownerName: 'Jun Park' });
  await pass(50);
  await fill('#mp-new', 'Likes tea');
  shown('#mp-add')[0]?.click();
  await pass(1000);
  // Only the owner changed here, so the item is kept, under MINA, though JUN is played by now.
  expect([screen(), game.sent('memory.addItem')]).toMatchObject([
    'hub',
    [{ text: 'Likes tea', context: { ownerId: MINA } }],
  ]);
});

it('chooses no voice for the next Zoi while the lock has yet to cover the last one', async () => {
  const { game, globals } = await setCall({ keys: [''] });
  globals.HalcyraNav('call-pick');
  await pass(500);
  game.session({ ownerId: JUN, ownerName: 'Jun Park' });
  await pass(50);
  shown('#cp-list .voice-row')[0]?.click();
  await pass(1000);
  expect([screen(), game.sent('voice.set')]).toEqual(['hub', []]);
});

it('ends a call with somebody of the last save, and says why', async () => {
  const { dial, game, globals, note, state } = await setCall();
  globals.HalcyraNav('people');
  await dial();
  game.session({ saveId: 'S2' });
  await pass(500);
  expect([state().phase, screen(), note()]).toEqual([
    'idle',
    'call',
    'Another save was loaded, so the call is over.',
  ]);
  // The second call.start names nobody, as SORA's id would now mean somebody of the new save.
  await tap('#cl-again-btn');
  expect(game.sent('call.start').map(({ other }) => other)).toEqual([SORA, undefined]);
  globals.HalcyraBackPressed();
  await pass(500);
  expect(screen()).toBe('hub');
});
