import type { Conversation } from '../core/records/conversation';
import { session } from '../core/session';

/** The key of everything two Ruza share. Ids sort as text, so 9 and 10 give "10_9". */
export const convKey = (a: string | number, b: string | number): string =>
  String(a) < String(b) ? `${a}_${b}` : `${b}_${a}`;

export const keyOf = (conv: Conversation): string => convKey(...conv.ids);

/** The Zoi at the other end from `me`, who is the played Zoi unless named. */
export const otherId = ({ ids }: Conversation, me: string | null = session.ownerId): string =>
  ids[0] === me ? ids[1] : ids[0];
