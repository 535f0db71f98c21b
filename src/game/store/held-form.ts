import { ensureIds } from '../../chatkit/thread/rules/ids';
import { isBondNote, lastText } from '../../conversations/texts';
import { saveGame } from '../../core/host-env';
import type { BondMove, Conversation, Message, TreatFact } from '../../core/records/conversation';
import { convos, isMine } from './records';

/** A Try again on its way: what was taken out of the chat, and what is needed to put it back. */
export interface PendingTry {
  /** Which try this is, from 1. */
  n: number;
  /** The words of each earlier try, oldest first. */
  tried: string[];
  /** The texts of the reply just taken out. */
  texts: string[];
  /** Every message taken out, in order. */
  backup: Message[];
  /** The texts that are not remembered during the try: those of that reply, and the player's if its words change. */
  remembered: Message[];
  /** The player's answered text. */
  userId: string | undefined;
  /** Its words before an edit. */
  oldText: string | null;
  /** What was really taken back of the reply's relationship change; null when it had made none. */
  undone: Promise<BondMove[]> | null;
  /** The save-load number when the try began. */
  seq: number;
  /** What the old reply had used up. */
  note: string;
  treat: TreatFact | null;
  /** From here on the chat is stored as it stands. */
  unhold(): void;
}

/** The player's answered text, for as long as no other text follows it. */
export function answeredText(conv: Conversation, { userId }: PendingTry): Message | null {
  const newest = lastText(conv);
  return newest && newest.id === userId ? newest : null;
}

/** Gives the player's text the state it had under the old reply. */
export function asAnswered(text: Message, { oldText }: PendingTry): Message {
  if (oldText !== null) {
    text.t = oldText;
    delete text.edited;
  }
  text.rc = 'read';
  return text;
}

/** The old reply as it comes back: a change that was taken back leaves no note. */
export const oldReply = ({ backup, undone }: PendingTry): Message[] =>
  undone ? backup.filter((message) => !isBondNote(message)) : backup;

function heldForm(conv: Conversation, pending: PendingTry): Message[] {
  const answered = answeredText(conv, pending);
  const live = conv.msgs.map((message) =>
    message === answered ? asAnswered({ ...message }, pending) : message,
  );
  return answered ? [...live, ...oldReply(pending)] : live;
}

/**
 * Until the function it gives is called, whoever writes the chat out as JSON (a game save, a backup) gets it
 * with the old reply, so that a game closed in the middle of a try has lost nothing.
 */
export function holdStoredForm(conv: Conversation, pending: PendingTry): () => void {
  const { msgs } = conv;
  const toJSON = () => heldForm(conv, pending);
  Object.defineProperty(msgs, 'toJSON', { value: toJSON, configurable: true });
  return () => {
    if (Reflect.get(msgs, 'toJSON') === toJSON) Reflect.deleteProperty(msgs, 'toJSON');
  };
}

const liveForm = (conv: Conversation): Conversation =>
  'toJSON' in conv.msgs ? { ...conv, msgs: [...conv.msgs] } : conv;

/** The played Zoi's chats by pair key, as the screens show them. */
export function threadsForPhone(): Record<string, Conversation> {
  const mine = Object.entries(convos()).filter(([, conv]) => isMine(conv));
  // The phone names a message by its id, and takes one with another id for new. So what is given here must last.
  const gaveIds = mine.map(([, { msgs }]) => ensureIds(msgs));
  if (gaveIds.includes(true)) saveGame();
  return Object.fromEntries(mine.map(([key, conv]) => [key, liveForm(conv)]));
}
