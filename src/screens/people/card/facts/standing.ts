/*
 * Draws the bars for how the played Zoi stands toward the Zoi on the card. The bars are built once
 * for each profile scope and shown without values; the game's answer then fills those same bars.
 * ROWS and bars run in parallel, so a bar is found by the place of its kind in ROWS.
 */
import { fill } from '../../../../chrome/kit/page';
import { $, setHidden } from '../../../../core/basics/dom';
import { call } from '../../../../core/command';
import type { RelationshipStats } from '../../../../core/commands/relationships';
import { door } from '../../../../core/door';
import {
  REL_BUSINESS,
  REL_FAMILY,
  REL_FRIENDSHIP,
  REL_ROMANCE,
  type RelRow,
} from '../../../../world/relation-tiers';
import { type Bar, relationBar } from '../../rows/bars';
import { changedFor, profileScope } from '../../rows/scope';
import { type Card, landed } from '../open-card';
import { pairOn } from './no-romance';

type Stat = RelationshipStats[string];

/**
 * False for a missing stat and for a value that is not a finite number, but true for 0.
 */
const isGiven = (stat: Stat): boolean => Number.isFinite(stat?.value);

/** The bars in their order, each with when it shows. */
const ROWS: [kind: RelRow, shown: (stat: Stat, id: string) => boolean][] = [
  [REL_FRIENDSHIP, () => true],
  [REL_ROMANCE, (stat, id) => isGiven(stat) && !door.people.tooYoung(id)],
  // The game keeps a plain 0 for everyone who is not family.
  [REL_FAMILY, (stat) => isGiven(stat) && Boolean(stat?.value || stat?.level)],
  [REL_BUSINESS, () => true],
];

let bars: Bar[] = [];

function showStats(stats: RelationshipStats, id: string): void {
  for (const [place, [{ k }, shown]] of ROWS.entries()) {
    const [bar, stat] = [bars[place], stats[k]];
    if (!bar) continue;
    setHidden(bar.row, !shown(stat, id));
    // A stat that was not given is passed as null, which keeps it apart from a real 0.
    bar.show(isGiven(stat) ? Number(stat?.value) : null);
  }
}

/** How the played Zoi stands toward the Zoi on the card. The other side's values are their own. */
export function drawProfileStanding(card: Card): void {
  if (changedFor($('pf-stand-bars'), profileScope())) {
    bars = ROWS.map(([kind]) => relationBar(kind, `standing:${kind.k}`, `standing-bar:${kind.k}`));
    // With no stats, friendship and business show while romance and family stay hidden until an
    // answer brings them.
    showStats({}, card.id);
    fill(
      $('pf-stand-bars'),
      bars.map(({ row }) => row),
    );
  }
  // Without a pair the owner is undefined, so nothing is asked and the bars keep their empty
  // state.
  const [owner, target] = pairOn(card) ?? [];
  if (!owner) return;
  const read = () =>
    call('relationships.get_value_between', { owner_id: Number(owner), target_id: Number(target) });
  landed(card, 'standing', read, (answer) => answer?.stats && showStats(answer.stats, card.id));
}
