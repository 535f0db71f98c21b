/*
 * Two marks on a single text, a tapback and a place in memory; both change the text in place and
 * end with commit.
 */
import type { TapbackKind } from '../../../src/core/records/conversation';
import { memory } from '../memory';
import { openMemory, PLAYER, presentLabel } from '../memory/store';
import { globals } from '../surroundings';
import { oneLine } from '../words';
import { isPlayers, playerName, type Talk, type Text } from './chats';
import { commit } from './exchange';

/** Null takes the player's tapback away. */
export function react(text: Text, kind: TapbackKind | null): void {
  text.rx ??= {};
  if (kind) {
    // Tapbacks are keyed by who gave them, so a second kind from the player replaces the first.
    text.rx[PLAYER] = kind;
    globals.HalcyraChatKit?.pop(text.id, true);
  } else delete text.rx[PLAYER];
  commit();
}

/** Pins a text in the Zoi's memory, or takes it out again. */
export function toggleRemembered({ zoi }: Talk, text: Text): void {
  // This wording is also the key by which the else branch finds the item again, so both directions
  // have to build it alike.
  const line = `${isPlayers(text) ? playerName() : 'I'} said: "${oneLine(text.t)}"`;
  const record = openMemory(zoi, PLAYER);
  text.mem = !text.mem;
  if (text.mem) memory.addItem(zoi, PLAYER, line, { pinned: true, day: presentLabel() });
  else record.items = record.items.filter(({ t }) => t !== line);
  commit();
}
