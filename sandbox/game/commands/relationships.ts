/*
 * Reports and sets the bonds between Zois, where a tie has a direction: reads look from owner to
 * target, while a write sets both directions and then saves the world.
 */
import type { Relationship } from '../../../src/core/commands/relationships';
import { BOND_KINDS, isFamily, type Tie } from '../../world/ties';
import { acquaintances, setBond, tieBetween } from '../../world/world';
import { worldChanged } from '../game';
import { type Commands, names, ok, refused, zoiFor } from './answers';

const stats = ({ values }: Tie) =>
  Object.fromEntries(BOND_KINDS.map((kind) => [kind, { value: values[kind] }]));

export const RELATIONSHIP_COMMANDS: Commands = {
  'relationships.list'(game, { owner_id }) {
    const relationships = acquaintances(game.world, zoiFor(game, owner_id).id).map(
      ({ zoi, tie }): Relationship => ({
        target_id: zoi.id,
        ...names(zoi),
        is_family: isFamily(tie),
        stats: stats(tie),
      }),
    );
    return ok({ relationships });
  },

  'relationships.get_value_between': (game, { owner_id, target_id }) =>
    ok({ stats: stats(tieBetween(game.world, zoiFor(game, owner_id).id, zoiFor(game, target_id).id)) }),

  /** The game writes the one value to both sides of the pair. */
  'relationships.set_value_between'(game, { owner_id, target_id, relationship_id, Value }) {
    const [a, b] = [zoiFor(game, owner_id).id, zoiFor(game, target_id).id];
    const kind = BOND_KINDS.find((known) => known === relationship_id);
    // NaN passes the typeof test and needs its own. Refusing before the first write leaves both
    // sides as they were.
    if (!kind || typeof Value !== 'number' || Number.isNaN(Value)) return refused('Set 0 stats');
    setBond(game.world, a, b, kind, Value);
    // setBond reaches one direction only, so without this second call the target would keep its
    // old value towards the owner.
    setBond(game.world, b, a, kind, Value);
    worldChanged(game);
    // Counts the kind that was set, not the two writes.
    return ok({ stats_set: 1 });
  },
};
