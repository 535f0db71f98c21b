import { WEEKDAYS } from '../../core/basics/text';

/** The strip's order: Monday first. */
export const WEEK_DAYS = [...WEEKDAYS.slice(1), ...WEEKDAYS.slice(0, 1)];

export const shortName = (weekday: string): string => weekday.slice(0, 3);

/** The place of the game's weekday in the strip; -1 while it is unknown. */
export const stripIndex = (weekday: string): number =>
  WEEK_DAYS.findIndex((name) => shortName(name).toLowerCase() === shortName(weekday).toLowerCase());
