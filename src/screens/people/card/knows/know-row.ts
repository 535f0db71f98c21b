/*
 * Builds one row of what a Zoi knows: the text, its source and belief, and links to the people it
 * names. When the news module can take changes the row is editable, otherwise it is plain. Link
 * and belief changes are shown at once and put back if the module refuses them; a removal waits
 * until the host is done. The row works on its own copy of the item, which these handlers keep in
 * step with the screen.
 */
import { askConfirm } from '../../../../chrome/dialogs/confirm';
import { tag } from '../../../../chrome/kit/marks';
import { box, classes, fill } from '../../../../chrome/kit/page';
import { drawSegments, segments } from '../../../../chrome/kit/segments';
import { isNamed } from '../../../../conversations/names';
import { el } from '../../../../core/basics/dom';
import type { Belief, KnownItem } from '../../../../core/brain/news';
import { whenHostDone } from '../../../../core/host-done';
import { services } from '../../../../core/services';
import { editRow, type RowLook } from '../../rows/controls';
import { EDITS, giveBack, removeRow } from '../../rows/edit';
import { feelingsLocked } from '../../rows/feelings';
import { keepKeyboard, linkedNames, linkLines, nameOnCard } from '../../rows/links';
import { profileSaved } from '../../rows/values';
import { sameCard } from '../open-card';
import { BELIEF_SHORT, BELIEFS, beliefOf, knowIds, knowKey } from './knows-model';

const CHANGES = ['setKnowledge', 'editItem', 'forget', 'addKnowledge'] as const;

export const SENTENCE: RowLook = { hint: 'Write what they know', max: 240, single: true };

/** The news module, when the player may change what Ruza know. */
export function knowApi(): typeof services.HalcyraNews {
  const news = services.HalcyraNews;
  // All four functions must be there, so the player is not offered a row that could only be
  // changed in part.
  return !feelingsLocked() && CHANGES.every((name) => news?.[name]) ? news : undefined;
}

/** How they know it, since when, and whether they believe it. */
function drawSource(line: HTMLElement, item: KnownItem, withBelief: boolean): void {
  const belief = beliefOf(item);
  const words = [
    item.tag && tag(item.tag),
    item.day && el('span', '', item.day),
    withBelief && el('span', classes('know-belief', belief !== 'yes' && 'strong'), BELIEF_SHORT[belief]),
  ].filter(Boolean);
  // A dot goes before each word but the first: three parts give word, dot, word, dot, word, and a
  // part that is missing leaves no stray dot.
  fill(
    line,
    words.flatMap((word, place) => [place > 0 && el('span', 'know-dot', '·'), word]),
  );
}

function drawKnowLinks(namesBox: HTMLElement, item: KnownItem, zoi: string): void {
  const unlinked = (item.unlinked ?? []).map(String);
  function show(ids: string[]): void {
    // The copy is changed before drawing again, because the new draw reads its unlinked ids from
    // it.
    item.unlinked = ids;
    drawKnowLinks(namesBox, item, zoi);
  }
  // People listed on the item are joined with those found in its text; the knower and ids without
  // a name are dropped.
  const named = knowIds(item.people, linkedNames(item.what ?? ''), zoi).filter(isNamed);
  linkLines(namesBox, named, unlinked, (id, linked) => {
    // Goes to the news module directly instead of through knowApi, so links can be switched on a
    // row that is otherwise read-only.
    const answer = services.HalcyraNews?.setUnlinked?.(knowKey(item), id, !linked);
    show(linked ? unlinked.filter((other) => other !== id) : [...unlinked, id]);
    // The unlinked list from before the tap is still held here, so a refusal restores exactly
    // that.
    profileSaved(answer, { refused: () => show(unlinked) });
  });
}

function beliefChoice(item: KnownItem, zoi: string, source: HTMLElement): HTMLElement {
  const choices = BELIEFS.map((code) => [code, BELIEF_SHORT[code]] as const);
  function show(believes: Belief): void {
    item.believesKey = believes;
    drawSource(source, item, true);
    drawSegments(choice, believes);
  }
  function set(believes: Belief): void {
    // Read before show overwrites the copy, or a refusal would have nothing to go back to.
    const before = beliefOf(item);
    const answer = knowApi()?.setKnowledge?.(zoi, knowKey(item), { believes });
    show(believes);
    profileSaved(answer, { refused: () => show(before) });
  }
  const choice = keepKeyboard(segments('Belief', choices, { get: () => beliefOf(item), set }));
  return choice;
}

function askToRemove(row: HTMLElement, key: string, zoi: string, removed: () => void): void {
  const stillOpen = sameCard();
  askConfirm({
    title: 'Remove this from what they know?',
    msg: `Only what ${nameOnCard(zoi)} knows changes; other Ruza keep what they know.`,
    yes: 'Remove',
    onYes() {
      // The dialog can outlive the card, so a late yes on another card removes nothing.
      if (!stillOpen()) return;
      const answer = knowApi()?.forget?.(zoi, key);
      profileSaved(answer);
      whenHostDone(answer, () => {
        // Checked again because the card may also change while the host works; the removal itself
        // still stands.
        if (!stillOpen()) return;
        removeRow(row);
        removed();
      });
    },
  });
}

/** One thing that a Zoi knows. `item` is the row's own copy, which follows the changes made here. */
export function knowRow(item: KnownItem, zoi: string, redraw: () => void): HTMLElement {
  // Taken once, so the edit entry, the row and the removal all name the same item.
  const key = knowKey(item);
  const [source, names] = [el('div', 'know-source'), el('div', 'pf-links')];
  // Nobody doubts their own eyes, so there the word would say nothing.
  drawSource(source, item, !item.firstHand || beliefOf(item) !== 'yes');
  drawKnowLinks(names, item, zoi);
  // The plain row keeps its source and links, but has no belief choice and no remove button.
  if (!knowApi())
    return box('div', 'pf-row', [box('div', 'pf-main', [el('div', 'pf-value', item.what), source, names])]);

  EDITS[`know.${key}`] = {
    get: () => item.what ?? '',
    set(text) {
      // Emptying the text sends nothing; removing an item goes through its own button and
      // question.
      if (!text) return;
      // An empty answer, or a module that has gone meanwhile, becomes false, so that it counts as
      // a refusal and the typed words are given back.
      const taken = Promise.resolve(knowApi()?.editItem?.(key, { text })).then((answer) => answer || false);
      profileSaved(taken, { refused: () => giveBack(`know.${key}`, text) });
    },
    closed: redraw,
  };
  const row: HTMLElement = editRow(`know.${key}`, {
    ...SENTENCE,
    extras: [source, beliefChoice(item, zoi, source), names],
    remove: ['Remove this', () => askToRemove(row, key, zoi, redraw)],
  });
  return row;
}
