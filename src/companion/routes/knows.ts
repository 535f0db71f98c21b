/** What each Zoi knows, for the Knows tab. It reads at every drawing, and edits are made now or never. */
import { route } from '../../chrome/screens';
import { orElse } from '../../core/async';
import { msSince } from '../../core/basics/numbers';
import { isRecord } from '../../core/basics/text';
import type { Knowledge, KnownItem } from '../../core/brain/news';
import { redrawKnows } from '../../screens/people/card/install';
import { link } from '../link';
import type { ArgsOf, OpName } from '../link/protocol/ops';
import { tellNow } from '../outbox/changes';
import { keep, keptFor } from './kept-answers';

const KNOW_MS = 10_000;

const askedAt = new Map<string, number>();

export const askKnowsAnew = (): void => askedAt.clear();

function keptKnows(id: string): KnownItem[] {
  const { knows } = keptFor(id);
  return Array.isArray(knows) ? knows : [];
}

function show(id: string, knows: KnownItem[]): void {
  if (JSON.stringify(knows) === JSON.stringify(keptKnows(id))) return;
  keep(id, { knows });
  redrawKnows();
}

async function fetchKnows(id: string, forced = false): Promise<void> {
  if (!forced && msSince(askedAt.get(id) ?? -Infinity) < KNOW_MS) return;
  askedAt.set(id, Date.now());
  const list = await orElse(() => link.request('knows', { id }), null);
  if (Array.isArray(list)) show(id, list.filter(isRecord));
}

/** "Done" comes after the game's own list, so that nobody says "Saved." over an old one. */
async function edit<Name extends OpName>(
  op: Name,
  args: ArgsOf<Name>,
  zoi: string | null,
): Promise<{ ok: boolean }> {
  const outcome = await tellNow(op, args);
  if (outcome.ok && zoi) await fetchKnows(zoi, true);
  return outcome;
}

/** A sentence shows as it was typed while the game is asked. Gives the one that stood there. */
function reword(id: string, key: string, what = ''): string | undefined {
  const items = keptKnows(id);
  show(
    id,
    items.map((item) => (item.key === key ? { ...item, what } : item)),
  );
  return items.find((item) => item.key === key)?.what;
}

export const knowledge: Knowledge = {
  knownBy(zoi) {
    void fetchKnows(zoi);
    return keptKnows(zoi);
  },
  forget: (id, key) => edit('knows.forget', { id, key }, id),
  addKnowledge: (id, item) => edit('knows.add', { id, item }, id),
  setKnowledge: (id, key, patch) => edit('knows.set', { id, key, patch }, id),
  setUnlinked: (key, who, on) => edit('knows.unlink', { key, who, on }, route.profileId),

  async editItem(key, patch) {
    const id = route.profileId ?? '';
    const before = reword(id, key, patch.text);
    const outcome = await edit('knows.item', { key, patch }, id);
    if (!outcome.ok) reword(id, key, before);
    return outcome;
  },
};
