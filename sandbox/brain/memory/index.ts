import type { Cost, MemoryBrain } from '../../../src/core/brain/memory';
import { cards } from './cards';
import { folding } from './fold';
import { opinions } from './opinions';
import { recall } from './recall';

/** The sizes of each chat's last request. Not worth a place in the save. */
const costs = new Map<string, Cost>();

export const memory = {
  ...cards,
  ...opinions,
  ...recall,
  ...folding,
  noteCost: (key, cost) => void costs.set(key, cost),
  cost: (key) => costs.get(key) ?? null,
} satisfies MemoryBrain;
