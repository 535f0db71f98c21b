/** What each Zoi knows, for the Knows tab. It reads at every drawing and shows its own edits at once. */
import { route } from '../../chrome/screens';
import { orElse } from '../../core/async';
import { isRecord } from '../../core/basics/text';
import type { Knowledge } from '../../core/brain/news';
import { redrawKnows } from '../../screens/people/card/install';
import { link } from '../link';
import { keep, keptFor } from './kept-answers';

const KNOW_MS = 10_000;

const askedAt = new Map<string, number>();
/** The last list received, as JSON: the tab is redrawn only for another one. */
const received = new Map<string, string>();

async function fetchKnows(id: string, forced = false): Promise<void> {
  if (!forced && Date.now() - (askedAt.get(id) ?? -Infinity) < KNOW_MS) return;
  askedAt.set(id, Date.now());
  const list = await orElse(() => link.request('knows', { id }), null);
  if (!Array.isArray(list) || JSON.stringify(list) === received.get(id)) return;
  received.set(id, JSON.stringify(list));
  keep(id, { knows: list.filter(isRecord) });
  redrawKnows();
}

/** Once the game has the edit, the tab gets the game's own list. A failure is not said. */
function edited(sent: Promise<unknown>, zoi?: string | null): true {
  sent.then(() => (zoi ? fetchKnows(String(zoi), true) : undefined)).catch(() => {});
  return true;
}

function keptKnows(id: string) {
  const { knows } = keptFor(id);
  return Array.isArray(knows) ? knows : [];
}

export const knowledge: Knowledge = {
  knownBy(zoi) {
    void fetchKnows(String(zoi));
    return keptKnows(zoi);
  },

  forget(zoi, key) {
    const id = String(zoi);
    keep(id, { knows: keptKnows(id).filter((item) => item.key !== key) });
    // If the game keeps the item after all, its unchanged list has to bring it back.
    const sent = link.request('knows.forget', { id, key: String(key) }).finally(() => received.delete(id));
    return edited(sent, id);
  },

  addKnowledge(zoi, item) {
    edited(link.request('knows.add', { id: String(zoi), item: item ?? {} }), zoi);
    return 'pending';
  },

  setKnowledge: (zoi, key, patch) =>
    edited(link.request('knows.set', { id: String(zoi), key: String(key), patch: patch ?? {} }), zoi),
  editItem: (key, patch) =>
    edited(link.request('knows.item', { key: String(key), patch: patch ?? {} }), route.profileId),
  setUnlinked: (key, id, on) =>
    edited(link.request('knows.unlink', { key: String(key), who: String(id), on: Boolean(on) })),
};
