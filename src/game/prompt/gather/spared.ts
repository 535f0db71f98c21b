import { orElse } from '../../../core/async';
import type { Later } from '../../../core/brain/later';
import { withinPlay } from '../../../core/clock';

const READ_WITHIN_MS = 60_000;

/** What a reply can do without: a read that fails, or that never ends, gives `fallback`. */
export const spared = <T>(read: () => Later<T | null | undefined>, fallback: T): Promise<T> =>
  withinPlay(READ_WITHIN_MS, orElse(read, fallback), () => fallback);
