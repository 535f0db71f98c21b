import type { RelationshipStats } from '../../../core/commands/relationships';
import type { Block } from '../../../core/records/conversation';

/** Game days until a block is first reconsidered, where the brain gives no hold. */
export const BLOCK_COOL_DAYS = 2;
/** The rise of the blocker's relationship sum that counts as making up in person. */
const BLOCK_REL_UP = 3;

/** The blocker's side as the game has it now. */
export interface Snapshot {
  rel?: number;
  mem: string;
}

/** Undefined when the game gave no values. */
export const relationshipSum = (stats: RelationshipStats | undefined): number | undefined =>
  stats &&
  Object.values(stats).reduce((sum, stat) => sum + (typeof stat?.value === 'number' ? stat.value : 0), 0);

/** What has happened in person since the last look, in the words that the blocker is told. */
export function changesSince({ rel, mem }: Block, now: Snapshot): string[] {
  const changes: string[] = [];
  if (typeof rel === 'number' && now.rel !== undefined && now.rel - rel >= BLOCK_REL_UP)
    changes.push(
      'in person, things between you have got better (the game shows your relationship has grown)',
    );
  if (typeof mem === 'string' && now.mem && now.mem !== mem)
    changes.push(`you spent time together in person: ${now.mem}`);
  return changes;
}

/** The hold has run out, and the blocker has not thought it over today. */
export function isDue({ day, nextDay, checkedDay }: Block, today: number | null): boolean {
  const dueDay = nextDay ?? (day ?? Infinity) + BLOCK_COOL_DAYS;
  return today !== null && today >= dueDay && checkedDay !== today;
}

/** Set or thought over on a day that has yet to come, in a newer copy of the save: its hold goes on from today. */
export function bringBack(block: Block, today: number): void {
  const { day = today, checkedDay = day, nextDay } = block;
  const ahead = Math.max(day, checkedDay) - today;
  if (ahead <= 0) return;
  block.day = Math.min(day, today);
  block.checkedDay = today;
  if (nextDay !== undefined) block.nextDay = nextDay - ahead;
}

/** A look that making up brought forward never pushes the due day further off. */
export const nextLook = ({ nextDay }: Block, today: number, again: number): number =>
  nextDay !== undefined && nextDay > today ? Math.min(nextDay, today + again) : today + again;

/** What the AI is told when it decides as the blocker. */
export function askFor({ day, why }: Block, changes: readonly string[], today: number | null): Block['ask'] {
  const days = day === undefined || today === null ? 0 : Math.max(0, today - day);
  const ago = day === undefined ? 'a while ago' : (['today', 'yesterday'][days] ?? `${days} days ago`);
  const happened =
    changes.join('; ') || `${days} days have passed, and nothing else has happened between you`;
  return { since: why ? `${ago}, because: ${why}` : ago, changes: `${happened}.` };
}
