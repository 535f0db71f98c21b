import { newId } from '../../chatkit/thread/rules/ids';
import { convKey, keyOf } from '../../conversations/pair';
import { emptyChat, listedChats } from '../../conversations/records';
import { textsOf } from '../../conversations/texts';
import { sameLoad } from '../../core/async';
import { nowLabel } from '../../core/clock';
import { saveState } from '../../core/host-env';
import { log } from '../../core/log';
import type { Conversation, Message } from '../../core/records/conversation';
import { clock, session } from '../../core/session';
import { mendStore, type SetAside } from './mend';

declare module '../../core/host-env' {
  interface SaveState {
    /** Read it through `convos`, which mends what a damaged save holds here. */
    convos?: Record<string, Conversation>;
    /** What could not be read of a damaged store. Nothing reads it; it is there to be rescued. */
    hcSetAside?: SetAside[];
  }
}

const mended = new WeakSet<object>();
const foundDamaged = new WeakSet<object>();

/** Every conversation of the loaded save, by pair key. */
export function convos(): Record<string, Conversation> {
  const state = saveState();
  if (state.convos && mended.has(state.convos)) return state.convos;
  const { store, setAside } = mendStore(state.convos);
  if (setAside.length > 0) {
    state.hcSetAside = [state.hcSetAside ?? [], setAside].flat();
    foundDamaged.add(state);
    log.warn('dm', 'damaged parts of the saved chats were set aside', { count: setAside.length });
  }
  mended.add(store);
  state.convos = store;
  return store;
}

/** True from the load that set something aside until the next, which finds the store sound. */
export const storeWasDamaged = (): boolean => foundDamaged.has(saveState());

export function dropSetAside(key: string): void {
  const state = saveState();
  state.hcSetAside = state.hcSetAside?.filter((piece) => piece.key !== key);
}

/** False once the chat was cleared or its save was left. */
export const isStored = (conv: Conversation): boolean => convos()[keyOf(conv)] === conv;

/** For work that comes back later: the function it gives says whether this chat may still be written to. */
export function sameChat(conv: Conversation): () => boolean {
  const inSameLoad = sameLoad();
  return () => inSameLoad() && isStored(conv);
}

/** The chat of `mine` (the played Zoi unless named) with `other`. */
export function getConv(other: string | number, create = false, mine?: string | null): Conversation | null {
  const me = mine ?? session.ownerId;
  if (!me) return null;
  const store = convos();
  const key = convKey(me, other);
  if (create) store[key] ??= emptyChat(me, other);
  return store[key] ?? null;
}

export const isMine = (conv: Conversation): boolean => conv.ids.some((id) => id === session.ownerId);

/** The played Zoi's chats that hold a text, newest first. */
export const myConvos = (): Conversation[] => listedChats(convos(), session.ownerId);

/** Appends a message. It saves nothing. */
export function push(conv: Conversation, from: string, k: Message['k'], t: string): Message {
  const message: Message = { id: newId(), from: String(from), k, t, time: nowLabel() };
  if (clock.dayNum !== null) message.day = clock.dayNum;
  conv.msgs.push(message);
  conv.last = Date.now();
  return message;
}

const THOUGHT_GAP = 8;

/** A thought stays special: none comes within a few texts of that Zoi's last. */
export function thoughtDue({ msgs }: Conversation, from: string): boolean {
  const last = msgs.map((message) => message.k === 'thought' && message.from === from).lastIndexOf(true);
  return last < 0 || textsOf(msgs.slice(last)).length >= THOUGHT_GAP;
}
