/*
 * Links a membership account and then proves that the link is used: the last request to reach
 * /v1/chat must carry a key that starts with sk-sandbox-. The first test goes through the phone in
 * the game page, reads the QR code off its canvas and approves on a sign-in page; the second goes
 * through the companion app and approves directly at the sandbox's maker. Both must see the
 * approval through before they tap or await #link-done and send a text.
 */
import jsQR from 'jsqr';
import { expect, it } from 'vitest';
import { servedAt } from '../sandbox/maker/hosts';
import { sitDown } from './support/player';
import { gameForTest } from './support/vitest';

it('links a newcomer by the QR code, and answers the next text through the service', async () => {
  const { game, player } = await sitDown({ settings: { provider: 'cloud', url: '', tourSeen: true } });
  await player.openApp();
  await player.tapTile('VELLADM');
  await player.choose('Link Patreon');
  await player.tap('#pat-connect');
  await player.until(async () => expect(await game.app.isVisible('#link-code')).toBe(true));

  const { pixels, side } = await game.app.$eval('#link-qr', (canvas: HTMLCanvasElement) => ({
    pixels: [...(canvas.getContext('2d')?.getImageData(0, 0, canvas.width, canvas.height).data ?? [])],
    side: canvas.width,
  }));
  // Only plain data can leave $eval, so the pixels cross as an ordinary array, four numbers to a
  // pixel, and become the clamped array that jsQR takes here. When jsQR finds no code it returns
  // null, which then shows as a mismatch below instead of a TypeError.
  const scanned = jsQR(Uint8ClampedArray.from(pixels), side, side)?.data ?? '';
  expect(scanned).toBe(`https://ai.nimbla.example/link?code=${await game.app.innerText('#link-code')}`);
  const signInPage = await game.page.context().newPage();
  await signInPage.goto(servedAt(scanned, game.url));
  await signInPage.click('button');
  await signInPage.getByText('Approved').waitFor();
  await signInPage.close();

  await player.tap('#link-done');
  await player.back();
  await player.tapTile('VELLADM');
  await player.say('Hello');
  await player.waitForAnswer();
  expect((await game.maker.requests('/v1/chat')).at(-1)?.key).toMatch(/^sk-sandbox-/);
});

it('links a newcomer from the phone app, and answers the next text through the service', async () => {
  const game = await gameForTest({
    fakeClock: true,
    settings: { provider: 'cloud', url: '', playerName: 'Robin', tourSeen: true, textFirst: false },
  });
  const { app, handset } = await game.companion({ stored: { hc_enter_sends: '1' } });
  await app.evaluate("HalcyraNav('patreon')");
  await app.click('#pat-connect');
  await app.waitForSelector('#link-code');
  await game.maker.approve();
  await app.waitForSelector('#link-done');

  // Talk opens only once a snapshot has told the phone that the game has an AI.
  await app.waitForFunction('HalcyraPhone.aiReady()');
  await app.evaluate("HalcyraNav('halcyra')");
  await app.fill('#chat-input', 'Hello');
  await app.press('#chat-input', 'Enter');
  // The clock is fake, so a poll that only waited would leave the game's timers standing. A second
  // is run off before the bubbles are counted.
  const answers = () =>
    game.clock.runFor(1000).then(() => app.locator('#messages-area .them .bubble').count());
  await expect.poll(answers).toBeGreaterThan(0);
  const key = await handset.vault('key');
  expect([key, (await game.maker.requests('/v1/chat')).at(-1)?.key]).toEqual([
    expect.stringMatching(/^sk-sandbox-/),
    key,
  ]);
});
