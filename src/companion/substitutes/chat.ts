/** What the screens ask of the brain's Talk module: the settings, Talk's summary, feelings and bonds. */
import { orElse } from '../../core/async';
import { isRecord } from '../../core/basics/text';
import type { ChatBrain } from '../../core/brain/chat';
import { device } from '../../core/host-env';
import { gameWasAway } from '../link';
import type { ResultOf } from '../link/protocol/ops';
import { ask, originNow } from '../outbox/ask';
import { forgetTexts } from '../outbox/bubbles';
import { tellNow } from '../outbox/changes';
import { updateSettings } from '../outbox/pending-settings';
import { failureWords, timedOut } from '../outbox/words';
import { copyOf, replica } from '../replica/record';

/**
 * Spread into each answer that stands for a request which brought none, so it must stay unchanged.
 */
const NOT_OK = { ok: false };
/**
 * Put before each kept bond's key. forgetBonds finds the bonds by it, so bondGet and forgetBonds
 * must share it.
 */
const BOND = 'hc_bond_';

/** The game's answer; without one `nothing`, which says whether the game was away when the request failed. */
const outcome = <T extends { ok: boolean }>(asked: Promise<T>, nothing: T): Promise<T> =>
  asked.then(
    (answer) => answer || { ...nothing },
    (failure) => ({
      ...nothing,
      offline: gameWasAway(failure),
      error: timedOut(failure) ? failureWords(failure) : undefined,
    }),
  );

/**
 * Asks the game first and keeps a good answer on the device. Without one, the kept copy comes back
 * marked `stale`, and with no usable copy either, only `offline: true`.
 */
async function bondGet(id: string): Promise<ResultOf<'bond.get'>> {
  const key = BOND + id;
  const answer = await orElse(() => ask('bond.get', { id: String(id) }), null);
  if (answer) device.setJson(key, answer);
  const kept = answer ? null : device.getJson(key);
  return answer || (isRecord(kept) ? { ...kept, stale: true } : { offline: true });
}

/**
 * Other keys on the device stay, since only those that start with the bond prefix are removed.
 */
export function forgetBonds(): void {
  for (const key of device.keys()) if (key.startsWith(BOND)) device.remove(key);
}

/**
 * An answer without `data` counts as none. The replica's copy is found by `id` alone, so `other`
 * plays no part in it, and the last resort has empty lists that a caller can loop over.
 */
async function gameMemories(id: string, other?: string): Promise<ResultOf<'gameMem'>> {
  const answer = await orElse(() => ask('gameMem', { id: String(id), other }), null);
  if (answer?.data) return answer;
  return copyOf(replica.gameMem[id]) ?? { text: '', data: { milestones: [], people: [] } };
}

function clearTalk(zoi: string) {
  // Both are read before the request goes out, so the callback clears texts of the save in which
  // the clearing was asked for, even if another has come since.
  const [who, saveId] = [String(zoi), originNow()?.saveId];
  return tellNow('talk.clear', { who }, () => {
    replica.talk.chats = replica.talk.chats.filter((chat) => String(chat.who) !== who);
    forgetTexts(
      ({ scope, origin }) => scope === 'talk' && origin.saveId === saveId && origin.ownerId === who,
    );
  });
}

export const chat: ChatBrain = {
  getCfg: () => copyOf(replica.cfg),
  update: updateSettings,

  unread: () => Boolean(replica.talk.unread),
  // The replica holds a flag here and no number, so the count is 0 or 1.
  unreadCount: () => (replica.talk.unread ? 1 : 0),
  // A missing or non-numeric length becomes 0.
  historyLength: () => Number(replica.talk.historyLength) || 0,
  talkChats: async () => copyOf(replica.talk.chats),
  clearTalk,
  foldTalk: (all) => ask('talk.fold', { all: Boolean(all) }),

  feelingsData: async (id) =>
    (await orElse(() => ask('feelings', { id }), null)) || (copyOf(replica.feelings[id]) ?? null),
  gameMemories,
  bondGet,
  bondSet: (id, key, custom) => outcome(ask('bond.set', { id: String(id), key, custom }), NOT_OK),
  bondEdit: (id, edit) => tellNow('bond.edit', { id: String(id), edit }),
  // Without `who` the request carries a null id. A failed reset reports a count of 0.
  bondReset: (who) => outcome(ask('bond.reset', { id: who ? String(who) : null }), { ...NOT_OK, count: 0 }),
};
