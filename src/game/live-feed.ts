import { within } from '../core/async';
import { msSince } from '../core/basics/numbers';
import type { LiveFeed } from '../core/brain/mod/live-feed';
import { IN_GAME } from '../core/host-env';
import { log } from '../core/log';
import { services } from '../core/services';

const NOTICE_GAP_MS = 60_000;
const READ_WITHIN_MS = 2000;

/** The reader of the file in which the mod's Lua half reports. It saves asking the game. */
const liveFeed = () => services.HalcyraLiveFeed?.live;

export const hasFeed = (): boolean => Boolean(liveFeed());

/** What the report file says now. Null when it says nothing in time, so that the game has to be asked. */
export async function askFeed<T>(question: (feed: LiveFeed) => T): Promise<T | null> {
  const feed = liveFeed();
  if (!feed) return null;
  const read = async () => {
    await feed.read();
    return question(feed);
  };
  return within<T | null>(READ_WITHIN_MS, read(), null);
}

export function openLiveFeed(): void {
  const module = services.HalcyraLiveFeed;
  if (!IN_GAME || !module) return;
  let noticedAt = -Infinity;
  module.live = module.create?.({
    onChange(inUse) {
      if (msSince(noticedAt) < NOTICE_GAP_MS) return;
      noticedAt = Date.now();
      log.info('phone', inUse ? 'Lua report file in use' : 'Lua report file not in use: asking the game');
    },
  });
}
