import type { EntityId, NoParams } from './shared';

/** The game is paused when either field says so. */
export interface GameSpeed {
  paused?: boolean;
  time_scale?: number;
}

export interface Environment extends GameSpeed {
  hour?: number;
  minute?: number;
  /** The running day number. */
  day?: number;
  day_of_week?: string;
  weather?: string;
  season?: string;
  season_length?: number;
  temperature?: number;
  is_night_time?: boolean;
  calendar_event?: string;
}

export interface Visitor {
  entity_id?: EntityId;
}

export interface CalendarEventRow {
  /** The event's id; `_row_name` stands in where it is missing. */
  iD?: string | number;
  _row_name?: string;
  calendarEventNameTextId?: string;
  calendarEventType?: string;
  calendarEventSchedules?: { dayOfWeek?: string }[];
  seasonTypes?: string[];
}

/** Only the fields of the table that was asked for are there. */
interface TableRow {
  /** "InteractionBag", in either spelling. */
  interactionBagTags?: string[];
  InteractionBagTags?: string[];
  /** "Buff". */
  buffBasicInfo?: { tags?: string[] }[];
  /** "SocialEventTemplate". */
  durationHour?: number;
}

/** The time, the places and the game's data tables. */
export interface TownCommands {
  'environment.get_state': { params: NoParams; answer: Environment };
  'environment.get_time': { params: NoParams; answer: GameSpeed };
  /** `l10n` is the site's name in the game's language. */
  'world.get_loaded_sites': { params: NoParams; answer: { sites?: { id?: string; l10n?: string }[] } };
  /** Where the played Zoi is, and who is there. */
  'site.get_visitors': { params: NoParams; answer: { site_id?: string; visitors?: Visitor[] } };
  'data.table_get': {
    params: { alias: 'InteractionBag' | 'Buff' | 'SocialEventTemplate'; row: string };
    answer: TableRow;
  };
  'data.table_get_all': { params: { alias: 'CalendarEvent' }; answer: CalendarEventRow[] };
  /** `keys` is a list of text ids as JSON text. The answer gives each one's text in the game's language. */
  'l10n.get': { params: { keys: string }; answer: Record<string, string> };
}
