import type { BondChange, Message, TreatFact } from '../records/conversation';
import type { PromptText } from './prompts';
import type { Dials } from './social';

/** What has been counted for one pair. Its layout is the brain's own. */
export type TreatRecord = Record<string, unknown>;

/** A text as the rules read it. `mine` when the Zoi whose record it is wrote it. */
export interface TreatItem {
  mine: boolean;
  id?: string;
  t: string;
  time?: string;
  day?: number;
}

/** What the newest texts show. The screens only look at the two silences. */
export interface TreatFindings {
  leftRead?: { minutes: number };
  quiet?: { by: string; days: number };
}

export interface TreatTie {
  kind: string;
  tier: string;
}

/** How the one who was treated stands with the other, as far as that is known. */
export interface TreatStanding {
  friendship?: number;
  tie?: TreatTie;
  dials?: Dials;
}

/** `now` is a game minute; `other` is "talk" for the player. */
export interface TreatPair {
  now: number;
  me: string;
  other: string;
}

export interface EndedCall {
  id?: string;
  /** Absent on a call with the played Zoi. */
  other?: string;
  lines?: readonly unknown[];
  secs?: number;
  /** "me" for the phone's end, "zoi" for the one spoken to. */
  hungBy?: string;
}

export type NearCopies = (texts: string[], earlier: string[]) => readonly unknown[] | null;

/** The rules of how Ruza are treated: what counts, for how long, and what is made of it. */
export interface TreatBrain {
  count(record: TreatRecord, kind: string, what: { now: number; by: string; n: number; mark?: string }): void;
  read(items: TreatItem[], now: number, options: { near: NearCopies }): TreatFindings;
  /** The kinds newly counted. The same texts never count twice. */
  apply(record: TreatRecord, found: TreatFindings, pair: TreatPair): string[];
  fact(
    record: TreatRecord,
    options: TreatPair & TreatStanding & { otherName: string; T: PromptText; rnd?(): number },
  ): TreatFact | null;
  lean?(stance: string | undefined): { maxTexts?: number } | null | undefined;
  /** Marks a fact as said. */
  tell(record: TreatRecord, kind: string, now: number): void;
  /** What fresh badgering adds to the chance of a block. */
  blockTerm(record: TreatRecord, now: number): number;
  /** At most one change a game day, and only for what `other` did. */
  nudge(
    record: TreatRecord,
    kind: string,
    options: TreatStanding & { now: number; day: number | null; other: string },
  ): BondChange | null;
  hangup(call: Pick<EndedCall, 'lines' | 'secs'> & { endedBy?: string }): { by: 'me' | 'zoi' } | null;
  /** A true reason to text first; `mine` stands where the other's name goes. */
  reason(record: TreatRecord, options: TreatPair & { mine: string }): { id: string; text: string } | null;
  /** The game minute of the pair's last text. */
  lastTextAt?(msgs: readonly Message[]): number | null;
  /** The Zoi's own first texts are still unanswered, so they start no other. */
  firstHold?(
    texts: { mine: boolean; first: boolean; time?: string; day?: number }[],
    options: { now: number; wait: number },
  ): boolean;

  // For developers' checks
  /** By kind, the game minutes in which a count fades by half. */
  HALF: Readonly<Record<string, number>>;
  STANCES: readonly string[];
  /** The chance of each stance, and one drawn by them. */
  weights(standing: TreatStanding): Record<string, number>;
  stance(kind: string, standing: TreatStanding): string;
  fresh(record: TreatRecord, kind: string, now: number): { fresh: boolean; weight: number };
  /** Why a Zoi in this state is never blamed; empty when they may be. */
  excluded(state: { asleep?: boolean; young?: boolean }): string;
}
