/*
 * Tries the sandbox itself, as the place where the other journeys happen: the first visit, a
 * meeting in town, portraits that follow the loaded save, and a clock shared by the game's page
 * and the app's frame. Each test starts a game of its own with the options it needs.
 */
import { expect, it } from 'vitest';
import { CAST } from './support/game';
import { gameForTest } from './support/vitest';

it('takes a newcomer from the first page to the open app with one tap, on a laptop', async () => {
  const { page, app } = await gameForTest({ firstVisit: true, viewport: { width: 1440, height: 800 } });
  await page.locator('#welcome').waitFor();
  await app.click('#tile');
  await page.locator('#welcome').waitFor({ state: 'hidden' });
  await page.locator('#phone').waitFor({ state: 'hidden' });
  // More than nine tenths of the window's height of 800.
  expect((await app.locator('#panel').boundingBox())?.height).toBeGreaterThan(720);

  // Beside the app's box, clicks belong to the game.
  await page.click('#levers-button');
  await page.getByRole('button', { name: 'The Holts' }).click();
  await expect.poll(() => page.textContent('#hud-name')).toBe('Elias Holt');
});

it('has a stranger in the contacts once the played Zoi has asked for their number in town', async () => {
  const { page, app, openApp } = await gameForTest();
  // Sends the event straight to the button, without Playwright's checks that it is visible and in
  // reach of the pointer.
  await page.locator('#townsfolk button', { hasText: 'Bea' }).dispatchEvent('click');
  const ask = page.getByRole('button', { name: 'Ask for their number' });
  await ask.click();
  await ask.waitFor({ state: 'detached' });
  await openApp();
  await app.click('.hub2-tile[data-app="people"]');
  await app.getByText('Bea Kowalski').waitFor();
});

it("serves the loaded save's portraits as PNG files in the app's folder", async () => {
  const game = await gameForTest();
  const portrait = () =>
    game.app.evaluate(async (id) => {
      const bytes = await (await fetch(`pics/p2/portraits/${id}.png`)).arrayBuffer();
      // One character for each byte, because a string passes from the page to the test unharmed
      // while a buffer would not. The slice from 1 to 4 below then reads the letters after the
      // first byte of the PNG signature.
      return String.fromCharCode(...new Uint8Array(bytes));
    }, CAST.played);
  const mina = await portrait();
  await game.sandbox.loadSave('holt');
  const elias = await portrait();
  expect([mina.slice(1, 4), elias.slice(1, 4)]).toEqual(['PNG', 'PNG']);
  expect(elias).not.toBe(mina);
});

it('winds the timers of both frames by one fake clock', async () => {
  const game = await gameForTest({ fakeClock: true });
  await game.clock.pauseAt(Date.now() + 60_000);
  await game.app.evaluate(() => {
    setTimeout(() => sessionStorage.setItem('order', 'app first'), 1000);
    // One millisecond after the app's timer. If the game's frame were wound to the end first, its
    // text would be written early and then overwritten by 'app first'.
    window.parent.setTimeout(
      () => sessionStorage.setItem('order', `${sessionStorage.order}, game second`),
      1001,
    );
  });
  await game.clock.runFor(1001);
  expect(await game.page.evaluate(() => sessionStorage.order)).toBe('app first, game second');
});
