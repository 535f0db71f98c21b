import type { CommandName, ParamsOf, PayloadOf } from '../../../src/core/commands';
import { findZoi, type Zoi } from '../../world/world';
import type { Game } from '../game';

/** The envelope in which the game answers. */
interface Reply<Payload> {
  success?: boolean;
  message?: string;
  data?: Payload;
}

/**
 * A command gives the game's answer, in an envelope or bare. What it throws reaches the mod as a rejection.
 * One that is left out is refused as unknown.
 */
export type Commands = {
  [Name in CommandName]?: (game: Game, params: ParamsOf<Name>) => Reply<PayloadOf<Name>>;
};

// `NoInfer` takes the payload's type from the command being answered, so that a misspelt field is an error.

export const ok = <Payload>(data?: NoInfer<Payload>): Reply<Payload> => ({ success: true, data });

/** Some answers come as JSON text in `message`, with the game's own wrong escape for an apostrophe. */
export const okAsText = <Payload>(data: NoInfer<Payload>): Reply<Payload> => ({
  success: true,
  message: JSON.stringify(data).replaceAll("'", "\\'"),
});

/** Some answers have their fields at the top, with no `data` around them. */
export const bare = <Payload>(fields: NoInfer<Payload> & Reply<Payload>): Reply<Payload> => fields;

export const refused = (message: string): Reply<never> => ({ success: false, message });

export const isRefused = (answer: unknown): boolean => (answer as { success?: boolean }).success === false;

/** The Zoi that a command names, or the played one where it names nobody. */
export function zoiFor({ world }: Game, id: unknown = world.played): Zoi {
  const zoi = findZoi(world, id);
  if (!zoi) throw new Error(`Entity not found: ${id}`);
  return zoi;
}

export const names = (zoi: Zoi) => ({ first_name: zoi.first, last_name: zoi.last });
