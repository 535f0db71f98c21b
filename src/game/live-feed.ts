import { msSince } from '../core/basics/numbers';
import { IN_GAME } from '../core/host-env';
import { log } from '../core/log';
import { services } from '../core/services';

const NOTICE_GAP_MS = 60_000;

/** The reader of the file in which the mod's Lua half reports; it saves asking the game. Null without one. */
export const liveFeed = () => services.HalcyraLiveFeed?.live ?? null;

export function openLiveFeed(): void {
  const module = services.HalcyraLiveFeed;
  if (!IN_GAME || !module) return;
  let noticedAt = -Infinity;
  module.live = module.create({
    onChange(inUse) {
      if (msSince(noticedAt) < NOTICE_GAP_MS) return;
      noticedAt = Date.now();
      log.info('phone', inUse ? 'Lua report file in use' : 'Lua report file not in use: asking the game');
    },
  });
}
