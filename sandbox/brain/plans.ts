import type { PlansBrain } from '../../src/core/brain/modules';
import { isOn } from '../../src/core/records/settings-record';
import { type Moment, momentAt, timeText } from '../world/calendar';
import { PLACES } from '../world/places';
import { plansOf } from '../world/plans';
import { everyone, now, type Zoi } from '../world/world';
import { settings } from './settings/record';
import { keep, kept, town } from './surroundings';
import { clockLabel } from './words';

declare module '../../src/core/host-env' {
  interface SaveState {
    /** The ids of the plans that were called off. */
    hcCalledOff?: string[];
  }
}

const WEEK_DAYS = 7;

interface PlanNow {
  id: string;
  status: 'agreed' | 'done' | 'cancelled';
  what: string;
  place: string;
  when: Moment;
  partner: Zoi;
}

function plansOn(owner: string, day: number): PlanNow[] {
  return plansOf(town(), Number(owner), day).map(({ id, what, at, partner, start, end }) => {
    const standing = end > town().minute ? 'agreed' : 'done';
    const status = kept().hcCalledOff?.includes(id) ? 'cancelled' : standing;
    return { id, status, what, place: PLACES[at].name, when: momentAt(start), partner };
  });
}

function weekAhead(owner: string): PlanNow[] {
  const { day } = now(town());
  return Array.from({ length: WEEK_DAYS }, (_, ahead) => plansOn(owner, day + ahead))
    .flat()
    .filter(({ status }) => status !== 'done');
}

const hourText = (when: Moment): string => timeText(when).replace(/^0/, '');

export const plans = {
  /** The townspeople keep their plans by themselves, so the town has to know who stays away. */
  tick() {
    const goes = isOn(settings.getCfg(), 'planGo');
    Object.assign(town(), { calledOff: kept().hcCalledOff ?? [], staysAway: goes ? null : town().played });
  },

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
    const agreed = everyone(town())
      .flatMap(({ id }) => weekAhead(String(id)))
      .filter(({ status }) => status === 'agreed');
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
