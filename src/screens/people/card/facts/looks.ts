/*
 * Draws the looks rows of a card twice: first from an empty record, then from the looks module's
 * answer when one comes.
 */
import { $ } from '../../../../core/basics/dom';
import { isZoi } from '../../../../core/basics/text';
import { door } from '../../../../core/door';
import { kvRows } from '../../rows/values';
import { type Card, landed } from '../open-card';
import { lookRows } from './facts-words';

export function drawLooks(card: Card): void {
  const rowsBox = $('pf-looks-rows');
  // Comes before the guard, so a card that cannot be read still gets its rows.
  kvRows(rowsBox, lookRows({}), false, true);
  if (!isZoi(card.id) || !door.has('looks', 'parts')) return;
  const read = () => door.looks.parts(card.id, card.name);
  landed(card, 'looks', read, (looks) => looks && kvRows(rowsBox, lookRows(looks)));
}
