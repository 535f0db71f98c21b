import jsQR from 'jsqr';
import { expect, it } from 'vitest';
import { servedAt } from '../sandbox/maker/hosts';
import { sitDown } from './support/player';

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
