/**
 * Bounds a number, and turns linear progress into a slowing curve.
 */
export const clamp = (value: number, least: number, most: number): number =>
  Math.max(least, Math.min(most, value));

export const easeOut = (progress: number): number => 1 - (1 - progress) ** 3;
