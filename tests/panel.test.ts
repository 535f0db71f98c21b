/*
 * Checks details of the app's panel that depend on real layout, focus and pointer input: a swipe
 * on the lock screen, typing into a dialog, the height of the composer and the scroll position of
 * a card. Every test opens the app in a game of its own through the same helper, so none depends
 * on another.
 */
import { expect, it } from 'vitest';
import { CAST, type RunningGame } from './support/game';
import { gameForTest } from './support/vitest';

async function openPhone(): Promise<RunningGame> {
  const game = await gameForTest({
    settings: { tourSeen: true, playerName: 'Sam', provider: 'own', url: 'http://127.0.0.1:9/v1' },
  });
  await game.openApp();
  return game;
}

it('covers a swap in the middle of a slide, and a swipe uncovers the new hub', async () => {
  const { app, page, sandbox } = await openPhone();
  await app.click('[data-app="settings"]');
  await sandbox.play(CAST.bestFriend);
  const note = await app.waitForSelector('#lock-notes > *');
  const { x = 0, y = 0 } = (await note.boundingBox()) ?? {};

  await page.mouse.move(x + 100, y + 10);
  await page.mouse.down();
  // The drag runs 310 pixels upwards, from y + 10 to y - 300. The steps send moves in between, as
  // a finger would, instead of a single jump.
  await page.mouse.move(x + 100, y - 300, { steps: 5 });
  await page.mouse.up();
  await app.waitForSelector('#lock', { state: 'hidden' });

  const showing = app.locator('.screen:visible');
  // Each visible screen gives its id with its inline style glued on. The bare 'scr-hub' therefore
  // shows two things: no other screen is visible, and the interrupted slide left no inline style
  // behind.
  expect(await showing.evaluateAll((all) => all.map(({ id, style }) => id + style.cssText))).toEqual([
    'scr-hub',
  ]);
  expect(await showing.textContent()).toContain((await sandbox.zoi(CAST.bestFriend)).first);
});

it("lets the player type over a dialog's text without a click", async () => {
  const { app, page } = await openPhone();
  await app.click('[data-app="settings"]');
  // Not awaited here, because the promise settles only when the dialog calls `onYes`, which takes
  // the typing below.
  const answer = app.evaluate(
    () =>
      new Promise((onYes) =>
        Reflect.get(globalThis, 'HalcyraAskConfirm')({ input: { value: 'old' }, onYes }),
      ),
  );
  await app.waitForSelector('#cf-input:focus');
  await page.keyboard.type('new');
  await page.keyboard.press('Enter');
  expect(await answer).toBe('new');
});

it('grows the composer to five lines, then scrolls it with a thumb', async () => {
  const { app, page } = await openPhone();
  await app.evaluate(
    (id) => Reflect.get(globalThis, 'HalcyraPhone').openFrom({ app: 'dms', id }),
    String(CAST.nine),
  );
  await app.click('#msg-input');
  const heights: number[] = [];
  for (let line = 0; line < 6; line++) {
    await page.keyboard.type('hi');
    // Read before the line break is typed, so the first entry stands for one line: 32, then 20
    // more for each line up to 112 at five. The sixth stays at 112.
    heights.push(await app.$eval('#msg-input', (box) => box.clientHeight));
    await page.keyboard.press('Shift+Enter');
  }
  expect(heights).toEqual([32, 52, 72, 92, 112, 112]);
  await expect.poll(() => app.isVisible('.grow-thumb')).toBe(true);
});

it('opens another card at its top, however far the last one was scrolled', async () => {
  const { app } = await openPhone();
  const scrolled = () => app.$eval('#pf-scroll', (area) => area.scrollTop);
  await app.click('#hub-ring');
  await app.locator('#pf-looks-card').scrollIntoViewIfNeeded();
  // Without this check the zero at the end would also hold for a card that never scrolled.
  expect(await scrolled()).toBeGreaterThan(0);
  await app.click('#scr-profile > .back-btn');
  await app.click('[data-app="you"]');
  expect(await scrolled()).toBe(0);
});
