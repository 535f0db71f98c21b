import { sentAt } from '../../chatkit/thread/rules/days';
import { clamp } from '../../core/basics/numbers';
import type { Message } from '../../core/records/conversation';
import { services } from '../../core/services';
import type { Contact } from '../../core/session';
import { getConv } from '../store/records';
import type { TieKind } from '../town/tie-kinds';
import { proKindOf } from '../town/ties';
import { PRO_REASONS, type Reason } from './reasons';

/** Game minutes before a Zoi who was asked in vain may be picked again. */
export const PRO_RETRY_MIN = 90;
const PRO_SHORT = 3;
const LONGEST_SILENCE = 5;

type ByKind = Partial<Record<TieKind, number>>;

const PRO_WEIGHT: ByKind = {
  best: 8,
  partner: 8,
  family: 3,
  friend: 1,
  rival: 0.5,
  acquaintance: 0.3,
  business: 0.5,
};

/** Who misses the played Zoi more the longer they have not heard from them. */
const CLOSE: readonly TieKind[] = ['best', 'partner', 'family'];

interface DrawRate {
  /** Game minutes before the same Zoi again, and the unit of silence. */
  person: number;
  boost?: ByKind;
}

/** One item, in proportion to its weight; null for an empty list. */
export function pickWeighted<T>(items: readonly T[], weightOf: (item: T) => number): T | null {
  const weights = items.map(weightOf);
  let left = Math.random() * weights.reduce((sum, weight) => sum + weight, 0);
  for (const [i, item] of items.entries()) {
    left -= weights[i] ?? 0;
    if (left < 0) return item;
  }
  return items[items.length - 1] ?? null;
}

/** Up to three reasons in the order drawn. `last` comes again only when no other fits. */
export function proShortlist(kind: TieKind, last?: string, noPlans = false, romanceOk = false): Reason[] {
  const fitting = PRO_REASONS.filter(
    ({ weights, asksOut, romance }) => weights[kind] && !(asksOut && noPlans) && (romanceOk || !romance),
  );
  const others = fitting.filter(({ id }) => id !== last);
  const pool = others.length > 0 ? others : fitting;
  const drawn: Reason[] = [];
  while (drawn.length < Math.min(PRO_SHORT, pool.length)) {
    const left = pool.filter((reason) => !drawn.includes(reason));
    const reason = pickWeighted(left, ({ weights }) => weights[kind] ?? 0);
    if (reason) drawn.push(reason);
  }
  return drawn;
}

function lastTextAt(msgs: readonly Message[]): number {
  const treat = services.HalcyraTreat;
  if (treat?.lastTextAt) return treat.lastTextAt(msgs) ?? -Infinity;
  let newest = -Infinity;
  for (const message of msgs) if (message.k === 'text') newest = Math.max(newest, sentAt(message) ?? newest);
  return newest;
}

/** From 1 to 5. A pair who never texted have the longest silence. */
function proSilence(id: string, now: number, { person }: DrawRate): number {
  const conv = getConv(id);
  return conv ? clamp(1 + (now - lastTextAt(conv.msgs)) / person, 1, LONGEST_SILENCE) : LONGEST_SILENCE;
}

export function proContactWeight(contact: Contact, now: number, rate: DrawRate): number {
  const kind = proKindOf(contact);
  const silence = CLOSE.includes(kind) ? proSilence(String(contact.entity_id), now, rate) : 1;
  return (PRO_WEIGHT[kind] ?? 1) * (rate.boost?.[kind] ?? 1) * silence;
}
