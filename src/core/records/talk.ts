/** The records of Talk, the player's chat with the played Zoi, as the screens draw them. */
import type { BondMove, Receipt, TapbackKind } from './conversation';

export interface TalkMessage {
  id?: string;
  /** "user" is the player, "assistant" the Zoi, "note" a line of the app. */
  role: 'user' | 'assistant' | 'note' | 'thought';
  content: string;
  rc?: Receipt;
  /** The game clock as "HH:MM". */
  time?: string;
  /** The game's running day number. */
  day?: number;
  replyTo?: string;
  rx?: { zoi?: TapbackKind; player?: TapbackKind };
  /** Remembered. */
  mem?: boolean;
  bondFx?: BondMove[];
  /** The note reports a failure. */
  err?: boolean;
  /** The thought cloud shows open. */
  open?: boolean;
}

/** The player's text that a reply answered, and how often that reply may still be tried again. */
export interface Tries {
  text: string;
  left: number;
  max: number;
}
