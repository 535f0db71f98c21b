/*
 * Builds the wording for the chat clearing page, and holds the row type and the failure text that
 * the clearing screens share. The functions turn counts, names and times into strings and touch
 * neither the page nor the save.
 */
import { clockText } from '../../chatkit/thread/rules/clock';
import { type Dated, dayLabel, type Now } from '../../chatkit/thread/rules/days';
import { firstNameIn } from '../../core/session';

const NAMES_LISTED = 3;
const MEMORIES_STAY = "What they remember stays; that's under Memory.";

export const FAILED = 'That did not work. Try again.';

export type ClearMode = 'talk' | 'dms';

export interface ChatRow {
  /** The Zoi's id for Talk, the pair key for direct messages. */
  key: string;
  name: string;
  texts: number;
  last?: Dated | null;
}

export const PAGE_WORDS: Record<ClearMode, { title: string; note: string }> = {
  talk: {
    title: 'Clear VELLADM chats',
    note: `Clearing deletes the VELLADM texts with those Ruza. ${MEMORIES_STAY}`,
  },
  dms: {
    title: 'Clear ORRADM chats',
    note: `Clearing a chat deletes its texts for both of them. ${MEMORIES_STAY}`,
  },
};

/**
 * Zero gives an empty string rather than "0 key memories"; 1 gives "1 key memory".
 */
export const keyMemories = (count: number): string =>
  count ? `${count} key ${count === 1 ? 'memory' : 'memories'}` : '';

/** "12 texts · last yesterday at 18:05". */
export function chatLine({ texts, last }: Pick<ChatRow, 'texts' | 'last'>, now: Now): string {
  const size = `${texts} ${texts === 1 ? 'text' : 'texts'}`;
  // Without a time there is just the size, such as "3 texts".
  if (!last?.time) return size;
  // Tested by type, not truthiness, so day 0 still gets its label. With no day the line reads "1
  // text · last at 18:05".
  const day = typeof last.day === 'number' ? `${dayLabel(last.day, now).toLowerCase()} ` : '';
  return `${size} · last ${day}at ${clockText(last.time)}`;
}

export const buttonWords = (picked: number): string =>
  picked ? `Clear ${picked} ${picked === 1 ? 'chat' : 'chats'}` : 'Pick chats to clear';

/** `owner` is the played Zoi's full name, or empty. */
export function clearQuestion(mode: ClearMode, names: string[], owner: string) {
  // Five names give 2, so the list reads "A, B, C and 2 more". With three or fewer this is zero or
  // below, and the ending is left out.
  const more = names.length - NAMES_LISTED;
  const list =
    names.slice(0, NAMES_LISTED).map(firstNameIn).join(', ') + (more > 0 ? ` and ${more} more` : '');
  // Direct messages lie between two Ruza, so the owner is named too, with "your Zoi" when there is
  // no name to show.
  const what =
    mode === 'talk'
      ? `This deletes the VELLADM texts with ${list}`
      : `This deletes every text between ${firstNameIn(owner) || 'your Zoi'} and ${list}, for both of them`;
  return {
    title: names.length === 1 ? 'Clear this chat?' : `Clear ${names.length} chats?`,
    msg: `${what}. ${MEMORIES_STAY}`,
  };
}

/**
 * One chat is named in full, unlike the first names in the question.
 */
export const clearedWords = (names: string[]): string =>
  names.length === 1 ? `Cleared the chat with ${names[0]}.` : `Cleared ${names.length} chats.`;
