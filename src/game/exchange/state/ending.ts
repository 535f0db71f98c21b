import { sameLoad } from '../../../core/async';
import type { DmReply } from '../../prompt/reply/read-reply';
import { sameChat } from '../../store/records';
import type { Exchange } from './exchange';

/** How the walk ended: with the reply, or with a status alone. */
export type ExchangeResult = Partial<Omit<DmReply, 'status'>> & {
  status: DmReply['status'] | 'failed' | 'superseded' | 'setup';
};

/** An exchange at its end, with what its earlier effects leave for the later ones. */
export interface Ending extends Exchange {
  readonly res: ExchangeResult;
  /** The Zoi wrote back. */
  readonly answered: boolean;
  /** The Zoi read the texts, whether or not they wrote back. */
  readonly seen: boolean;
  /** For effects that come back later: the save is still this one, and the chat still stored. */
  inSameLoad(): boolean;
  inSameChat(): boolean;
  /** The tone label that counts: code's reading, else the model's. */
  tone: string | null;
  /** An action, or the check for one, on its way in the game. */
  acting?: Promise<unknown> | null;
  /** Something was done that a Try again cannot take back. */
  lasting?: boolean;
  /** The feelings about a third Zoi may still be written. */
  aboutThird?: boolean;
}

export const newEnding = (ex: Exchange, res: ExchangeResult): Ending => ({
  ...ex,
  res,
  answered: res.status === 'reply',
  seen: res.status === 'reply' || res.status === 'read',
  inSameLoad: sameLoad(),
  inSameChat: sameChat(ex.conv),
  tone: res.tone ?? null,
});
