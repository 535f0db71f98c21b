import { render } from '../../chrome/screens';
import { nameIn } from '../../conversations/names';
import { keyOf, otherId } from '../../conversations/pair';
import { shownCount } from '../../conversations/shown';
import { guarded, sameLoad } from '../../core/async';
import { errorText } from '../../core/basics/text';
import { dayLabel } from '../../core/clock';
import { saveGame, saveState } from '../../core/host-env';
import { log } from '../../core/log';
import type { Conversation } from '../../core/records/conversation';
import type { Settings } from '../../core/records/settings-record';
import { services } from '../../core/services';
import { clock } from '../../core/session';
import { sharedCfg } from '../../core/settings';
import { chatOf } from './chat-state';
import { convos, isStored } from './records';

declare module '../../core/host-env' {
  interface SaveState {
    /** Game days turned since the last compaction. */
    hcFoldDays?: number;
  }
}

const FOLD_EVERY_DAYS = 7;
const DM_MAX = 300;

interface ClockRead {
  day: string;
  hour: number;
}

const week = { lastRead: null as ClockRead | null, compacting: false };

/** Has the memory fold the chat's older texts into both Ruza; true when it did. */
export async function foldChat(
  conv: Conversation,
  cfg: Readonly<Settings>,
  force: boolean,
  day = dayLabel(),
): Promise<boolean> {
  const names = Object.fromEntries(conv.ids.map((id) => [id, nameIn(conv, id)]));
  return Boolean(await services.HalcyraMemory?.maybeFoldConv?.(conv, keyOf(conv), names, cfg, force, day));
}

/** Takes the oldest messages off a long chat, but only those that both Ruza keep as memories. Gives how many. */
export function trimDm(conv: Conversation): number {
  const memory = services.HalcyraMemory;
  const key = keyOf(conv);
  const chat = chatOf(key);
  if (!memory?.start || !memory.mem || conv.msgs.length <= DM_MAX) return 0;
  if (chat.running || memory.isFolding?.(key) || !isStored(conv)) return 0;

  const sides = conv.ids.map((zoi) => ({
    zoi,
    folded: Number(memory.start?.(zoi, otherId(conv, zoi), key)),
  }));
  const cut = Math.min(conv.msgs.length - DM_MAX, ...sides.map(({ folded }) => folded));
  if (!(cut > 0)) return 0;

  conv.msgs.splice(0, cut);
  for (const { zoi, folded } of sides) {
    const record = memory.mem(zoi, otherId(conv, zoi), true);
    if (!record) continue;
    record.upto ??= {};
    record.upto[key] = folded - cut;
  }
  const shown = shownCount.get(key);
  if (shown !== undefined) shownCount.set(key, Math.max(0, shown - cut));
  log.info('memory', `trimmed ${cut} old texts from a DM (kept as memories)`, {
    conv: key,
    left: conv.msgs.length,
  });
  return cut;
}

async function compact(why: string): Promise<void> {
  const chats = Object.values(convos());
  const day = dayLabel();
  const inSameLoad = sameLoad();
  const folded = { dms: 0, talks: 0 };
  let moved = false;
  log.info('memory', `compaction start (${why})`, { conversations: chats.length });

  for (const conv of chats) {
    moved ||= !inSameLoad() || !isStored(conv);
    if (moved || conv.msgs.length === 0 || chatOf(keyOf(conv)).running) continue;
    if (await foldChat(conv, sharedCfg(), true, day)) folded.dms++;
    guarded('memory', 'trim', () => trimDm(conv));
  }
  if (moved || !inSameLoad()) log.info('memory', 'compaction left: another save was loaded');
  else folded.talks = (await services.HalcyraChat?.foldAllTalk?.()) ?? 0;
  log.info('memory', 'compaction done', folded);
  saveGame();
  render();
}

/** Folds and trims every chat, one at a time. False when it could not start. */
function compactAll(why: string): boolean {
  if (week.compacting || !services.HalcyraMemory || !sharedCfg().url) return false;
  week.compacting = true;
  compact(why)
    .catch((error) => log.warn('memory', 'compaction stopped', { error: errorText(error) }))
    .finally(() => {
      week.compacting = false;
    });
  return true;
}

const dayTurned = (before: ClockRead, now: ClockRead): boolean =>
  Boolean(before.day && now.day && before.day !== now.day) || now.hour < before.hour;

/** After each read of the clock: counts the days that turn, and compacts once a week. */
export function checkNewDay(): void {
  const before = week.lastRead;
  const now = { day: clock.day_of_week, hour: clock.hour ?? 0 };
  week.lastRead = now;
  if (!before || !dayTurned(before, now)) return;
  const state = saveState();
  state.hcFoldDays = (Number(state.hcFoldDays) || 0) + 1;
  if (state.hcFoldDays < FOLD_EVERY_DAYS) return;
  if (compactAll(`new week: ${now.day || `hour ${now.hour}`}`)) state.hcFoldDays = 0;
}

/** The next read of the clock is a first one again, and turns no day. */
export function forgetLastDay(): void {
  week.lastRead = null;
}
