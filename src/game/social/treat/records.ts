import { convKey } from '../../../conversations/pair';
import { isRecord } from '../../../core/basics/text';
import type { TreatBrain, TreatRecord } from '../../../core/brain/treat';
import { gameMinute } from '../../../core/clock';
import { saveState } from '../../../core/host-env';
import { services } from '../../../core/services';
import { knownGone, tooYoung } from '../../town/world';

/** Switched off, nothing is counted and no fact is stated. */
const CODE_TREAT = true;

/** Stands for the player in a pair. */
export const TALK = 'talk';

type Bag = Record<string, TreatRecord>;

declare module '../../../core/host-env' {
  interface SaveState {
    /** By pair key, how the two have treated each other. */
    hcTreat?: Bag;
    /** The same for developers' probes. No real prompt reads it. */
    hcTreatProbe?: Bag;
  }
}

let probing = false;

export const treatProbing = (): boolean => probing;

/** Runs a developer's probe on the probe bag. It must not wait for anything: the mark ends when it returns. */
export function treatDev<T>(probe: () => T): T {
  probing = true;
  try {
    return probe();
  } finally {
    probing = false;
  }
}

export function treatBag(): Bag {
  const [state, key] = [saveState(), probing ? 'hcTreatProbe' : 'hcTreat'] as const;
  const stored = state[key];
  const bag = stored && isRecord(stored) ? stored : {};
  state[key] = bag;
  return bag;
}

export function treatRec(a: string, b: string): TreatRecord | null {
  const record = treatBag()[convKey(a, b)];
  return isRecord(record) ? record : null;
}

/** Two who are counted, at this game minute. */
export interface Counting {
  rules: TreatBrain;
  record: TreatRecord;
  now: number;
  /** The pair key, for the log. */
  pair: string;
}

/** No rule ever touches a child, or a pair of whom one has died. */
export const treatOk = (zoi: string, other: string): boolean =>
  CODE_TREAT && Boolean(services.HalcyraTreat) && ![zoi, other].some((id) => tooYoung(id) || knownGone(id));

/** Makes the pair's record when it is missing. Null when the two are not counted, or the clock is unread. */
export function counting(zoi: string, other: string): Counting | null {
  const [rules, now, pair] = [services.HalcyraTreat, gameMinute(), convKey(zoi, other)];
  if (!rules || now === null || !treatOk(zoi, other)) return null;
  const record = treatRec(zoi, other) ?? {};
  treatBag()[pair] = record;
  return { rules, record, now, pair };
}
