import { render } from '../chrome/screens';
import { call } from '../core/command';
import type { Conversation } from '../core/conversation';
import { door } from '../core/door';
import { PREVIEW } from '../core/host-env';
import { contactById, session } from '../core/session';
import { firstWord, fullName, isZoi } from '../core/text';
import { goneSet, world } from '../game/town/world';

const NAME_ASK_GAP_MS = 600_000;

const nameAsked = new Map<string, number>();

/** The full name as the game tells it; empty when it does not. */
export async function nameFromGame(id: string): Promise<string> {
  const cached = session.nameCache[id];
  if (cached) return cached;
  const info = await call<{ first_name: string; last_name: string; name: string }>(
    'entity.get_character_info',
    { entity_id: Number(id) },
  );
  const name = fullName(info ?? {}) || info?.name || '';
  if (name) session.nameCache[id] = name;
  return name;
}

async function learnName(id: string): Promise<void> {
  if (!world.landed) await goneSet().catch(() => {});
  if (world.aliveIds?.[id] && (await nameFromGame(id))) render();
}

/** Asks the game for a name that a screen lacks, and redraws when it comes. */
function nameLater(id: string): void {
  if (PREVIEW || !isZoi(id)) return;
  if (Date.now() - (nameAsked.get(id) ?? -Infinity) < NAME_ASK_GAP_MS) return;
  nameAsked.set(id, Date.now());
  learnName(id).catch(() => {});
}

/** The real full name, which is what the AI is given. */
export function nameIn(conv: Conversation | null, id: string): string {
  const contact = contactById(id);
  if (contact) return fullName(contact);
  if (id === session.ownerId) return session.ownerName;
  const name = conv?.names[id] || session.known[id]?.name || session.nameCache[id];
  if (name) return name;
  nameLater(id);
  return 'Unknown';
}

export const firstName = (conv: Conversation | null, id: string): string => firstWord(nameIn(conv, id));

/** The name a screen shows: the played Zoi's nickname for them comes first. */
export const shownName = (conv: Conversation | null, id: string): string =>
  (session.ownerId && door.memory.nickname(session.ownerId, id)) || nameIn(conv, id);
