import type { CodeRead } from '../../../core/brain/social';
import type { TreatStanding, TreatTie } from '../../../core/brain/treat';
import type { Tier, TurnPlan } from '../../../core/brain/voice';
import { log } from '../../../core/log';
import type { TreatFact } from '../../../core/records/conversation';
import { services } from '../../../core/services';
import { clock } from '../../../core/session';
import { T } from '../../prompt-text';
import { type Counting, treatProbing } from './records';

const TIE_KINDS: Partial<Record<Tier | '', string>> = {
  romance: 'partner',
  family: 'family',
  close: 'best',
  sour: 'rival',
};

const BADGERING = ['burst', 'repeat'];

/** What the treatment reads of a reply that is being prepared, and what it leaves there. */
export interface Treated {
  /** The name of the one who is answered. */
  other: string;
  tier: Tier | '';
  turn?: TurnPlan | null;
  codeRead?: Partial<CodeRead>;
  treatNote?: string;
  treatFact?: TreatFact | null;
}

let lastFact: TreatFact | null = null;

/** The fact that was chosen for the prompt built last. */
export const treatLastFact = (): TreatFact | null => lastFact;

export function forgetTreatFact(): void {
  lastFact = null;
}

export const treatTieOf = (tier: Tier | ''): TreatTie => ({ kind: TIE_KINDS[tier] ?? 'friend', tier });

export const standingOf = ({ tier, codeRead }: Treated, friendship?: number): TreatStanding => ({
  friendship,
  tie: treatTieOf(tier),
  dials: codeRead?.dials ?? {},
});

/** A Zoi who is cold, or does not care, writes a short reply. */
export function shortenFor({ stance }: TreatFact, turn: TurnPlan | null | undefined): void {
  const cap = services.HalcyraTreat?.lean?.(stance)?.maxTexts;
  if (cap && turn?.maxTexts && cap < turn.maxTexts) turn.maxTexts = cap;
}

interface Answering {
  me: string;
  other: string;
  friendship?: number;
  /** A test prompt gets the fact without using it up. */
  probe?: boolean;
}

/** Puts at most one fact about how the Zoi has been treated into their reply. Each is stated once. */
export function stateFact({ rules, record, now, pair }: Counting, reply: Treated, who: Answering): void {
  const { me, other, friendship, probe } = who;
  const standing = standingOf(reply, friendship);
  const fact = rules.fact(record, { now, me, other, otherName: reply.other, ...standing, T }) ?? null;
  lastFact = fact;
  if (!fact) return;
  const { kind, line, stance } = fact;
  reply.treatNote = line;
  reply.treatFact = fact;
  shortenFor(fact, reply.turn);
  if (!probe && !treatProbing()) {
    const voice = services.HalcyraVoice;
    const growth = BADGERING.includes(kind) ? 'badgered' : 'ignored';
    voice?.answerTreat?.(reply.turn, stance, Math.random(), { kind, friendship });
    rules.tell(record, kind, now);
    voice?.noteEvent?.(me, growth, clock.dayNum);
  }
  log.info('treat', `stated: ${kind}, ${stance}`, { pair });
}
