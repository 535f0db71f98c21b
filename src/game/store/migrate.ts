/*
 * Turns the `threads` of a first-build save, keyed by contact alone, into conversations keyed by
 * pair, with the played Zoi as the other half. Deleting the old map at the end keeps a second run
 * from appending the same messages twice.
 */
import { saveState } from '../../core/host-env';
import type { Conversation, Message } from '../../core/records/conversation';
import { session } from '../../core/session';
import { getConv } from './records';

/** The first build kept one thread for each contact, whoever was played. */
interface LegacyThread {
  name?: string;
  portrait?: string;
  msgs?: ({ f: 'me' | 'them' | 'note' | 'err'; t: string; time?: string } | null)[];
  last?: number;
  unread?: boolean | number;
}

declare module '../../core/host-env' {
  interface SaveState {
    threads?: Record<string, LegacyThread | null>;
  }
}

const KIND_OF = { me: 'text', them: 'text', note: 'note', err: 'err' } satisfies Record<string, Message['k']>;

function foldInto(conv: Conversation, thread: LegacyThread, me: string, other: string): void {
  if (thread.name) conv.names[other] = thread.name;
  if (thread.portrait) conv.portraits[other] = thread.portrait;
  for (const old of thread.msgs ?? []) {
    if (!old) continue;
    const from = old.f === 'them' ? other : me;
    conv.msgs.push({ from, k: KIND_OF[old.f] ?? 'note', t: String(old.t ?? ''), time: old.time });
  }
  // The later time wins, so an old thread cannot set back a chat that exists already; a missing or
  // unreadable time counts as 0.
  conv.last = Math.max(conv.last, Number(thread.last) || 0);
  if (thread.unread) conv.unread[me] = true;
}

/** Moves the first build's threads into the played Zoi's chats. The next save writes the change. */
export function migrateLegacy(): void {
  const state = saveState();
  const me = session.ownerId;
  if (!me || !state.threads) return;
  for (const [other, thread] of Object.entries(state.threads)) {
    // Empty threads are passed over before `getConv`, which would otherwise create an empty chat
    // for them.
    if (other === me || !Array.isArray(thread?.msgs) || thread.msgs.length === 0) continue;
    const conv = getConv(other, true);
    if (conv) foldInto(conv, thread, me, other);
  }
  delete state.threads;
}
