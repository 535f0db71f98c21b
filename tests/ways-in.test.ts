/*
 * Checks the roads into the app: a tapped banner, the phone's icon and the game's own interaction.
 * Each test starts from `play()`, whose clock stands still, so progress comes from the waiting
 * helpers, which step the clock until the view's box, the visible screen or the game's records are
 * as expected.
 */
import { describe, expect, it } from 'vitest';
import type { Target } from '../src/chrome/frame';
import type { Services } from '../src/core/services';
import { CAST, type RunningGame } from './support/game';
import {
  eventually,
  iconShows,
  NOTHING,
  ON_ICON,
  openApp,
  panelStandsAlone,
  play,
  restart,
  screenBecomes,
  TILE_BOX,
  viewBecomes,
} from './support/stepped-game';

const BANNER_BOX = [746, -10, 428, 158];

/**
 * Waits until the app has asked the game for its contacts before notifying. The target is passed
 * as an argument because the inner function runs in the app's frame and can't see this scope.
 */
async function banner(game: RunningGame, target: Target): Promise<void> {
  await eventually(game, () => game.sandbox.commands('contacts.get_all')).not.toEqual([]);
  await game.app.evaluate((target) => {
    const request = { key: 'dm', app: 'dms', title: 'Sora', text: 'come over!', target };
    (globalThis as Partial<Services>).HalcyraPhone?.notify(request);
  }, target);
}

const FRIEND = { app: 'dms', id: String(CAST.bestFriend), zoi: String(CAST.played) } as const;

describe('a tapped banner', () => {
  it('takes out a phone that was never measured, and Back walks out the usual way', async () => {
    const game = await play();
    await banner(game, FRIEND);
    await viewBecomes(game, BANNER_BOX);
    await game.app.click('#banner');
    await panelStandsAlone(game);
    // Each click on `#game-x` goes back one screen; the one on the hub shuts the panel, which
    // leaves the tile.
    for (const screen of ['thread', 'list', 'hub']) {
      await screenBecomes(game, screen);
      await game.app.click('#game-x');
    }
    await viewBecomes(game, TILE_BOX);
  });

  // The spouse is played when the banner comes, so the tap has to bring back `CAST.played`, the
  // `zoi` in `FRIEND`. No `ui.click` may be sent on the way.
  it('opens the panel alone where the phone stood before a restart, as the Zoi it was for', async () => {
    const game = await play();
    await iconShows(game);
    await game.sandbox.play(CAST.spouse);
    await restart(game);
    await banner(game, FRIEND);
    await game.app.click('#banner');
    await panelStandsAlone(game);
    await screenBecomes(game, 'thread');
    expect([await game.sandbox.played(), await game.sandbox.commands('ui.click')]).toEqual([CAST.played, []]);
  });

  it('goes forward inside the open panel', async () => {
    const game = await play();
    await openApp(game);
    await banner(game, FRIEND);
    await game.app.click('#banner');
    await screenBecomes(game, 'thread');
    await game.app.click('#game-x');
    // Back skips the list here, because the thread was opened over the hub.
    await screenBecomes(game, 'hub');
  });
});

it('a car closes the app and keeps it closed on every road, with its chats unread', async () => {
  const game = await play();
  const refusal = 'Nimbla stays closed while your Zoi is in a car.';
  await openApp(game);
  await game.sandbox.putInCar(CAST.played);
  await viewBecomes(game, NOTHING);

  await banner(game, FRIEND);
  await game.app.click('#banner');
  await iconShows(game);
  await game.page.mouse.click(...ON_ICON);
  await banner(game, FRIEND);
  await game.app.click('#banner');
  // One toast for the car shutting the app, then one refusal for each of three tries: banner,
  // icon, banner.
  await eventually(game, game.sandbox.toasts).toEqual([
    "Nimbla doesn't allow texting and driving ;)",
    refusal,
    refusal,
    refusal,
  ]);
  expect(await game.app.getAttribute('#scr-thread', 'class')).toContain('hidden');

  await game.sandbox.play(CAST.spouse);
  await eventually(game, () => game.app.textContent('#scr-hub')).not.toContain('Mina Park');
  await openApp(game);
});

it('the Smartphone menu opens the app, and closing the app ends the interaction', async () => {
  const game = await play();
  await game.sandbox.startInteraction();
  await panelStandsAlone(game);
  await screenBecomes(game, 'hub');
  // The watch must have seen the panel open.
  await game.sandbox.clearCommands();
  // The log was just emptied, so an entry here is a look made after the panel opened.
  await eventually(game, () => game.sandbox.commands('interaction.get_current')).not.toEqual([]);
  await game.app.click('#game-x');
  await eventually(game, game.sandbox.interactions).toEqual([]);
});
