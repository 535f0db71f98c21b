import type { GamePage, Sandbox } from '../globals';

/** From the app's frame: the game around it. Read the world anew each time, since a load replaces it. */
export const gamePage = (): GamePage => (window.parent as Window & typeof globalThis).gamePage;

/** From the app's frame: the game's levers. */
export const gameLevers = (): Sandbox => (window.parent as Window & typeof globalThis).sandbox;
