import { expect, onTestFinished } from 'vitest';
import { sharedBrowser } from './chromium';
import { type GameOptions, type RunningGame, startGame } from './game';

/** A game that lasts for the running test, and fails it when either frame throws. */
export async function gameForTest(options?: GameOptions): Promise<RunningGame> {
  const game = await startGame({
    browser: await sharedBrowser(),
    luck: expect.getState().currentTestName,
    unpainted: true,
    literal: process.env.NIMBLA_LITERAL === 'true',
    ...options,
  });
  onTestFinished(async () => {
    await game.close();
    expect(game.errors).toEqual([]);
  });
  return game;
}
