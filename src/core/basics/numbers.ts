export const clamp = (value: number, least: number, most: number): number =>
  Math.max(least, Math.min(most, value));

export const DAY_MINUTES = 1440;

/** The real time since `mark`. One that lies ahead, the clock having been set back, holds nothing up. */
export function msSince(mark: number, now = Date.now()): number {
  return now < mark ? Infinity : now - mark;
}
