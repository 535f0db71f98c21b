import { textOf } from '../words';

/** Gives the next number from 0 up to, not including, 1. */
export type Random = () => number;

const FNV_OFFSET = 0x811c9dc5;
const FNV_PRIME = 16777619;
const MULBERRY_STEP = 0x6d2b79f5;

/** 32-bit FNV-1a, over 16-bit code units rather than bytes. */
function hashOf(seed: unknown): number {
  const text = textOf(seed);
  let hash = FNV_OFFSET;
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), FNV_PRIME);
  return hash >>> 0;
}

/** A mulberry32 generator: the same seed gives the same numbers, so one reply always has one shape. */
export function seededRnd(seed?: string | number | null): Random {
  let state = hashOf(seed);
  return () => {
    state = (state + MULBERRY_STEP) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** One fixed roll for a seed, from 0 to 0.999. */
export const unitOf = (seed?: string | null): number => (hashOf(seed) % 1000) / 1000;

/** The element that a draw falls on. The list must not be empty. */
export const pickOf = <T>(list: readonly T[], draw: number): T =>
  list[Math.min(list.length - 1, Math.floor(draw * list.length))] as T;
