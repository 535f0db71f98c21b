/** Probes that hand their arguments to the schedule and the event modules, and answer what those answer. */
import { eventForm } from '../../autonomy/events/form';
import {
  eventCrime,
  eventCrowd,
  eventRows,
  eventRulesOne,
  plainSchedule,
} from '../../autonomy/events/instances';
import type { Commands, Id } from '../commands/table';
import { pass } from './modules';

/**
 * Builds a command table in which many entries are just an operation name and the fields to send,
 * in the order the operation takes them. Entries that need defaults, lists of ids or another
 * module spell out their call. The modules are fetched when a command runs, not when the table is
 * built, and `pass` throws if one is absent.
 */
type Fields = Record<string, unknown>;

/** The modules take ids as text. */
const ID_FIELDS = ['zoi', 'member'];

/**
 * Anything but an array gives an empty list; `[7, '8']` gives `['7', '8']`.
 */
const ids = (list: unknown): string[] => (Array.isArray(list) ? list.map(String) : []);

/** The schedule's operation of that name, with these fields of the command in turn. */
const ofSchedule =
  (name: string, ...fields: string[]) =>
  (record: Fields) =>
    pass(
      plainSchedule(),
      name,
      ...fields.map((field) => (ID_FIELDS.includes(field) ? String(record[field]) : record[field])),
    );

export const scheduleCommands = (): Commands => ({
  evList: ofSchedule('events', 'zoi'),
  // The empty `o` stands before the spread, so one given in the command replaces it.
  evBuild: (record: Fields) => ofSchedule('buildEvent', 'zoi', 'o')({ o: {}, ...record }),
  evUnsched: ofSchedule('clearEventRow', 'zoi', 'ev', 'day'),
  evHold: ofSchedule('holdVisit', 'zoi', 'day', 'id', 'state'),
  evProbe: ofSchedule('eventObjects', 'zoi', 'ev'),
  evSite: ofSchedule('siteObjects', 'zoi', 'site', 'tag', 'row'),
  evAdd: ofSchedule('addMember', 'zoi', 'ev', 'member'),
  evLeave: ofSchedule('leaveMember', 'zoi', 'ev', 'member'),
  evCancel: ofSchedule('cancelEvent', 'zoi', 'ev'),
  schedState: ofSchedule('state', 'zoi', 'day', 'id'),
  schedRemove: ofSchedule('remove', 'zoi', 'day', 'id'),
  // `zoi` falls back to the callee: with callee 7 and caller 9 the module gets `'7', '9', '7'`,
  // then the row and the way.
  stayCall: ({ callee, zoi = callee, caller, row = 'Call_StayOver_Friend_01', way }: Fields) =>
    pass(plainSchedule(), 'stayCall', String(zoi), String(caller), String(callee), row, way),
  evCond({
    self,
    target = self,
    command,
    base = 'Self',
    s1 = 'None',
    s2 = 'None',
    compare = 'Equal',
    f1 = 0,
  }: Fields) {
    // Only the two ids become text. With no `target` the question is about `self` on both sides,
    // and the other fields go through as given.
    const question = { self: String(self), target: String(target), command, base, s1, s2, compare, f1 };
    return pass(plainSchedule(), 'condition', question);
  },

  evRows: () => pass(eventRows(), 'ready'),
  evCrowd: ({ kind, by, cast }: Fields) => pass(eventCrowd(), 'run', kind, String(by), ids(cast)),
  // The result of warming is dropped; `ok` means only that it finished without throwing.
  async evCrowdWarm({ by, cast }: Fields) {
    await pass(eventCrowd(), 'warm', String(by), ids(cast));
    return { ok: true };
  },
  evCrime: ({ zoi, move, to }: { zoi: Id; move: string; to: Id }) =>
    eventCrime(String(zoi), move, String(to)),
  // Absent rules are answered as a refusal with a reason, where `pass` would throw.
  evRule: ({ template, host, guests }: Fields) =>
    eventRulesOne()
      ? pass(eventRulesOne(), 'check', { template, host: String(host), guests: ids(guests) })
      : { ok: false, why: 'no rules' },
  // Host and guest go in twice, inside the plan as `owner` and `with`, and again as separate
  // arguments. The place name is wrapped in an object, empty when none is given.
  evForm({ kind, what, host, guest, place = '' }: Fields) {
    const [owner, other] = [String(host), String(guest)];
    return pass(
      eventForm(),
      'form',
      { kind, what, owner, with: [other], place: { name: place } },
      owner,
      other,
    );
  },
});
