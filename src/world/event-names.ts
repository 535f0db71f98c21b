const EVENT_NAMES = new Map([
  ['YearEndCelebration', 'Year-end celebration'],
  ['NewYear', "New Year's Day"],
  ['NewYears', "New Year's Day"],
  ['NewYearsDay', "New Year's Day"],
  ['NewYearsEve', "New Year's Eve"],
  ['Halloween', 'Halloween'],
  ['Christmas', 'Christmas'],
  ['ChristmasEve', 'Christmas Eve'],
  ['Valentines', "Valentine's Day"],
  ['ValentinesDay', "Valentine's Day"],
  ['Thanksgiving', 'Thanksgiving'],
  ['Easter', 'Easter'],
  ['MothersDay', "Mother's Day"],
  ['FathersDay', "Father's Day"],
]);

const TABLE_PREFIX = /^(?:CalendarEvent|Calendar|Event)[_ ]/i;
const BETWEEN_WORDS = /[\s_-]+|(?<=[a-z0-9])(?=[A-Z])|(?<=[A-Z])(?=[A-Z][a-z])/g;

/** The game's id of an event as words: "CalendarEvent_BirthdayParty" is a "Birthday party". */
export function readableEvent(given: string | null | undefined): string {
  const id = (given ?? '').trim();
  const words = id.replace(TABLE_PREFIX, '').replace(BETWEEN_WORDS, ' ').trim();
  return EVENT_NAMES.get(id) ?? words.charAt(0).toUpperCase() + words.slice(1).toLowerCase();
}

/** What an event's id and its readable name have in common. */
export const holidayKey = (name: string): string => name.toLowerCase().replace(/[^a-z0-9]/g, '');
