import { msSince } from '../../core/basics/numbers';
import { SHIPPING } from '../../core/build';

const RATE_MS = 60_000;
/** The maker's service allows a key ten starts a minute. Background work leaves three to the player. */
const RATE_ALL = 10;
const RATE_BEHIND = 7;
const MARGIN_MS = 50;

const rate = { on: SHIPPING, startedAt: [] as number[] };

export function resetRate(on: boolean): void {
  rate.on = on;
  rate.startedAt = [];
}

function recentStarts(): number[] {
  rate.startedAt = rate.startedAt.filter((at) => msSince(at) < RATE_MS);
  return rate.startedAt;
}

export function noteStart(): void {
  recentStarts().push(Date.now());
}

/** How long a request to the maker's service must wait to stay under the rate limit. */
export function rateWait(background: boolean): number {
  const starts = recentStarts();
  const inTheWay = starts[starts.length - (background ? RATE_BEHIND : RATE_ALL)];
  return rate.on && inTheWay !== undefined ? RATE_MS + MARGIN_MS - msSince(inTheWay) : 0;
}
