/*
 * Runs the app with `literal` set, whatever the environment says, and measures what is drawn: a
 * notice inside the panel, buttons above the tabs, the mark of a misspelled word, the text box's
 * height and a moving hint. `show` calls HalcyraPhone to reach a screen, and `placeOf` then reads
 * the boxes.
 */
import { expect, it } from 'vitest';
import { CAST, SORA } from './support/cast';
import { gameForTest } from './support/vitest';

it("keeps cards, notes, misspelled words and motion right in the game's own view", async () => {
  const { app, page, sandbox, openApp } = await gameForTest({
    literal: true,
    settings: { tourSeen: true, playerName: 'Sam' },
  });
  // `void` drops what the call returns, so nothing from it is awaited or sent back.
  const show = (target: string) => app.evaluate(`void HalcyraPhone.${target}`);
  const placeOf = async (selector: string) =>
    (await app.locator(selector).boundingBox()) ?? { y: 0, width: 0, height: 0 };
  await openApp();

  await show('openYou()');
  await app.click('.pf-tab[data-tab="about"]');
  await app.click('#pf-you-card .pf-card-edit');
  await app.fill('#pf-you-card .pf-input', 'Robin');
  await app.click('#pf-you-card .pf-card-edit');
  const panel = await placeOf('#panel');
  expect((await placeOf('text="Saved."')).y).toBeLessThan(panel.y + panel.height - 40);
  await show('openProfile()');
  await app.waitForSelector('#pf-actions');
  expect((await placeOf('#pf-actions')).y).toBeLessThan((await placeOf('#pf-tabs')).y);

  await show(`openFrom({ app: 'dms', id: '${SORA}' })`);
  await app.click('#msg-input');
  await page.keyboard.type('wierd, how many words it takes until they no longer fit on one line');
  expect((await placeOf('.sp-bad')).width).toBeGreaterThan(30);
  await page.keyboard.press('Control+A');
  await page.keyboard.press('Delete');
  await expect.poll(async () => (await placeOf('#msg-input')).height).toBe(32);

  await sandbox.play(CAST.bestFriend);
  // The set keeps distinct heights, so more than five means that the hint was seen in at least six
  // places.
  const heights = new Set<number>();
  await expect.poll(async () => heights.add((await placeOf('#lock-hint')).y).size).toBeGreaterThan(5);
});
