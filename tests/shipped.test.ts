/** The other journeys run on one bundle of the sandbox and the sources. This one runs on what is shipped. */
import type { Frame } from 'playwright-core';
import { expect, it } from 'vitest';
import { shippedSandbox } from './support/shipped';
import { gameForTest } from './support/vitest';

/**
 * The pause between polls is real time, while each poll winds the game's clock by half a second.
 */
const PATIENCE = { interval: 20 };
const CHAT = '#msgs .bubble';

/**
 * A width above zero means that the image has loaded. A drawing in SVG doesn't count, however well
 * it loads.
 */
const isPortrait = ({ src, naturalWidth }: HTMLImageElement) => naturalWidth > 0 && !src.endsWith('.svg');

/**
 * Compares in lower case, so the capitals in a bubble don't matter. Only the end of the chat is
 * read, as it may hold older texts.
 */
const lastTexts = async (app: Frame, count: number) =>
  (await app.locator(CHAT).allInnerTexts()).slice(-count).map((words) => words.toLowerCase());

it('pairs the shipped phone with the shipped game, and carries texts and a setting both ways', async () => {
  const game = await gameForTest({
    folder: await shippedSandbox(),
    fakeClock: true,
    settings: { playerName: 'Robin', tourSeen: true, textFirst: false },
  });
  const phone = await game.companion({ paired: false, stored: { hc_enter_sends: '1' } });
  const hosts = [game.app, phone.app];
  const eventually = <T>(read: () => Promise<T>) =>
    expect.poll(() => game.clock.runFor(500).then(read), PATIENCE);
  // Looks at the game first and then at the phone. Both must end with the same texts in the same
  // order, whichever side sent them.
  const bothEndWith = async (...texts: string[]) => {
    for (const app of hosts) await eventually(() => lastTexts(app, texts.length)).toEqual(texts);
  };
  // Makes sure that both apps come from the built folders, since the rest would prove little about
  // them otherwise.
  expect(hosts.map((app) => new URL(app.url()).pathname)).toEqual([
    '/dist/game/index.html',
    '/dist/phone/index.html',
  ]);

  await game.openApp();
  await game.app.click('.hub2-tile[data-app="settings"]');
  await game.app.click('#set-phoneapp-row');
  await game.app.fill('#pa-code', await phone.code());
  await game.app.click('#pa-link');
  await eventually(() => phone.app.innerText('#hub-name')).toBe('Mina Park');

  // Leaves the pairing page for the settings, where the appearance row is. After the theme is
  // chosen it takes two such clicks to reach the hub.
  await game.app.click('#game-x');
  await game.app.click('#set-appearance-row');
  await game.app.click('[data-theme="dark"]');
  await eventually(() => phone.app.locator('html.hc-dark').count()).toBe(1);
  await game.app.click('#game-x');
  await game.app.click('#game-x');

  for (const app of hosts) {
    await app.click('.hub2-tile[data-app="list"]');
    // The row is made anew when its portrait comes, so the tap waits for that.
    const row = app.locator('#thread-list .row', { hasText: 'Jun Park' });
    // The row is looked up afresh at each poll, so one that is replaced meanwhile does no harm.
    await eventually(() => row.locator('img').evaluate(isPortrait)).toBe(true);
    await row.click();
  }
  // Both answers are lined up at once and used in order: 'soup' for the text from the phone, 'at
  // seven' for the one from the game.
  await game.ai.next({ texts: ['soup'] }, { texts: ['at seven'] });
  await phone.app.fill('#msg-input', 'What is for dinner?');
  await phone.app.press('#msg-input', 'Enter');
  await bothEndWith('what is for dinner?', 'soup');

  await game.app.fill('#msg-input', 'When?');
  await game.app.press('#msg-input', 'Enter');
  await bothEndWith('soup', 'when?', 'at seven');
  // Read last, so that the log of each app covers the whole journey.
  for (const app of hosts) expect(await app.evaluate('HalcyraLog.text()')).not.toContain(' ERROR ');
});
