import { convKey } from '../../conversations/pair';
import { isRecord } from '../../core/basics/text';
import type { Conversation, Message } from '../../core/records/conversation';

/** A piece of a saved store that could not be read, kept as it was found. */
export interface SetAside {
  /** The pair key it stood under; empty for the store itself. */
  key: string;
  found: unknown;
}

type Fields = Record<string, unknown>;
type Check = (value: unknown) => boolean;
type PutAside = (found: unknown) => void;

const isText = (value: unknown): value is string => typeof value === 'string';
const isNumber: Check = (value) => typeof value === 'number';
const isId: Check = (value) => (isText(value) && value !== '') || isNumber(value);
const listOf =
  (check: Check): Check =>
  (value) =>
    Array.isArray(value) && value.every(check);
const mapOf =
  (check: Check): Check =>
  (value) =>
    isRecord(value) && Object.values(value).every((entry) => entry == null || check(entry));
const having =
  (...names: string[]): Check =>
  (value) =>
    isRecord(value) && names.every((name) => value[name] != null);

const KINDS: readonly unknown[] = ['text', 'thought', 'note', 'err'];

/** The fields whose readers would stumble over another form. Flags are only ever asked for their truth. */
const MESSAGE_FIELDS: Partial<Record<keyof Message, Check>> = {
  id: isText,
  t: isText,
  time: isText,
  day: isNumber,
  rc: isText,
  rx: mapOf(isText),
  rr: isNumber,
  rrTried: listOf(isText),
  bondFx: listOf(having('kind', 'd')),
};

const CONVERSATION_FIELDS: Partial<Record<keyof Conversation, Check>> = {
  names: mapOf(isText),
  portraits: mapOf(isText),
  msgs: Array.isArray,
  unread: isRecord,
  last: isNumber,
  wait: having('status', 'sender', 'responder'),
  gone: isText,
  block: having('by'),
  blockTimes: isRecord,
};

function takeOutMisfits(record: Fields, checks: Record<string, Check>, putAside: PutAside): void {
  for (const [name, fits] of Object.entries(checks)) {
    const value = record[name];
    if (value === undefined || fits(value)) continue;
    if (value !== null) putAside({ [name]: value });
    delete record[name];
  }
}

/** False when there are no words in it to show. */
function mendMessage(message: unknown, putAside: PutAside): boolean {
  if (!isRecord(message) || !isText(message.t)) {
    putAside(message);
    return false;
  }
  takeOutMisfits(message, MESSAGE_FIELDS, putAside);
  if (!KINDS.includes(message.k)) message.k = 'text';
  // Words of nobody stay readable as a grey line, which is never put into a Zoi's mouth.
  if (isId(message.from)) message.from = String(message.from);
  else Object.assign(message, { from: '', k: 'note' });
  return true;
}

/** Ids are compared as text, in whichever form they were stored. */
function idsAsText({ wait, block }: Conversation): void {
  if (wait) Object.assign(wait, { sender: String(wait.sender), responder: String(wait.responder) });
  if (block) block.by = String(block.by);
}

function pairOf(record: Fields, key: string): [string, string] | null {
  const ids = [record.ids, key.split('_')].find(
    (pair): pair is unknown[] => Array.isArray(pair) && pair.length === 2 && pair.every(isId),
  );
  return ids ? [String(ids[0]), String(ids[1])] : null;
}

function mendConversation(record: unknown, key: string, putAside: PutAside): Conversation | null {
  const ids = isRecord(record) && pairOf(record, key);
  if (!ids) return null;
  takeOutMisfits(record, CONVERSATION_FIELDS, putAside);
  const conv = Object.assign(record, {
    names: {},
    portraits: {},
    msgs: [],
    unread: {},
    last: 0,
    ...record,
    ids,
  });
  const readable = conv.msgs.filter((message) => mendMessage(message, putAside));
  if (readable.length < conv.msgs.length) conv.msgs = readable;
  idsAsText(conv);
  return conv;
}

/**
 * Brings a saved store into the form its types promise, in place where it can: a sound store comes out
 * unchanged. Whatever has to give way is handed back, so that nothing is lost.
 */
export function mendStore(saved: unknown): { store: Record<string, Conversation>; setAside: SetAside[] } {
  const setAside: SetAside[] = [];
  const putAsideUnder = (key: string) => (found: unknown) => {
    if (found != null) setAside.push({ key, found });
  };
  const store = (isRecord(saved) ? saved : {}) as Record<string, Conversation>;
  const entries = isRecord(saved) || Array.isArray(saved) ? Object.entries(saved) : null;
  if (!entries) putAsideUnder('')(saved);

  for (const [key, record] of entries ?? []) {
    const conv = mendConversation(record, key, putAsideUnder(key));
    const rightKey = conv && convKey(...conv.ids);
    if (rightKey === key) continue;
    delete store[key];
    if (conv && rightKey && !store[rightKey]) store[rightKey] = conv;
    else putAsideUnder(key)(record);
  }
  return { store, setAside };
}
