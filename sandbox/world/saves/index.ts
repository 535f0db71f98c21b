/*
 * Maps the short name that a world stores to its save data.
 */
import { HOLT_SAVE } from './holt';
import { PARK_SAVE } from './park';

export const SAVES = { park: PARK_SAVE, holt: HOLT_SAVE };

export type SaveName = keyof typeof SAVES;

export const SAVE_NAMES = Object.keys(SAVES) as SaveName[];
