/** The strip's order. */
export const WEEK_DAYS = ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Sunday'];

export const shortName = (weekday: string): string => weekday.slice(0, 3);

/** The place of the game's weekday in the strip; -1 while it is unknown. */
export const stripIndex = (weekday: string): number =>
  WEEK_DAYS.findIndex((name) => shortName(name).toLowerCase() === shortName(weekday).toLowerCase());
