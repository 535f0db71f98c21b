import type { Params } from '../../../src/core/host-env';
import { findZoi, type Zoi } from '../../world/world';
import type { Game } from '../game';

/** A command gives the game's answer, envelope and all. What it throws reaches the mod as a rejection. */
export type Commands = Record<string, (game: Game, params: Params) => object>;

export const ok = (data?: unknown) => ({ success: true, data });

/** Some answers come as JSON text in `message`, with the game's own wrong escape for an apostrophe. */
export const okAsText = (data: unknown) => ({
  success: true,
  message: JSON.stringify(data).replaceAll("'", "\\'"),
});

export const refused = (message: string) => ({ success: false, message });

export const isRefused = (answer: unknown): boolean => (answer as { success?: boolean }).success === false;

/** The Zoi that a command names, or the played one where it names nobody. */
export function zoiFor({ world }: Game, id: unknown = world.played): Zoi {
  const zoi = findZoi(world, id);
  if (!zoi) throw new Error(`Entity not found: ${id}`);
  return zoi;
}

export const names = (zoi: Zoi) => ({ first_name: zoi.first, last_name: zoi.last });
