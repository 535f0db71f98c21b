import { isZoi } from '../core/basics/text';
import { door } from '../core/door';
import type { Conversation, Message } from '../core/records/conversation';
import { session } from '../core/session';
import { keyOf, otherId } from './pair';
import { isBondNote } from './texts';

const REROLL_MAX_DM = 3;
export const EDIT_MAX = 600;

export interface RerollInfo {
  key: string;
  other: string;
  /** The player's answered text, and its words. */
  user: Message;
  text: string;
  /** The reply's first text, and the id of its newest. */
  first: Message;
  id: string | undefined;
  /** Tries made, left and allowed. */
  n: number;
  left: number;
  max: number;
}

/** The texts that end the chat and the one before them; null when anything else has happened since. */
function newestReply({ msgs }: Conversation, other: string): { user: Message; reply: Message[] } | null {
  const reply: Message[] = [];
  for (const message of [...msgs].reverse()) {
    if (message.k === 'thought' || isBondNote(message)) continue;
    if (message.k !== 'text') return null;
    if (message.from !== other) return { user: message, reply };
    reply.unshift(message);
  }
  return null;
}

/** The reply that can be tried again; null when Try again is closed in this chat. */
export function dmRerollInfo(conv: Conversation | null): RerollInfo | null {
  const me = session.ownerId;
  if (!conv || !me || conv.wait || conv.block) return null;
  const other = otherId(conv);
  const { tooYoung, isGone } = door.people;
  if (!door.threads.activity(other).idle) return null;
  if (!isZoi(other) || tooYoung(other) || tooYoung(me) || isGone(other)) return null;

  const { user, reply = [] } = newestReply(conv, other) ?? {};
  const [first] = reply;
  if (!first || user?.from !== me || user.rc === 'failed') return null;
  if (reply.some(({ noReroll, planMade }) => noReroll || planMade)) return null;
  const n = first.rr ?? 0;
  const tries = { n, left: Math.max(0, REROLL_MAX_DM - n), max: REROLL_MAX_DM };
  return { key: keyOf(conv), other, user, text: user.t, first, id: reply[reply.length - 1]?.id, ...tries };
}
