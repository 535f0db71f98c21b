/** Probes of the plans that Ruza make. */
import { route } from '../../../chrome/screens';
import { firstName } from '../../../conversations/names';
import { services } from '../../../core/services';
import { clock, ownerFirst, session } from '../../../core/session';
import { view } from '../../../core/view';
import { calendarChangedAt, liveCalendar } from '../../../screens/today/live-calendar';
import type { Commands, Id } from '../commands/table';
import { pass } from './modules';

/**
 * Shows the played Zoi's plans beside the calendar, and makes, cancels or reads single plans.
 * Calls to the plan module mostly go through `ofPlans`, which throws when the module or the
 * operation is not there; the listing of a day falls back to an empty list instead. Plans are cut
 * down by `outline` before they are answered.
 */
const EVENTS_LISTED = 12;
const NOT_LISTED = ['holiday', 'festival', 'due'];

interface Plan {
  id: string;
  status: string;
  kind?: string;
  what?: string;
  at?: unknown;
  place?: { name?: string };
  owner?: string;
  with?: string[];
  game?: unknown;
  trail?: unknown[];
  sched?: unknown;
}

/**
 * `Answer` is only the caller's word for what comes back; nothing checks it at run time.
 */
const ofPlans = <Answer>(name: string, ...args: unknown[]) =>
  pass<Answer>(services.HalcyraPlans, name, ...args);

/**
 * A plan without a time gets null, and `timeText` is not called for it.
 */
const outline = ({ id, status, kind, what, at, place }: Plan) => ({
  id,
  status,
  kind,
  what,
  at: at ? ofPlans('timeText', at) : null,
  place: place?.name,
});

/**
 * `ahead` counts from the current day: on day 14, 1 asks for day 15. A missing day counts as 0.
 */
const dayOfPlayed = (ahead: number): string[] =>
  (services.HalcyraPlans?.forDay?.(session.ownerId ?? '', (clock.dayNum ?? 0) + ahead) ?? []).map(
    ({ title, when, place }) => `${title} at ${when} ${place}`,
  );

function plans({ trail = 3 }: { trail?: number }) {
  // `live` counts all these events, while the list below leaves out the kinds in `NOT_LISTED` and
  // stops at twelve, so the two numbers may differ.
  const [events, changedAt] = [liveCalendar()?.events ?? [], calendarChangedAt()];
  return {
    day: clock.dayNum,
    hour: clock.hour,
    owner: session.ownerId,
    panel: view.panelOpen,
    screen: route.screen,
    calChangedMsAgo: changedAt ? Date.now() - changedAt : null,
    today: dayOfPlayed(0),
    tomorrow: dayOfPlayed(1),
    live: events.length,
    events: events
      .filter(({ type }) => !NOT_LISTED.includes(type))
      .slice(0, EVENTS_LISTED)
      .map(({ id, name, type, owner, members, site, from, end }) => {
        return { id, name, type, owner, members, site, from, to: services.HalcyraCalendar?.at(end) };
      }),
    list: ofPlans<Plan[]>('list').map((plan) => ({
      ...outline(plan),
      owner: plan.owner,
      with: plan.with,
      last: plan.trail?.slice(-trail),
      sched: plan.sched,
    })),
  };
}

async function planSpot(talk: { other: Id; lines?: unknown[] }) {
  const [owner, other] = [session.ownerId ?? '', String(talk.other)];
  const names = { [owner]: ownerFirst(), [other]: firstName(null, other) };
  const plan = await ofPlans<Plan | null>('spot', {
    madeIn: 'dm',
    owner,
    other,
    lines: talk.lines ?? [],
    names,
  });
  return plan ? outline(plan) : { none: true };
}

export const planCommands: Commands = {
  plans,
  planSpot,
  // The status is looked up again after the cancel, so it shows what the module made of it; it is
  // undefined when the plan is no longer in the list.
  planCancel({ id }: { id: string }) {
    ofPlans('cancel', id, 'a test');
    return { status: ofPlans<Plan[]>('list').find((plan) => plan.id === id)?.status };
  },
  planRead: ({ zoi }: { zoi: Id }) =>
    ofPlans<Plan[]>('open', String(zoi)).map((plan) => ({
      ...outline(plan),
      game: plan.game,
      trail: plan.trail?.slice(-8),
    })),
};
