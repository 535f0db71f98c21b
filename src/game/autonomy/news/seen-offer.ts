import { gameLoadSeq, saveRead } from '../../../core/host-env';
import { services } from '../../../core/services';
import { clock } from '../../../core/session';
import { whoKnows } from './rules';

const ITEMS_LOOKED_AT = 40;
const FRESH_DAYS = 1;

/** `primed` once the items that came with the save have been marked. */
const offersOf = (load: number | null) => ({ load, primed: false, offered: new Set<string>() });

let offers = offersOf(null);

/** Offers the reactions what somebody has just seen or heard: each item once, and none that came with the save. */
export function offerSeen(): void {
  if (!saveRead()) return;
  if (offers.load !== gameLoadSeq()) offers = offersOf(gameLoadSeq());
  const hub = services.HalcyraReactions?.hub;
  const today = clock.dayNum;
  if (!hub?.onSeen || (offers.primed && today === null)) return;

  for (const item of (services.HalcyraNews?.list?.() ?? []).slice(0, ITEMS_LOOKED_AT)) {
    if (item.probe || item.old || !item.key || offers.offered.has(item.key)) continue;
    const who = whoKnows(item);
    if (who.witnesses.length + who.hearers.length === 0) continue;
    offers.offered.add(item.key);
    const found = item.found?.day;
    const isFresh = today !== null && typeof found === 'number' && today - found <= FRESH_DAYS;
    if (offers.primed && isFresh) hub.onSeen(item, who);
  }
  offers.primed = true;
}
