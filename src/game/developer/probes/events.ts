/** Probes that take the real route of a plan's event, without a plan. */

import { orElse, sleep } from '../../../core/async';
import { DAY_MINUTES } from '../../../core/basics/numbers';
import { gameMinute } from '../../../core/clock';
import { call, callAny } from '../../../core/command';
import { services } from '../../../core/services';
import { clock } from '../../../core/session';
import { eventForm } from '../../autonomy/events/form';
import { eventRows, eventRulesOne, plainSchedule, plansLog } from '../../autonomy/events/instances';
import { customEvents } from '../../autonomy/plans/custom-events';
import { planDeps } from '../../autonomy/plans/setup';
import { type Commands, type Id, refuse } from '../commands/table';
import { pass } from './modules';

const LONGEST_RUN_MS = 3_600_000;
/**
 * Each wait is added to those before it, so the row is read at about 0, 3 and 8 seconds, as the
 * names say.
 */
const READ_BACK_MS = { at0: 0, at3: 3000, at8: 5000 };
const NO_PLACE = { ok: false, why: 'no such place' };

type Step = { who: string; move: string };
type Story = { steps: Step[]; hostTitle?: string; guestTitle?: string };
type Form = Story & { ok: boolean; hours: number; stay?: boolean };
/**
 * `template` names the row that an event is made from, `lines` are the prepared steps for its run,
 * and `slot` is what must be handed back to `release`.
 */
type Rows = { ok: boolean; template: string; slot: unknown; lines: unknown[] };
type Made = { ok: boolean; id?: unknown; hours?: number };
type Cast = { host: Id; guest: Id };

const prepare = async (spec: object) => pass<Rows>(eventRows(), 'prepare', spec);
const release = ({ slot }: Rows) => eventRows()?.release(slot);
const stepWords = (steps: Step[]) => steps.map(({ who, move }) => `${who} ${move}`);

const siteOf = async (place: string, kind: string, what: string) =>
  (await pass<{ site?: unknown } | null>(services.HalcyraPlans, 'placeFor', place, kind, [], what))?.site;

/** `day` counts from today. */
function inMinutes(minutes: number) {
  // Counts from midnight of the current day, so a sum past the day's end rolls over: at 23:50, 20
  // more minutes make 1450, which gives day 1, 0:10.
  const at = (clock.hour ?? 0) * 60 + (clock.minute ?? 0) + minutes;
  return { day: Math.floor(at / DAY_MINUTES), hour: Math.floor((at % DAY_MINUTES) / 60), minute: at % 60 };
}

function eventMaker() {
  const schedule = plainSchedule();
  // The maker and the custom events below are given the same schedule, so `run` can find an event
  // that `make` has just created.
  const maker = schedule && services.HalcyraGameEvent?.create({ rules: eventRulesOne(), call, schedule });
  if (!schedule || !maker) refuse('the event modules are not loaded');
  return {
    make: async (event: object) => pass<Made>(maker, 'make', event),
    ...customEvents(schedule, maker),
  };
}

async function romance(host: string, guest: string): Promise<boolean> {
  const verdict = await orElse(() => planDeps()?.allowed(host, [guest], 'date'), null);
  // A verdict without a kind counts as a date. A missing verdict, a refusal or another kind all
  // come out as false.
  const kind: string = verdict?.kind || 'date';
  return verdict?.ok === true && kind === 'date';
}

interface GameEvent extends Partial<ReturnType<typeof inMinutes>> {
  zoi: Id;
  template?: string;
  site?: unknown;
  minutes?: number;
  place?: string;
  want?: Id[];
  name?: string;
}

async function evGame({ zoi, template = 'Party', minutes, place, want = [], name, ...given }: GameEvent) {
  // With `minutes`, the start is counted from now and any `day`, `hour` and `minute` in the
  // command are ignored; without it they are used as given.
  const { day, hour, minute } = minutes === undefined ? given : inMinutes(minutes);
  // A named place takes precedence over a given `site`, and one that cannot be found ends the
  // command instead of falling back to that site.
  const site = place ? await siteOf(place, 'hangout', place) : given.site;
  if (place && !site) return NO_PLACE;
  const when = { clockDay: clock.dayNum, day, hour, minute };
  return eventMaker().make({
    host: String(zoi),
    template,
    ...when,
    want: want.map(String),
    name,
    site,
    romance,
  });
}

/** Makes the event on prepared rows and starts its run, which outlasts the answer. The rows are freed when it ends or fails. */
async function stage(
  rows: Rows,
  cast: Cast,
  event: object,
  story: Story & { maxMs?: number },
): Promise<Made> {
  const [host, guest, { template, lines }] = [String(cast.host), String(cast.guest), rows];
  let running: unknown;
  try {
    const { make, run } = eventMaker();
    // `event` is spread last, so its fields replace the defaults here, including the list of who
    // is wanted.
    const made = await make({ host, template, want: [guest], steps: lines.length, ...event });
    // Deliberately not awaited: the caller gets its answer while the event is still running, and
    // `running` is kept for the cleanup below.
    if (made.ok) running = run({ id: made.id, host, guest, lines, ...story });
    return made;
  } finally {
    // The rows must stay until the run is over, since the event still uses them. When nothing was
    // started, `running` is undefined and they are freed at once. Callers must therefore not
    // release rows that they have passed in.
    void orElse(() => running, null).then(() => release(rows));
  }
}

async function evStory(
  story: Cast & Story & { name?: string; hours?: number; clock: ReturnType<typeof inMinutes> },
) {
  const { name, steps, hostTitle, guestTitle, hours = 1 } = story;
  const { day, hour, minute } = story.clock;
  // An absolute minute made from the clock in the command, not the game's own: day 2 at 10:30 is 2
  // × 1440 + 630 = 3510, and one hour makes `until` 3570.
  const now = day * DAY_MINUTES + hour * 60 + minute;
  const rows = await prepare({ steps, hostTitle, guestTitle, hours, now, until: now + hours * 60 });
  if (!rows.ok) return rows;
  const made = await stage(
    rows,
    story,
    { clockDay: day, day: 0, hour, minute, name },
    { steps, hostTitle, guestTitle },
  );
  return made.ok ? { ok: true, id: made.id, slot: rows.slot } : made;
}

/** Does a row read back what was just written? */
async function evRowRead({ hours }: { hours?: number }) {
  const now = gameMinute() ?? 0;
  const steps = [{ move: 'Co_Friendship_G04_Start', who: 'guest' }];
  const rows = await prepare({ steps, hostTitle: 'Row A', guestTitle: 'Row B', hours, now, until: now + 5 });
  if (!rows.ok) return rows;
  const read: Record<string, unknown> = {};
  for (const [name, ms] of Object.entries(READ_BACK_MS)) {
    await sleep(ms);
    const row = await callAny('data.table_get', { alias: 'SocialEventTemplate', row: rows.template });
    // A row that is gone and a row without the field both read as null, so compare with `wrote` to
    // see whether the value held.
    read[name] = (row as { durationHour?: number } | null)?.durationHour ?? null;
  }
  // These rows never go through `stage`, so they are freed here by hand.
  release(rows);
  return { wrote: hours, ...read, template: rows.template };
}

interface PlainEvent extends Cast {
  kind?: string;
  what?: string;
  place?: string;
  site?: unknown;
  minutes?: number;
  repeat?: number;
  noEnd?: boolean;
  leans?: unknown;
  more?: Id[];
}

async function evPlain(event: PlainEvent) {
  const {
    kind = 'meal',
    what = 'coffee',
    place = 'Cafe Mar',
    minutes = 20,
    repeat = 0,
    noEnd,
    leans,
    more = [],
  } = event;
  const [host, guest] = [String(event.host), String(event.guest)];
  const busy = await pass<{ ok: boolean; list?: { id: unknown }[] }>(plainSchedule(), 'events', host);
  // Checked before anything is prepared, so a busy host leaves no rows behind. A schedule that
  // cannot answer does not stop the command.
  if (busy.ok && busy.list?.[0])
    return { ok: false, why: `they are already in event ${busy.list[0].id}: one at a time` };

  const plan = { kind, what, owner: host, with: [guest], place: { name: place } };
  const form = await pass<Form>(eventForm(true), 'form', plan, host, guest);
  if (!form.ok) return form;
  const { steps, hostTitle, guestTitle, hours } = form;
  const ending = form.stay ? `stays ${hours} h` : 'ends with its last step';
  plansLog(`evPlain form: ${stepWords(steps).join('; ')}, ${ending}`);

  const now = gameMinute() ?? 0;
  // The rows have to outlive the event: 20 minutes until the start, two hours of event and an hour
  // to spare make 200 minutes from now.
  const until = now + minutes + hours * 60 + 60;
  const open = noEnd ? { stay: true, once: true } : {};
  // The order of the spreads matters: `open` comes after `form`, so `noEnd` overrides what the
  // form says about staying.
  const rows = await prepare({ ...form, now, until, repeat, ...open, ...(leans ? { leans } : {}) });
  if (!rows.ok) return rows;
  // Preparing took game time, so the start is counted only now.
  const when = { clockDay: clock.dayNum, ...inMinutes(minutes) };
  const site = event.site ?? (await orElse(() => siteOf(place, kind, what), null));
  if (!site) {
    // `stage` has not taken over the rows yet, so leaving here without this would keep the slot
    // occupied.
    release(rows);
    return NO_PLACE;
  }
  // This reads the raw `what`, not the default above, so an event without one is titled 'Coffee'
  // with a capital.
  const wanted = { ...when, want: [guest, ...more.map(String)], name: event.what || 'Coffee', site };
  const made = await stage(rows, event, wanted, { steps, hostTitle, guestTitle, maxMs: LONGEST_RUN_MS });
  return made.ok
    ? { ok: true, id: made.id, slot: rows.slot, hours: made.hours, steps: stepWords(steps) }
    : made;
}

export const eventCommands: Commands = { evGame, evStory, evRowRead, evPlain };
