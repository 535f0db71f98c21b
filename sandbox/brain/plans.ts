/*
 * Books the plans that people agree on by text, lists them for the screens and the prompts, and
 * calls them off. Every list starts at `plansOn`, which takes the town's plans for a day and works
 * out their status from the clock and from the save's list of called-off ids. Calling off adds an
 * id to that list and leaves the plan itself where it is. `spot` ties it together: it gathers the
 * exchange, has `agreementIn` judge it, drops the old plan, books the new one, and then updates
 * the town, the save and the screens.
 */
import { convKey } from '../../src/conversations/pair';
import { textsOf } from '../../src/conversations/texts';
import type { PlansBrain, PlanTalk } from '../../src/core/brain/modules';
import { isOn } from '../../src/core/records/settings-record';
import { isDate, type Meeting } from '../ai/character/invitations';
import { plainOf, withoutHello } from '../ai/character/words';
import { worldChanged } from '../game/game';
import { gamePage } from '../host/game-page';
import { type Moment, momentAt, timeText } from '../world/calendar';
import { PLACES, type Site } from '../world/places';
import { type Plan, plansOf } from '../world/plans';
import { everyone, homeOf, now, partnerOf } from '../world/world';
import { agreementIn, type Exchange } from './agreement';
import { settings } from './settings/record';
import { plansChanged } from './social/visits';
import { keep, kept, town, zoiOf } from './surroundings';
import { clockLabel, lines } from './words';

declare module '../../src/core/host-env' {
  interface SaveState {
    /** The ids of the plans that were called off. */
    hcCalledOff?: string[];
  }
}

const WEEK_DAYS = 7;
const TEXTS_BEFORE = 8;

interface PlanNow extends Plan {
  status: 'agreed' | 'done' | 'cancelled';
  place: string;
  when: Moment;
}

/**
 * Status is worked out afresh at each call. A plan that ends this very minute is already done, and
 * a called-off plan stays cancelled even after its time has passed.
 */
function plansOn(owner: string, day: number): PlanNow[] {
  return plansOf(town(), Number(owner), day).map((plan) => {
    const standing = plan.end > town().minute ? 'agreed' : 'done';
    const status = kept().hcCalledOff?.includes(plan.id) ? 'cancelled' : standing;
    return { ...plan, status, place: plan.site.name, when: momentAt(plan.start) };
  });
}

/**
 * Today and the six days after it. Cancelled plans are still in the result, so each caller has to
 * decide about them.
 */
function weekAhead(owner: string): PlanNow[] {
  const { day } = now(town());
  return Array.from({ length: WEEK_DAYS }, (_, ahead) => plansOn(owner, day + ahead))
    .flat()
    .filter(({ status }) => status !== 'done');
}

const agreed = (owner: string): PlanNow[] => weekAhead(owner).filter(({ status }) => status === 'agreed');

/**
 * Ids are text on this side and numbers in the town, hence the conversion before they are
 * compared.
 */
const shared = (owner: string, other: string): PlanNow[] =>
  weekAhead(owner).filter(({ partner }) => partner.id === Number(other));

const areCouple = (owner: string, other: string): boolean =>
  partnerOf(town(), Number(owner))?.id === Number(other);

/** The newest texts, those that led up to them, and what the two have planned. Hellos are left out, as for the answer. */
function exchangeOf({ owner, other, lines: newest, names }: PlanTalk): Exchange {
  const { day } = now(town());
  const chat = textsOf(kept().convos?.[convKey(owner, other)]?.msgs ?? []).filter((text) => text.day === day);
  // The newest texts are taken to be the last of the chat. With twelve texts today and two of them
  // newest, this keeps the third to the tenth. With no newest texts, nothing is left.
  const earlier = chat.slice(0, -newest.length).slice(-TEXTS_BEFORE);
  // The greeting names the person written to, so the name passed on is that of the other side, not
  // of the writer.
  const heard = (text: string, by: string) => withoutHello(text, names[by === owner ? other : owner] ?? '');
  const said = (by: string) => newest.flatMap(({ who, text }) => (who === names[by] ? heard(text, by) : []));
  const those = (wanted: PlanNow['status']) => shared(owner, other).filter(({ status }) => status === wanted);
  // Between two who are not a couple, earlier texts that speak of a date are left out, so that
  // they have no part in what the newest texts agree on.
  return {
    before: earlier
      .map(({ t, from }) => heard(t, from))
      .filter((text) => areCouple(owner, other) || !isDate(plainOf(text))),
    asked: said(owner),
    answered: said(other),
    plans: those('agreed'),
    dropped: those('cancelled'),
  };
}

/**
 * "mine" is the owner's home and "yours" the other's. Without a place the result is undefined, and
 * `spot` falls back on the site that the plan already has.
 */
function siteOf(place: Meeting | undefined, { owner, other }: PlanTalk): Site | undefined {
  if (place === 'mine' || place === 'yours') return homeOf(town(), zoiOf(place === 'mine' ? owner : other));
  return place && PLACES[place];
}

const hourText = (when: Moment): string => timeText(when).replace(/^0/, '');

export const plans = {
  /** The townspeople keep their plans by themselves, so the town has to know who stays away. */
  tick() {
    // With the setting on, nobody stays away; with it off, the played character does. Changes to
    // the save's list make a new array, so the town goes on with the old one until this has run.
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

  // The week is put together from today onward, so turning it round sets the farthest day first.
  forPerson: (owner, other) =>
    shared(owner, other)
      .filter(({ status }) => status !== 'cancelled')
      .reverse()
      .map(({ id, status, what, place, when }) => ({
        status,
        place,
        title: what,
        when: `${when.day === now(town()).day ? 'Today' : when.weekday} at ${hourText(when)}`,
        plan: { id, status },
      })),

  // Unlike the lists for a day or a person, this one keeps cancelled plans and says "Called off",
  // so that the two can still speak of them.
  line: (owner, other) =>
    lines(
      ...shared(owner, other).map(({ status, what, place, when, partner }) => {
        const day = when.day === now(town()).day ? 'today' : `on ${when.weekday}`;
        const heading = `${status === 'cancelled' ? 'Called off' : 'Plan'} with ${partner.first}`;
        return `${heading}: ${what}, ${day} at ${clockLabel(when)}, ${place}.`;
      }),
    ),

  open: (owner) =>
    agreed(owner).map(({ id, status, start, partner }) => ({
      id,
      status,
      at: start,
      owner,
      with: [String(partner.id)],
    })),

  async spot(talk) {
    const { owner, other } = talk;
    const agreement = agreementIn(exchangeOf(talk), town().minute);
    if (!agreement) return;
    const { old, next, place } = agreement;
    // This has to come before the cancelling below: a date that is turned down must leave the old
    // plan standing.
    if (next && isDate(plainOf(next.what)) && !areCouple(owner, other)) return;
    if (old) plans.cancel(old.id);
    if (next) {
      // The number is the count of plans booked so far, so the first is "booked_0". It stays
      // unique only while nothing is taken out of the list. A number used twice could match an id
      // that was called off earlier.
      const id = `booked_${town().booked.length}`;
      const site = siteOf(place, talk) ?? next.site;
      town().booked.push({ ...next, id, site, people: [Number(owner), Number(other)] });
    }
    // Hands the town its called-off ids before the world is told of the change. The screens come
    // last, when the town and the save both hold the new plan.
    plans.tick();
    worldChanged(gamePage().game);
    keep();
    plansChanged();
  },

  /** `HalcyraCalendar` tells of none of these plans. */
  gameKeys: () => ({}),

  /** The week ahead, for everybody. A standing plan comes round again the week after. */
  clearAll() {
    const state = kept();
    const open = everyone(town()).flatMap(({ id }) => agreed(String(id)));
    // A plan between two townspeople turns up under both of them. The set counts it once, for the
    // save and for the number returned.
    const ids = new Set(open.map(({ id }) => id));
    state.hcCalledOff = [...(state.hcCalledOff ?? []), ...ids];
    keep();
    return ids.size;
  },

  // Looks only through the played character's agreed plans for the week. Any other id gives false
  // and changes nothing, and so does a second call for the same plan.
  cancel(id) {
    const state = kept();
    const isOpen = agreed(String(town().played)).some((plan) => plan.id === id);
    if (isOpen) state.hcCalledOff = [...(state.hcCalledOff ?? []), id];
    return isOpen;
  },
} satisfies PlansBrain;
