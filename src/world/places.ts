import { isZoi } from '../core/basics/text';
import { call } from '../core/command';
import type { Visitor } from '../core/commands/town';
import { gameLoadSeq } from '../core/host-env';
import { log } from '../core/log';
import { session } from '../core/session';

type SiteNames = Record<string, string>;

interface Place {
  id: string;
  /** Empty when the game has no name for it. */
  name: string;
  visitors: Visitor[];
  outdoor: boolean;
}

const OUTDOOR_SITE = /_Out\d|Street/i;

let siteNames: { load: number; names: SiteNames } | null = null;

/** Display names by site id, read once for each loaded city. Another save may name the same site otherwise. */
export async function siteMap(): Promise<SiteNames> {
  const load = gameLoadSeq();
  if (siteNames?.load === load) return siteNames.names;
  const answer = await call('world.get_loaded_sites');
  const named = (answer?.sites ?? []).flatMap(({ id, l10n }) => (id ? [[id, l10n || id] as const] : []));
  const names = Object.fromEntries(named);
  if (named.length > 0) siteNames = { load, names };
  return names;
}

/** Where the played Zoi is. */
export async function whereOwner(): Promise<Place | null> {
  const [here, names] = await Promise.all([call('site.get_visitors'), siteMap()]);
  const id = here?.site_id;
  if (!id) return null;
  // Another city has been loaded: the next look reads its names.
  if (!names[id]) siteNames = null;
  return { id, name: names[id] ?? '', visitors: here.visitors ?? [], outdoor: OUTDOOR_SITE.test(id) };
}

/** The name of the place where both are, or the empty text. The game only tells who is with the played Zoi. */
export async function togetherAt(sender: string, responder: string): Promise<string> {
  if (sender !== session.ownerId || !isZoi(responder)) return '';
  const place = await whereOwner();
  // A street is too big for two people on it to see each other.
  if (!place || place.outdoor) return '';
  // Not by the contacts' places: their list may be hours old.
  const together = place.visitors.some(({ entity_id }) => String(entity_id) === responder);
  log.debug('dm', 'together check', { mine: place.name || place.id, together });
  return together ? place.name || 'the same place' : '';
}
