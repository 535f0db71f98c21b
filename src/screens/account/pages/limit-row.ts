/*
 * Builds the row for one limit, metered only when `share` is known and warm at exactly 1.
 */
import { meter } from '../../../chrome/kit/marks';
import { row } from '../../../chrome/kit/rows';
import type { LimitRow } from '../rules/limits';

export const limitRow = ({ share, ...words }: LimitRow): HTMLElement =>
  row({
    ...words,
    meter: share === undefined ? undefined : meter(words.title, share, share === 1 ? 'warm' : undefined),
  });
