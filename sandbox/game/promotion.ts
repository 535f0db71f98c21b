import { minuteCount } from '../world/calendar';
import { SAVES } from '../world/saves';
import { acquaintances, befall, type Zoi } from '../world/world';
import { type Game, worldChanged } from './game';

export const PROMOTED = 'career.promoted';

/** Game minutes into a save, so that somebody who only watches soon sees the town live. */
const GOOD_NEWS_AFTER = 20;

export const canRise = ({ job, dead }: Zoi): boolean => !dead && job !== undefined && job.rank !== 'Owner';

export function promote(game: Game, { id, job }: Zoi): void {
  if (!job) return;
  befall(game.world, id, { job: { ...job, rank: `Senior ${job.name.toLowerCase()}` } });
  worldChanged(game);
  game.signals.event.emit({ type: 'game_event', event: PROMOTED, params: { entity_id: id } });
}

/** Early in every save, the played Zoi's dearest friend outside the family has good news. */
export function promoteWhenDue(game: Game): void {
  const { world } = game;
  const { day, hour, minute } = SAVES[world.save].start;
  if (world.minute !== minuteCount(day, hour, minute) + GOOD_NEWS_AFTER) return;
  const [dearest] = acquaintances(world, world.played ?? 0)
    .filter(({ zoi, tie }) => canRise(zoi) && !tie.values.Family)
    .sort((a, b) => b.tie.values.Friendship - a.tie.values.Friendship);
  if (dearest) promote(game, dearest.zoi);
}
