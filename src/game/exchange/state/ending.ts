import { sameLoad } from '../../../core/async';
import type { DmReply } from '../../prompt/reply/read-reply';
import { sameChat } from '../../store/records';
import type { Exchange } from './exchange';

/** How the walk ended: with the reply, or with a status alone. */
export type ExchangeResult = Partial<Omit<DmReply, 'status'>> & {
  status: DmReply['status'] | 'failed' | 'superseded' | 'setup';
};

export type Lasting = 'an action' | 'a feeling' | 'feelings about a third Zoi' | 'a good word';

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
  /** What was done, or may still be, that a Try again cannot take back. */
  readonly lasting: Set<Lasting>;
}

export const newEnding = (ex: Exchange, res: ExchangeResult): Ending => ({
  ...ex,
  res,
  answered: res.status === 'reply',
  seen: res.status === 'reply' || res.status === 'read',
  inSameLoad: sameLoad(),
  inSameChat: sameChat(ex.conv),
  tone: res.tone ?? null,
  lasting: new Set(),
});
