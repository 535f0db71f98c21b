/*
 * Answers commands about whom the player controls and what that Zoi is doing, with the head of the
 * interaction queue counting as the one that plays.
 */
import { playedZoi } from '../../world/world';
import { type Game, worldChanged } from '../game';
import { bare, type Commands, ok, okAsText, refused, zoiFor } from './answers';

export function possess(game: Game, id: number | null): void {
  game.world.played = id;
  // The queue belongs to whoever was played before, so it must not pass to the new id.
  game.interactions = [];
  worldChanged(game);
}

function current({ world, interactions }: Game) {
  // A queued interaction outranks driving, which is reported only when the queue is empty.
  const bag = interactions[0] ?? (playedZoi(world)?.inCar ? 'Vehicle_Driver_Idle' : '');
  return { interaction_bag_id: bag, playing: bag !== '' };
}

export const PLAY_COMMANDS: Commands = {
  'entity.get_possessed': ({ world }) => bare({ entity_id: world.played ?? -1 }),

  'entity.possess'(game, { entity_id }) {
    const zoi = zoiFor(game, entity_id);
    if (zoi.dead || zoi.fixture) return refused(`Cannot possess ${zoi.id}`);
    possess(game, zoi.id);
    return ok();
  },

  'interaction.get_current': (game) => okAsText(current(game)),

  'interaction.get_queue': (game) =>
    ok({ current: current(game), queue_count: Math.max(0, game.interactions.length - 1) }),

  /** Wipes the whole queue. */
  'interaction.cancel'(game) {
    game.interactions = [];
    game.signals.changed.emit();
    return ok();
  },
};
