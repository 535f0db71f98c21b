/*
 * Answers questions about time, weather, places and holidays without changing the game. Moments,
 * sites and visitors are worked out from the current world, while holidays come from a fixed list.
 * A caller gets a holiday's name in two steps: the CalendarEvent table gives a text key, and
 * l10n.get turns that key into the title.
 */
import type { CalendarEventRow } from '../../../src/core/commands/town';
import { HOLIDAYS, SEASON_DAYS } from '../../world/calendar';
import { activityOf } from '../../world/routine';
import { living, now, sites } from '../../world/world';
import type { Game } from '../game';
import { type Commands, ok, okAsText, refused, zoiFor } from './answers';

/**
 * Table and lookup must build the key alike, or no title would be found.
 */
const nameKey = (id: string): string => `CalendarEvent_${id}_Name`;

const pace = ({ paused }: Game) => ({ paused, time_scale: paused ? 0 : 1 });

export const TOWN_COMMANDS: Commands = {
  'environment.get_state'(game) {
    const moment = now(game.world);
    return ok({
      hour: moment.hour,
      minute: moment.minute,
      day: moment.day,
      day_of_week: moment.weekday,
      weather: moment.weather,
      season: moment.season,
      season_length: SEASON_DAYS,
      temperature: moment.temperature,
      is_night_time: moment.night,
      calendar_event: moment.holiday?.id ?? '',
      ...pace(game),
    });
  },

  'environment.get_time': (game) => ok(pace(game)),

  'world.get_loaded_sites': ({ world }) =>
    okAsText({ sites: sites(world).map(({ id, name }) => ({ id, l10n: name })) }),

  'site.get_visitors'(game) {
    const { site } = activityOf(game.world, zoiFor(game));
    // Visitors are not stored but derived from the activity of each living Zoi, and the played Zoi
    // is not left out.
    const there = living(game.world).filter((zoi) => activityOf(game.world, zoi).site.id === site.id);
    return ok({ site_id: site.id, visitors: there.map(({ id }) => ({ entity_id: id })) });
  },

  'data.table_get_all'(_, { alias }) {
    if (alias !== 'CalendarEvent') return refused(`No such table: ${alias}`);
    return ok(
      HOLIDAYS.map(
        ({ id, season, weekday }): CalendarEventRow => ({
          iD: id,
          calendarEventNameTextId: nameKey(id),
          calendarEventType: 'Holiday',
          calendarEventSchedules: [{ dayOfWeek: weekday }],
          seasonTypes: [season],
        }),
      ),
    );
  },

  'l10n.get'(_, { keys }) {
    // An unknown key gets the placeholder text, so the other keys are still answered.
    const text = (key: string) => HOLIDAYS.find(({ id }) => nameKey(id) === key)?.title ?? '<MISSING STRING>';
    const asked: string[] = JSON.parse(keys);
    return ok(Object.fromEntries(asked.map((key) => [key, text(key)])));
  },
};
