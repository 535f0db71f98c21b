/*
 * Carries out one queued relationship change: it reads both sides from the game, works out a step
 * for each kind, writes it and books it against the day's total. What was accepted is noted in the
 * chat and returned as the moves that really happened. Changes to one pair must come one after the
 * other, because the values and totals are read well before they are written. After waits on the
 * game the load is checked again, so that a result never lands in another save.
 */
import { render } from '../../../chrome/screens';
import { convKey } from '../../../conversations/pair';
import { guarded } from '../../../core/async';
import type { Tier } from '../../../core/brain/voice';
import { call } from '../../../core/command';
import type { RelationshipStats } from '../../../core/commands/relationships';
import { saveGame, saveState } from '../../../core/host-env';
import { log } from '../../../core/log';
import type { BondChange, BondKind, BondMove, Conversation } from '../../../core/records/conversation';
import { services } from '../../../core/services';
import { clock } from '../../../core/session';
import { isStored, push } from '../../store/records';
import { kindsOf, moveOf, noteFor, type Step, stepFor, wasAccepted } from './rules';

declare module '../../../core/host-env' {
  interface SaveState {
    /** By pair key: how far each kind has moved on that game day. */
    hcBond?: Record<string, { day: number | null; sums: BondChange }>;
  }
}

export interface BondWrite {
  /** The chat that gets the note, if any. */
  conv: Conversation | null;
  a: string;
  b: string;
  change: BondChange;
  /** In another save the same ids are other people. */
  inSameLoad(): boolean;
}

type Sides = [RelationshipStats, RelationshipStats];

/**
 * Gives the stored object itself, so adding to it books the move. A record from another day is
 * replaced by an empty one: 10 moved yesterday counts as 0 today.
 */
function totalsToday(key: string): BondChange {
  const state = saveState();
  state.hcBond ??= {};
  const kept = state.hcBond[key];
  const sums = (kept?.day === clock.dayNum && kept.sums) || {};
  state.hcBond[key] = { day: clock.dayNum, sums };
  return sums;
}

const between = (owner: string, target: string) => ({ owner_id: Number(owner), target_id: Number(target) });

/** A household switch drops every question on its way, but these two stay who they are: it is asked again. */
async function lasting<T>(write: BondWrite, ask: () => Promise<T | null>): Promise<T | null> {
  const askedUnder = saveState();
  const answer = await ask();
  // A changed state object tells a household switch from a plain failure, whose null is final.
  // Repeating a write does not add twice, since it sets a fixed target.
  return answer === null && saveState() !== askedUnder && write.inSameLoad() ? lasting(write, ask) : answer;
}

async function readSide(
  write: BondWrite,
  owner: string,
  target: string,
): Promise<RelationshipStats | undefined> {
  const ask = () => call('relationships.get_value_between', between(owner, target));
  return (await lasting(write, ask))?.stats;
}

function feedGrowth(zoi: string, other: string, { amount, average, target }: Step): void {
  services.HalcyraVoice?.noteBondShift?.(zoi, other, amount, average, target);
}

/** The step, when the game took it. */
async function writeKind(
  write: BondWrite,
  sides: Sides,
  [kind, asked]: [BondKind, number],
): Promise<Step | null> {
  const { a, b, inSameLoad } = write;
  const key = convKey(a, b);
  const say = (words: string, data: object) => log.info('bond', `${kind} ${words}`, { conv: key, ...data });
  const used = totalsToday(key)[kind] ?? 0;
  const from = sides.map((stats) => stats[kind]?.value);
  // Sides of 40 and 50 with 2 asked give a target of 47 for both.
  const step = stepFor(kind, asked, used, from);
  if (step === 'capped') say('already moved as far as it can today', { used });
  if (step === 'far apart') say('left alone: the two sides are far apart', { a: from[0], b: from[1] });
  // A kind without a number on either side is 'unread' and ends here without a log line.
  if (typeof step === 'string') return null;

  const params = { ...between(a, b), Value: step.target, relationship_id: kind };
  const reply = await lasting(write, () => call('relationships.set_value_between', params));
  // The write may have outlasted the save it was meant for, and its amount must not be booked in
  // the one loaded now.
  if (!inSameLoad()) return null;
  if (!wasAccepted(reply)) {
    say('refused by the game', { reply });
    return null;
  }
  // Fetched anew, because the day or the state object may have changed during the write. The full
  // amount is booked even where the scale cut the move short: 6 asked at 99 moves 1 but uses 6.
  const today = totalsToday(key);
  today[kind] = (today[kind] ?? 0) + step.amount;
  if (kind === 'Friendship') {
    feedGrowth(b, a, step);
    feedGrowth(a, b, step);
  }
  say(`${step.amount > 0 ? '+' : ''}${step.amount}`, { from, to: step.target, today: today[kind] });
  return step;
}

function tierCrossed(before: RelationshipStats, steps: Step[]): Tier | undefined {
  const after = { ...before };
  // Each entry is copied before its value changes. Altering `before` itself would make both tiers
  // come out the same.
  for (const { kind, target } of steps) after[kind] = { ...before[kind], value: target };
  const [was, now] = [before, after].map((stats) => services.HalcyraVoice?.closeness?.(stats));
  return now === was ? undefined : now;
}

/** Reads both sides, writes each kind and notes in the chat what moved. Only for `nudgeBond`, which queues it. */
export async function bondApply(write: BondWrite): Promise<BondMove[]> {
  const { conv, a, b, change, inSameLoad } = write;
  // The change may have waited in the queue while another save was loaded.
  if (!inSameLoad()) return [];
  const [mine, theirs] = await Promise.all([readSide(write, a, b), readSide(write, b, a)]);
  if (!inSameLoad()) return [];
  if (!mine || !theirs) {
    log.warn('bond', 'could not read the relationship', { conv: convKey(a, b) });
    return [];
  }
  // The kinds can be written at the same time because each has its own total. The results keep the
  // order of the change, and so does the note.
  const written = kindsOf(change).map((kind) => writeKind(write, [mine, theirs], kind));
  const steps = (await Promise.all(written)).filter((step) => step !== null);
  // A chat that is no longer stored gets no note, but the moves are still returned.
  if (steps.length > 0 && conv && isStored(conv)) {
    const newTier = guarded('bond', 'closeness', () => tierCrossed(mine, steps));
    push(conv, a, 'note', noteFor(steps, newTier));
    saveGame();
    render();
  }
  return steps.map(moveOf);
}
