import { render } from '../../chrome/screens';
import { isRefusal } from '../../core/answer';
import { fresh, guarded } from '../../core/async';
import { msSince } from '../../core/basics/numbers';
import { isZoi } from '../../core/basics/text';
import { bgCall } from '../../core/command';
import type { Relationship } from '../../core/commands/relationships';
import { services } from '../../core/services';
import { type Contact, session } from '../../core/session';
import { gameLabel, proKind } from '../../world/tie-labels';
import {
  asHousemate,
  type Flags,
  flagsIn,
  isStale,
  kindByFlags,
  kindOf,
  type Tie,
  type TieKind,
} from './tie-kinds';
import { world } from './world';

const READ_GAP_MS = 60_000;

type Table = Record<string, Tie>;

const ties = { table: null as Table | null, owner: null as string | null, readAt: 0, reads: 0 };

/** The played Zoi's ties by the other's id; null until they have been read for that Zoi. */
export const proTies = (): Readonly<Table> | null => (ties.owner === session.ownerId ? ties.table : null);

/** Reads that are still out are dropped with the table. */
export function forgetTies(): void {
  Object.assign(ties, { table: null, owner: null, readAt: 0, reads: ties.reads + 1 });
}

function proHomeKind(id: string, kind: TieKind): TieKind {
  const home = world.homeOf[session.ownerId ?? ''];
  return home && id !== session.ownerId && world.homeOf[id] === home ? asHousemate(kind) : kind;
}

/** Somebody whom the table lacks keeps the kind that their label names. */
export function proKindOf(contact: Contact): TieKind {
  const id = String(contact.entity_id);
  return proTies()?.[id]?.kind ?? proHomeKind(id, proKind(gameLabel(contact)));
}

/** Blanks the labels that no longer hold, so that no screen calls a sour ex a sweetheart. True when one changed. */
export function proRelabel(): boolean {
  let changed = false;
  for (const contact of session.contacts) {
    const [label, tie] = [gameLabel(contact), proTies()?.[contact.entity_id]];
    if (!label) continue;
    const shown = tie && isStale(label, tie) ? '' : label;
    changed ||= shown !== contact.relationship_label;
    Object.assign(contact, { game_label: label, relationship_label: shown });
  }
  return changed;
}

function tableOf(owner: string, list: Relationship[], flagsById: Record<string, Flags>): Table {
  const flagsOf = (id: string, family = false): Flags => ({
    ...flagsById[id],
    ...(family && { family }),
    ...(world.spouseIds[owner] === id && { partner: true }),
  });
  const table: Table = {};
  for (const id of Object.keys(flagsById)) {
    const kind = proHomeKind(id, kindByFlags(flagsOf(id)));
    if (kind) table[id] = { tier: '', kind };
  }
  for (const { target_id, stats, is_family } of list) {
    const id = String(target_id);
    const tier = services.HalcyraVoice?.closeness?.(stats) ?? '';
    const romance = Number(stats?.Romance?.value) || 0;
    table[id] = { tier, romance, kind: proHomeKind(id, kindOf(flagsOf(id, is_family), tier, romance)) };
  }
  return table;
}

/** Starts a read in the background when one is due. The two answers land in either order. */
export function proTiesRead(): void {
  const owner = session.ownerId;
  if (owner !== ties.owner) Object.assign(ties, { table: null, owner, readAt: 0 });
  if (!owner || !isZoi(owner) || msSince(ties.readAt) < READ_GAP_MS) return;
  ties.readAt = Date.now();
  ties.reads++;

  const current = fresh(() => [session.ownerId, ties.reads]);
  let list: Relationship[] | undefined;
  let flags: Record<string, Flags> = {};
  function build(): void {
    if (!list || !current()) return;
    ties.table = tableOf(String(owner), list, flags);
    if (proRelabel()) render();
  }
  guarded('ties', 'the list of ties', async () => {
    const answer = await bgCall('relationships.list', { owner_id: Number(owner) });
    // A refusal says nothing, so an older table stands.
    const refused = !answer || isRefusal(answer);
    if (!refused || !ties.table) list = answer?.relationships ?? [];
    build();
  });
  guarded('ties', 'the flags of ties', async () => {
    const answer = await bgCall('entity.reflect', { entity_id: Number(owner), component: 'Relationship' });
    flags = flagsIn(answer?.relationshipMap);
    build();
  });
}
