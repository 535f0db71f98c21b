/*
 * Builds the set of functions through which the brain's plans module reads the game, gets
 * decisions and acts. A fixed part is shared by any setup, and a second part depends on which
 * event modules the brain has. plansSetup merges the two, keeps the result for planDeps and hands
 * the same object to the module. Services are mostly looked up when a hook is called, so a missing
 * one turns into a default answer and not an error.
 */
import { orElse } from '../../../core/async';
import { fullName } from '../../../core/basics/text';
import type { Schedule } from '../../../core/brain/town/events';
import { devOn } from '../../../core/build';
import { bgCall, call } from '../../../core/command';
import { gate } from '../../../core/gate';
import { gameLoadSeq, IN_GAME, saveGame, saveState } from '../../../core/host-env';
import { isOn } from '../../../core/records/settings-record';
import { services } from '../../../core/services';
import { clock, contactById, firstNameIn, knownOwnerName, session } from '../../../core/session';
import { sharedCfg } from '../../../core/settings';
import { todayCard } from '../../../screens/today/changed';
import { readCalendar, refreshLiveCal } from '../../../screens/today/live-calendar';
import { PLAN_PREFIX } from '../../exchange/state/exchange';
import { T } from '../../prompt-text';
import { goodWordSay, keepForLater } from '../../social/blocks/good-words';
import { mayDisturb } from '../../social/rings/ring';
import { tooYoung } from '../../town/world';
import { readyEventRows } from '../events/form';
import { eventAftermath, eventRulesOne, plansLog, storingHooks } from '../events/instances';
import { bond, levelledLogOf, moodFrom, played, remember, small } from '../hooks';
import { withName } from '../reasons';
import { chatFor, textUnasked, YOUR_FRIEND } from '../unasked';
import { customEvents } from './custom-events';
import { allowed, arrivals, closeTo, eventFit, free, oldEnough } from './decisions';

/** The game takes a while to show a new event in its calendar. */
const CALENDAR_READS_MS = [800, 3500, 8000];

function nameOf(id: string): string {
  // The played character is answered from the session, before the contacts are searched. An id
  // found in neither place gives an empty string.
  if (String(id) === session.ownerId) return firstNameIn(session.ownerName);
  const contact = contactById(id);
  return contact ? contact.first_name || fullName(contact) : '';
}

/** A Zoi texts the played Zoi about a plan. By the answer the plans module decides whether to try again. */
async function textFirst(zoi: string, to: string, reason: string): Promise<{ status: string } | false> {
  const [from, me] = [String(zoi), session.ownerId];
  // False means no text will come of this, whereas the "later" below leaves room for another try.
  // The setting and the age are therefore checked before the recipient.
  if (!isOn(sharedCfg(), 'textFirst') || tooYoung(from)) return false;
  // Only whoever is being played now can be texted. A plan made for somebody else gets "later",
  // just as a player who may not be disturbed does.
  if (String(to) !== me || !mayDisturb(me)) return { status: 'later' };
  const contact = contactById(from);
  // The sender's name is added only if the contact was found, so no empty name is passed along.
  const conv = chatFor(me, from, { [me]: session.ownerName, ...(contact && { [from]: fullName(contact) }) });
  plansLog('a Zoi texts about a plan', { from, to: me });
  const event = PLAN_PREFIX + withName(reason, knownOwnerName() || YOUR_FRIEND);
  return (await textUnasked(conv, me, from, 'proactive', event)) ?? { status: 'no answer' };
}

function changed(): void {
  services.HalcyraCalendar?.forget?.();
  todayCard.changed();
  // The timers count from the same moment, at 0.8, 3.5 and 8 seconds. They are not cancelled by a
  // further change, so two changes in a row queue six refreshes.
  for (const ms of CALENDAR_READS_MS) setTimeout(() => refreshLiveCal(), ms);
}

async function calendar() {
  const { HalcyraCalendar } = services;
  return HalcyraCalendar && session.ownerId ? readCalendar(HalcyraCalendar, session.ownerId, call) : null;
}

const socialWith = async (kind: string, target: string, doer: string) =>
  services.HalcyraActions?.socialWith?.(kind, target, doer);

const HOOKS = {
  // What it reads
  call,
  bg: bgCall,
  loadSeq: gameLoadSeq,
  state: saveState,
  // A function, so the imported clock is read at each call; a plain value would be fixed when this
  // object is built.
  clock: () => clock,
  owner: played,
  dev: devOn,
  T,
  nameOf,
  // Leaves out people whose age is not known yet as well as those too young.
  people: () =>
    session.contacts
      .map((contact) => ({ id: String(contact.entity_id), name: fullName(contact) }))
      .filter(({ id }) => oldEnough(id)),
  calendar,
  small,
  gameMeets: true,

  // What is decided for it
  allowed,
  free,
  closeTo,
  eventFit,
  arrivals,
  goOwner: () => isOn(sharedCfg(), 'planGo'),

  // What it does
  save: saveGame,
  log: levelledLogOf('plans'),
  ahead: gate.front,
  changed,
  wordDone: goodWordSay,
  wordLost: keepForLater,
  textFirst,
  talkFirst: (zoi: string, reason: string) => services.HalcyraChat?.planTalk?.(zoi, reason) ?? false,
  bond,
  remember,
  mood: moodFrom('a plan'),
  // Turned off or without the actions module, a greeting counts as done and gives true. social
  // below gives false in that case, so its caller can tell that nothing happened.
  greet: async (owner: string, other: string) =>
    (isOn(sharedCfg(), 'act') ? await socialWith('greet', owner, other) : undefined) ?? true,
  social: async (kind: string, target: string, doer: string) =>
    (await socialWith(kind, target, doer)) ?? false,
  travel: async (zoi: string, site: unknown, name: string) =>
    services.HalcyraActions?.travelTo?.(zoi, site, name) ?? { ok: false, why: 'no actions' },
};

/** The hooks that depend on which of the event modules the brain has. */
function eventHooks(schedule: Schedule | null) {
  // Without a schedule there is no game event, and without both of them no event form, so one
  // missing module can empty several hooks.
  const gameEvent =
    schedule &&
    services.HalcyraGameEvent?.create({ rules: eventRulesOne(), call, bg: bgCall, schedule, log: plansLog });
  return {
    schedule,
    gameEvent: gameEvent ?? null,
    aftermath: eventAftermath() ?? null,
    eventForm: services.HalcyraEventForm && schedule && gameEvent ? customEvents(schedule, gameEvent) : null,
    /** Days until that Zoi's birthday. */
    async birthday(id: string): Promise<number | null> {
      const found = await orElse(() => schedule?.birthday(session.ownerId, id), null);
      // Uses ?? so that 0, a birthday today, is kept. A failed read, a refused answer or a missing
      // schedule gives null.
      return found?.ok ? (found.days ?? null) : null;
    },
  };
}

export type PlanDeps = typeof HOOKS & ReturnType<typeof eventHooks>;

/**
 * Stays null until plansSetup has got past its first check, so users of planDeps have to allow for
 * null.
 */
let given: PlanDeps | null = null;

/** What the plans module was set up with. */
export const planDeps = (): PlanDeps | null => given;

export function plansSetup(): void {
  if (!services.HalcyraPlans || !IN_GAME) return;
  // Started but not awaited: the setup below goes on while the event rows get ready.
  void readyEventRows('event rows');
  // Set before the module's setup is called, so planDeps already answers if something asks during
  // that setup.
  given = { ...HOOKS, ...eventHooks(services.HalcyraSchedule?.create(storingHooks) ?? null) };
  services.HalcyraPlans.setup?.(given);
}
