// The hooks that several of the brain's modules are given. The modules are set up before the game has handed over
// a save, so each hook looks at the save, the clock and the played Zoi only when it is called.

import { bgCall } from '../../core/command';
import type { Ask } from '../../core/commands';
import type { Relationship } from '../../core/commands/relationships';
import { saveGame } from '../../core/host-env';
import { log } from '../../core/log';
import type { BondChange } from '../../core/records/conversation';
import { services } from '../../core/services';
import { session } from '../../core/session';
import { nudgeBond } from '../social/bond/nudge';

const LEVELS = ['debug', 'info', 'warn', 'error'] as const;

export const played = (): string | null => session.ownerId;

export const logOf =
  (source: string) =>
  (what: string, data?: unknown): void =>
    log.info(source, what, data);

export const levelledLogOf =
  (source: string) =>
  (level: string, what: string, data?: unknown): void =>
    log[LEVELS.find((known) => known === level) ?? 'info'](source, what, data);

export const listIn = <T>(given: T[] | undefined): T[] => (Array.isArray(given) ? given : []);

/** How `a` stands toward `b`; nothing in it when the game does not say. */
export async function statsBetween(ask: Ask, a: string, b: string) {
  const answer = await ask('relationships.get_value_between', { owner_id: Number(a), target_id: Number(b) });
  return answer?.stats ?? {};
}

export const friendship = async (ask: Ask, a: string, b: string): Promise<number> =>
  (await statsBetween(ask, a, b)).Friendship?.value ?? 0;

export const relationshipsOf = async (id: string): Promise<Relationship[]> =>
  listIn((await bgCall('relationships.list', { owner_id: Number(id) }))?.relationships);

/** Empty while unread. */
export const tie = (a: string, b: string): string => services.HalcyraTies?.tie?.(String(a), String(b)) ?? '';

/** A short question to the AI, asked by the brain. */
export async function small(...question: unknown[]): Promise<unknown> {
  if (!services.HalcyraChat?.askSmall) throw new Error('no chat');
  return services.HalcyraChat.askSmall(...question);
}

export const bond = (a: string, b: string, change: BondChange | null) =>
  nudgeBond(null, String(a), String(b), change);

export function remember(a: string, b: string, textA?: string, textB?: string, pinned?: boolean): void {
  const memory = services.HalcyraMemory;
  if (!memory?.addItem) return;
  const options = { auto: true, pinned: Boolean(pinned) };
  if (textA) memory.addItem(a, b, textA, options);
  if (textB) memory.addItem(b, a, textB, options);
  saveGame();
}

/** The title is the cause as well, unless one is given. */
export const moodFrom =
  (cause?: string) => (zoi: string, kind: string, level: number, title: string, sentence: string) =>
    services.HalcyraActions?.mood?.(kind, level, zoi, cause ?? title, sentence, title) ?? null;

/** Makes the value at its first use, and keeps it. While `make` gives nothing, it is asked again. */
export function once<T>(make: () => T): () => T {
  let made: T | undefined;
  return () => (made ??= make());
}
