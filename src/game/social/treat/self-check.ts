/*
 * Tries the treatment rules on a pair of Ruza and gives a list of named checks with their
 * verdicts. Preconditions come first. Then two generators run one after the other on one shared
 * record in the probe bag, so the second starts from what the first left there. Afterwards the
 * real bag and the memory list of `a` are compared with how they looked before. The probe bag is
 * deleted before the checks and again at the end, even when a rule throws.
 */
import { nearCopies } from '../../../chatkit/repeats/copies';
import { isRecord, isZoi, pad2 } from '../../../core/basics/text';
import type { TreatItem } from '../../../core/brain/treat';
import { gameMinute } from '../../../core/clock';
import { door } from '../../../core/door';
import { saveState } from '../../../core/host-env';
import { services } from '../../../core/services';
import { clock } from '../../../core/session';
import { T } from '../../prompt-text';
import { tooYoung } from '../../town/world';
import { treatRing } from './calls';
import { type Counting, counting, treatDev } from './records';

interface Check {
  name: string;
  ok: boolean;
  got: unknown;
}

const BADGERING = ['are you coming tonight?', 'hello', 'answer me', 'are you coming tonight?'];
/**
 * Puts the four texts at 10:00, 10:05, 10:10 and 10:15.
 */
const BADGERING_GAP_MINUTES = 5;

/**
 * Keeps `got` beside the verdict, so that a failed check shows what the rule gave.
 */
function checkOf<T>(name: string, got: T, passes: (got: T) => unknown): Check {
  return { name, ok: Boolean(passes(got)), got };
}

const isNothing = (got: unknown): boolean => !got;

/**
 * The order matters, because the steps between the checks change the record: the call is missed,
 * the fact stated, marked as told, and then made old.
 */
function* missedRing({ rules, record, now }: Counting, a: string, b: string): Generator<Check> {
  const tie = { kind: 'best', tier: 'close' };
  const fact = () =>
    rules.fact(record, { now, me: a, other: b, otherName: 'Them', tie, friendship: 70, rnd: () => 0.5, T });
  yield checkOf('nothing on a fresh pair', fact(), isNothing);

  treatRing(a, b, 'missed');
  const entry = isRecord(record.ringMissed) ? record.ringMissed : {};
  yield checkOf('a missed call is counted, by the one who did not pick up', entry.by, (by) => by === b);
  const stated = fact();
  const saysSo = stated?.kind === 'ringMissed' && stated.line.includes("didn't pick up");
  yield checkOf('a fresh miss with a close tie is one fact', stated?.line, () => saysSo);
  yield checkOf('with a stance', stated?.stance ?? '', (stance) => rules.STANCES.includes(stance));

  rules.tell(record, 'ringMissed', now);
  yield checkOf('told once, not twice', fact(), isNothing);

  // Ages the entry by moving its time back three half-lives. `told` has to go as well, or the
  // silence could come from the fact having been stated and would show nothing about its age.
  entry.at = Number(entry.at) - 3 * (rules.HALF.ringMissed ?? 0);
  delete record.told;
  const faded = !rules.fresh(record, 'ringMissed', now).fresh;
  yield checkOf('three half-lives on, it says nothing', fact(), (old) => !old && faded);
}

function* badgering({ rules, record, now }: Counting, a: string, b: string): Generator<Check> {
  const day = clock.dayNum ?? 0;
  const items = BADGERING.map(
    (t, i): TreatItem => ({
      mine: false,
      id: `check${i}`,
      t,
      day,
      time: `10:${pad2(i * BADGERING_GAP_MINUTES)}`,
    }),
  );
  const found = rules.read(items, now, { near: (texts, earlier) => nearCopies(texts, earlier) });
  // Applies the same findings at both calls: the first must give the new kinds, the second an
  // empty list.
  const apply = () => rules.apply(record, found, { now, me: a, other: b });
  yield checkOf(
    'four unanswered texts, one of them a repeat, are a burst and a repeat',
    apply(),
    (kinds) => kinds.includes('burst') && kinds.includes('repeat'),
  );

  const extra = rules.blockTerm(record, now);
  const chance = services.HalcyraTextRead?.blockChance?.(0, { extra });
  yield checkOf(
    'the badger term is one, under the block floor',
    [extra, chance],
    () => extra === 1 && !chance,
  );
  yield checkOf(
    'read again after a swap or reload: nothing counted twice',
    apply(),
    ({ length }) => length === 0,
  );

  // The third state excludes nothing and joins as an empty text, hence the comma at the end of the
  // expected string.
  const states = [{ asleep: true }, { young: true }, {}].map((state) => rules.excluded(state));
  yield checkOf('a sleeping Zoi never counts', states, () => states.join() === 'asleep,young,');

  const nudges = [1, 2].map(() => rules.nudge(record, 'burst', { now, day, other: b, friendship: 70 }));
  yield checkOf('a bar moves once a day at most', nudges, ([first, second]) => first && !second);
}

function runChecks(a: string, b: string): Check[] {
  const stop = (name: string, got: unknown) => [{ name, ok: false, got }];
  const twoRuza = isZoi(a) && isZoi(b) && a !== b;
  if (!twoRuza || !services.HalcyraTreat || gameMinute() === null)
    return stop('two Ruza and a clock', [a, b]);
  if (tooYoung(a) || tooYoung(b)) return stop('teens and up', 'a child never gets this');

  // Read straight from the save, since `treatBag` would create a missing bag and so alter what is
  // compared.
  const realRecord = () => JSON.stringify(saveState().hcTreat);
  const memory = () => JSON.stringify(door.memory.memList(a));
  const before = [realRecord(), memory()];
  // A record left by an earlier run would spoil the check on a fresh pair.
  delete saveState().hcTreatProbe;
  // The generators are spread inside the callback on purpose. They are lazy, so if they were
  // returned unspread, their steps would run after the probing mark had ended, and bag lookups
  // would reach the real record.
  const checks = treatDev(() => {
    const counted = counting(a, b);
    return counted
      ? [...missedRing(counted, a, b), ...badgering(counted, a, b)]
      : stop('two Ruza and a clock', [a, b]);
  });
  return [
    ...checks,
    checkOf('the real record is untouched', realRecord() === before[0], Boolean),
    checkOf('no memory was written', memory() === before[1], Boolean),
  ];
}

/** For the developers' command line: tries the brain's treatment rules on two Ruza, `b` not the played one. */
export function treatRunChecks({ a, b }: { a?: unknown; b?: unknown }) {
  try {
    const checks = runChecks(String(a), String(b));
    const passed = checks.filter(({ ok }) => ok).length;
    return { passed, failed: checks.length - passed, checks };
  } finally {
    delete saveState().hcTreatProbe;
  }
}
