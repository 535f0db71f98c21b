/*
 * Shows the played Zoi's family on that Zoi's own card and keeps the box hidden on other kinds of
 * card. The first draw in a profile scope puts a placeholder in the box; the people read is then
 * handed to landed, and its answer goes through showFamily. Rows are rebuilt only when something
 * they display has changed.
 */
import { tag } from '../../../../chrome/kit/marks';
import { fill } from '../../../../chrome/kit/page';
import { row } from '../../../../chrome/kit/rows';
import { $, setHidden } from '../../../../core/basics/dom';
import { avatar } from '../../../../world/portraits/avatar';
import { portraitSources } from '../../../../world/portraits/sources';
import { openProfile } from '../../../open-profile';
import { loadPeople, type Person } from '../../people-read';
import { nameOnCard } from '../../rows/links';
import { profileReveal } from '../../rows/motion';
import { changedFor, forgetShown, profileScope } from '../../rows/scope';
import { DASH, dimLine } from '../../rows/values';
import { type Card, landed } from '../open-card';

const memberRow = ({ id, label }: Person): HTMLElement =>
  row({
    lead: avatar(id, portraitSources(id)),
    title: nameOnCard(id),
    under: label && tag(label),
    oneLine: true,
    chevron: true,
    onTap: () => openProfile(id),
  });

function showFamily(family: readonly Person[] = []): void {
  const rowsBox = $('pf-family-rows');
  // Names, labels and portrait sources are compared along with the ids, so a new nickname or
  // portrait redraws the rows even when the same people are listed.
  const shown = family.map(({ id, label }) => [id, nameOnCard(id), label, portraitSources(id)]);
  if (!changedFor(rowsBox, profileScope(), shown)) return;
  fill(rowsBox, family.length > 0 ? family.map(memberRow) : [dimLine(DASH)]);
  profileReveal(rowsBox, 'family');
}

/** The game tells only the played Zoi's family, so no other card shows this part. */
export function drawFamily(card: Card): void {
  setHidden($('pf-family-card'), card.kind !== 'own');
  if (card.kind !== 'own') return;
  if (changedFor($('pf-family-card'), profileScope())) {
    // Forgets what the rows box last showed, so the coming answer is not taken as already drawn
    // and left behind the placeholder.
    forgetShown($('pf-family-rows'));
    fill($('pf-family-rows'), [dimLine('Reading who they know...')]);
  }
  landed(card, 'family', loadPeople, (people) => showFamily(people?.family), showFamily);
}
