/*
 * Follows one pairing from end to end through what the player can see and click: the code is read
 * off the phone beside the town, typed into the game's app, and the phone then moves to a window
 * of its own. Each step starts from the state that the one before it left, so their order is
 * fixed.
 */
import { expect, it } from 'vitest';
import { gameForTest } from './support/vitest';

it('pairs the phone beside the town by the screens alone, and it stays paired in its own window until a reset', async () => {
  const game = await gameForTest({ settings: { tourSeen: true } });
  const { page } = game;
  await page.click('#companion-button');
  const phone = page.frameLocator('#handset').frameLocator('#app');
  await phone.locator('.hc-unlinked .hub2-tile[data-app="list"]').click();
  await phone.getByRole('button', { name: 'Open Game link' }).click();
  const code = await phone.locator('#gl-code.to-type').innerText();

  await game.openApp();
  await game.app.click('.hub2-tile[data-app="settings"]');
  await game.app.click('#set-phoneapp-row');
  for (const typed of ['000000', code]) {
    await game.app.fill('#pa-code', typed);
    await game.app.press('#pa-code', 'Enter');
  }
  await phone.getByText('Connected to the game.').waitFor();

  // The wait starts together with the click, since a popup that opens before anyone waits for it
  // would be missed.
  const [own] = await Promise.all([page.waitForEvent('popup'), page.click('#companion-window')]);
  await own
    .frameLocator('#app')
    .locator('#set-gamelink-value', { hasText: /^Connected$/ })
    .waitFor({ state: 'attached' });
  expect(await page.evaluate(() => Object.keys(localStorage))).not.toContain('hc_link_id');

  await page.click('#companion-button');
  await own.getByText('Nimbla is closed.').waitFor();

  await own.click('#launcher');
  await own.frameLocator('#app').getByText('Mina Park').waitFor();
  // Playwright dismisses a dialog that nobody handles, so the consent has to be in place before
  // the click that raises the question.
  page.once('dialog', (question) => question.accept());
  await page.click('#levers-button');
  await page.getByRole('button', { name: 'Reset the sandbox' }).click();
  await own.frameLocator('#app').locator('.hc-unlinked .hub2-tile').first().waitFor();
});
