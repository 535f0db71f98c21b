import type { Game } from './game/game';
import type { GameLevers } from './game/levers';
import type { Section } from './page/drawer/controls';

/** The global `sandbox` of the game's page. Whoever adds a lever to it adds its type with `declare module`. */
export interface Sandbox extends GameLevers {
  /** Forgets every save and setting, and starts again. */
  reset(): void;
}

/** What the game's page offers the scripts in the app's frame. */
export interface GamePage {
  game: Game;
  execute(command: string, params: Record<string, unknown>): Promise<unknown>;
  /** Adds a group of controls to the drawer of levers, or replaces the one with the same title. */
  addSection(section: Section): void;
}

declare global {
  var sandbox: Sandbox;
  var gamePage: GamePage;
  /** Left by a test: pulls levers before the app's frame loads. */
  var beforeApp: ((levers: Sandbox) => void) | undefined;
}
