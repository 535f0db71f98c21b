import { oneLine } from '../../chatkit/words';
import type { Target } from '../../chrome/frame';
import { cutAt, fullName, isRecord, isZoi } from '../../core/basics/text';
import { firstNameIn, UNNAMED } from '../../core/session';
import type { KeptParts } from '../link/protocol/snapshot';

const PREVIEW_MAX = 60;
const MESSAGE_ID = /^[\w-]{1,64}$/;

/** The newest new text of one conversation. */
export interface Found {
  key: string;
  app: 'talk' | 'dms';
  other?: string;
  name: string;
  text: string;
  msg: string;
}

export type Chats = Pick<KeptParts, 'session' | 'threads' | 'talk'>;

const shortName = (name = ''): string => (name !== UNNAMED && firstNameIn(name)) || 'Your Zoi';

/** A chat learns its names only when it is opened in the game, so one begun on the phone has none. */
function nameOf(id: string, { contacts = [], known }: Chats['session']): string | undefined {
  const contact = contacts.find(({ entity_id }) => String(entity_id) === id);
  return contact ? fullName(contact) : known?.[id]?.name;
}

/** What is new and unread. With no `known` ids nothing is: the look then only learns what is there. */
export function scan({ session, threads, talk }: Chats, known: ReadonlySet<string> | null) {
  const me = session.ownerId == null ? null : String(session.ownerId);
  const look = { me, all: new Set<string>(), found: [] as Found[], unread: 0, unreadKeys: new Set<string>() };
  if (!me) return look;

  function newest<Text extends { id?: string }>(
    key: string,
    chat: Text[],
    unread: unknown,
    theirs: (text: Text) => boolean,
  ) {
    let found: (Text & { id: string }) | undefined;
    if (unread) look.unread = look.unreadKeys.add(key).size;
    for (const text of chat) {
      if (!text.id) continue;
      look.all.add(text.id);
      // The kept copy holds only the newest texts of a chat, so what stands above a known one is no news either.
      if (known?.has(text.id)) found = undefined;
      else if (unread && known && theirs(text)) found = { ...text, id: text.id };
    }
    return found;
  }

  for (const [pair, { ids, names, unread, msgs }] of Object.entries(threads)) {
    if (!ids.includes(me)) continue;
    const other = ids[0] === me ? ids[1] : ids[0];
    const key = `dm:${pair}`;
    const dm = newest(key, msgs, unread[me], ({ k, from }) => k === 'text' && from !== me);
    if (!dm) continue;
    const name = shortName(names[other] || nameOf(other, session));
    look.found.push({ key, app: 'dms', other, name, text: dm.t, msg: dm.id });
  }
  const key = `talk:${me}`;
  const reply = newest(key, talk.history ?? [], talk.unread, ({ role }) => role === 'assistant');
  const name = shortName(session.ownerName);
  if (reply) look.found.push({ key, app: 'talk', name, text: reply.content, msg: reply.id });
  return look;
}

export const preview = ({ name, text }: Found): string =>
  `${name}: ${cutAt(oneLine(text), PREVIEW_MAX, '…')}`;

/** Any app on the phone can send a tap, so each of its fields is checked. */
export function targetOf(tapped: unknown): Target | null {
  if (!isRecord(tapped) || !tapped.key) return null;
  const { app, other, zoi, msg } = tapped;
  if (app !== 'talk' && app !== 'dms') return null;
  const idOf = (value: unknown) => (isZoi(value) ? String(value) : undefined);
  const message = typeof msg === 'string' && MESSAGE_ID.test(msg) ? msg : undefined;
  return { app, id: idOf(other), zoi: idOf(zoi), msg: message };
}
