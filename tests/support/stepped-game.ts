// A game whose clock moves only while a test waits for something, so a slow machine changes no timing.
import { expect } from 'vitest';
import { FREE_SLOT } from '../../sandbox/game/smartphone';
import type { GameOptions, RunningGame } from './game';
import { gameForTest } from './vitest';

export const NOTHING = [0, 0, 0, 0];
export const TILE_BOX = [1732, 520, 64, 89];
const PANEL_BOX = [1464, 138, 374, 780];
export const ON_ICON = [FREE_SLOT[0] + 28, FREE_SLOT[1] + 28] as const;

const STEP_MS = 200;
const PATIENCE = { interval: 1 };
/** By then the app has done its first reads of the game. */
const SETTLED_MS = 8000;

/** A player who has set everything up. */
export async function play(options?: GameOptions): Promise<RunningGame> {
  const settings = {
    tourSeen: true,
    playerName: 'Sam',
    provider: 'own',
    url: 'http://127.0.0.1:9/v1',
    model: 'm',
  } as const;
  const game = await gameForTest({ settings, fakeClock: 'stopped', ...options });
  await game.clock.runFor(SETTLED_MS);
  return game;
}

export async function restart(game: RunningGame): Promise<void> {
  await game.reload();
  await game.clock.runFor(SETTLED_MS);
}

/** Lets the game run, a step at a time, until the reading is as expected. */
export const eventually = <T>(game: RunningGame, read: () => Promise<T>) =>
  expect.poll(() => game.clock.runFor(STEP_MS).then(() => read()), PATIENCE);

/** Waits until the game draws the view, and gives it clicks, in exactly this box. */
export const viewBecomes = (game: RunningGame, box: number[]) =>
  eventually(game, async () => (await game.sandbox.view()).rect).toEqual(box);

export const phoneBecomes = (game: RunningGame, where: 'out' | 'away') =>
  eventually(game, game.sandbox.phone).toEqual({ onScreen: where === 'out', sliding: false });

export async function panelStandsAlone(game: RunningGame): Promise<void> {
  await viewBecomes(game, PANEL_BOX);
  await phoneBecomes(game, 'away');
  // Once a second look has begun, the app knows it too.
  const looks = async () => (await game.sandbox.commands('ui.list_windows')).length;
  const soFar = await looks();
  await eventually(game, looks).toBeGreaterThan(soFar + 1);
}

export async function iconShows(game: RunningGame): Promise<void> {
  await game.sandbox.phoneOut();
  await viewBecomes(game, TILE_BOX);
}

export const screenBecomes = (game: RunningGame, name: string) =>
  eventually(game, () =>
    game.app.locator('.screen:visible').evaluateAll((all) => all.map(({ id }) => id)),
  ).toEqual([`scr-${name}`]);

export async function openApp(game: RunningGame): Promise<void> {
  await iconShows(game);
  await game.page.mouse.click(...ON_ICON);
  await panelStandsAlone(game);
}
