/*
 * Presses the rows of the phone's Developer tools and reads what the dialog says, to show that the
 * game does the work and answers. The build is a non-shipping one, and phone and game each keep
 * their own switch, hc_dev.
 */
import { expect, it } from 'vitest';
import type { Services } from '../src/core/services';
import { gameForTest } from './support/vitest';

it('has the game run the rows of the phone’s Developer tools', async () => {
  const game = await gameForTest({ mode: { shipping: false }, settings: { tourSeen: true } });
  await game.openApp();
  const { app } = await game.companion({ stored: { hc_dev: '1' } });
  await app.click('[data-app="settings"]');
  await app.click('#about-build');
  // Reads the words before it confirms, and returns only when the dialog is hidden, so that it
  // can't cover the next row.
  async function press(id: string): Promise<string> {
    await app.click(`#dev-${id}`);
    const said = await app.locator('#cf-msg').filter({ visible: true }).innerText();
    await app.click('#cf-yes');
    await app.locator('#cf-msg').waitFor({ state: 'hidden' });
    return said;
  }
  const talkLength = () =>
    game.app.evaluate(() => (globalThis as unknown as Services).HalcyraHost.chat.historyLength());

  // Only the phone has its switch on so far. The game's is set next without a reload, so it has to
  // be read at the press.
  expect(await press('pv2')).toBe('Turn developer tools on in the game too.');
  await game.app.evaluate(() => localStorage.setItem('hc_dev', '1'));
  const before = await talkLength();
  // The order is part of the test: 'unblock' finds nothing to do because 'block' comes after it,
  // and 'pro-talk' and 'rethink' need the block that it leaves.
  for (const [id, words] of [
    ['pv2', 'Prompt style is classic'],
    ['block-look', 'Nothing is blocking.'],
    ['relup', 'Friendship with '],
    ['remount', 'The game answered'],
    ['pro-plan', 'Could text now:'],
    ['unblock', 'Nothing to do'],
    ['block', 'they have blocked you'],
    ['pro-talk', 'has you blocked'],
    ['rethink', 'thinking about unblocking you'],
    ['newsscan', 'is off.'],
  ] as const)
    expect(await press(id)).toContain(words);
  expect(await app.textContent('#dev-pv2')).toBe('Prompt style: classic - tap to change');
  await expect.poll(talkLength).toBeGreaterThan(before);
});
