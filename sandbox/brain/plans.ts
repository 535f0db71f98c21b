import type { PlansBrain } from '../../src/core/brain/modules';
import { DAY_MINUTES, type Moment, minuteCount, momentAt, timeText } from '../world/calendar';
import { PLACES, type PlaceKey } from '../world/places';
import type { SaveName } from '../world/saves';
import { now, type Zoi } from '../world/world';
import { keep, kept, town, zoiOf } from './surroundings';
import { clockLabel } from './words';

declare module '../../src/core/host-env' {
  interface SaveState {
    /** The ids of the plans that were called off. */
    hcCalledOff?: string[];
  }
}

const WEEK_DAYS = 7;

type Standing = [weekday: Moment['weekday'], hour: number, what: string, at: PlaceKey, a: number, b: number];

/** What two people do together every week, in the order of the day. */
const STANDING: Record<SaveName, Standing[]> = {
  park: [
    ['Monday', 12, 'Lunch', 'cafe', 101, 124],
    ['Tuesday', 16, 'Cover review', 'studio', 101, 112],
    ['Tuesday', 19, 'Karaoke', 'cafe', 101, 103],
    ['Wednesday', 7, 'Morning run', 'park', 101, 9],
    ['Wednesday', 18, 'Band practice', 'school', 105, 122],
    ['Thursday', 18, 'Market dinner', 'pier', 102, 123],
    ['Friday', 19, 'Sunset walk', 'pier', 103, 118],
    ['Saturday', 19, 'Date night', 'pier', 101, 102],
    ['Sunday', 11, 'Tulips', 'park', 101, 106],
  ],
  holt: [
    ['Monday', 8, 'Coffee', 'cafe', 101, 103],
    ['Wednesday', 13, 'Lunch', 'bakery', 102, 106],
    ['Friday', 20, 'Tango', 'pier', 101, 102],
    ['Sunday', 10, 'A long walk', 'park', 101, 104],
  ],
};

interface Plan {
  id: string;
  status: 'agreed' | 'done' | 'cancelled';
  what: string;
  place: string;
  when: Moment;
  partner: Zoi;
}

function plansOn(owner: string, day: number): Plan[] {
  const { save, minute } = town();
  const today = momentAt(day * DAY_MINUTES).weekday;
  return STANDING[save].flatMap(([weekday, hour, what, at, ...pair]): Plan[] => {
    const [other, another] = pair.filter((id) => id !== Number(owner));
    const partner = other !== undefined && another === undefined && zoiOf(other);
    if (weekday !== today || !partner || partner.dead || partner.jailed) return [];
    const id = `${pair.join('_')}@${day}`;
    const start = minuteCount(day, hour, 0);
    const standing = start > minute ? 'agreed' : 'done';
    const status = kept().hcCalledOff?.includes(id) ? 'cancelled' : standing;
    return [{ id, status, what, place: PLACES[at].name, when: momentAt(start), partner }];
  });
}

function weekAhead(owner: string): Plan[] {
  const { day } = now(town());
  return Array.from({ length: WEEK_DAYS }, (_, ahead) => plansOn(owner, day + ahead))
    .flat()
    .filter(({ status }) => status !== 'done');
}

const hourText = (when: Moment): string => timeText(when).replace(/^0/, '');

export const plans = {
  forDay: (owner, day) =>
    plansOn(owner, day)
      .filter(({ status }) => status !== 'cancelled')
      .map(({ id, status, what, place, when, partner }) => ({
        status,
        title: `${what} with ${partner.first}`,
        place,
        when: hourText(when),
        plan: { id, status },
      })),

  forPerson: (owner, other) =>
    weekAhead(owner)
      .filter(({ partner, status }) => partner.id === Number(other) && status !== 'cancelled')
      .reverse()
      .map(({ id, status, what, place, when }) => ({
        status,
        place,
        title: what,
        when: `${when.day === now(town()).day ? 'Today' : when.weekday} at ${hourText(when)}`,
        plan: { id, status },
      })),

  line(owner, other) {
    const plan = weekAhead(owner).find(({ partner }) => partner.id === Number(other));
    if (!plan) return '';
    const { status, what, place, when, partner } = plan;
    const day = when.day === now(town()).day ? 'today' : `on ${when.weekday}`;
    const heading = `${status === 'cancelled' ? 'Called off' : 'Plan'} with ${partner.first}`;
    return `${heading}: ${what}, ${day} at ${clockLabel(when)}, ${place}.`;
  },

  /** None of these plans is in the game's own calendar. */
  gameKeys: () => ({}),

  /** The week ahead, for everybody. A standing plan comes round again the week after. */
  clearAll() {
    const state = kept();
    const owners = new Set(STANDING[town().save].map(([, , , , owner]) => String(owner)));
    const agreed = [...owners].flatMap(weekAhead).filter(({ status }) => status === 'agreed');
    const ids = new Set(agreed.map(({ id }) => id));
    state.hcCalledOff = [...(state.hcCalledOff ?? []), ...ids];
    keep();
    return ids.size;
  },

  cancel(id) {
    const state = kept();
    const isOpen = weekAhead(String(town().played)).some(
      (plan) => plan.id === id && plan.status === 'agreed',
    );
    if (isOpen) state.hcCalledOff = [...(state.hcCalledOff ?? []), id];
    return isOpen;
  },
} satisfies PlansBrain;
