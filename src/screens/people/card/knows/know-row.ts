import { askConfirm } from '../../../../chrome/dialogs/confirm';
import { tag } from '../../../../chrome/kit/marks';
import { box, classes, fill } from '../../../../chrome/kit/page';
import { segments } from '../../../../chrome/kit/segments';
import { el } from '../../../../core/basics/dom';
import type { Belief, KnownItem } from '../../../../core/brain/news';
import { services } from '../../../../core/services';
import { editRow, type RowLook } from '../../rows/controls';
import { EDITS, removeRow } from '../../rows/edit';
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
  fill(
    line,
    words.flatMap((word, place) => [place > 0 && el('span', 'know-dot', '·'), word]),
  );
}

function drawKnowLinks(namesBox: HTMLElement, item: KnownItem, zoi: string): void {
  const unlinked = (item.unlinked ?? []).map(String);
  linkLines(namesBox, knowIds(item.people, linkedNames(item.what ?? ''), zoi), unlinked, (id, linked) => {
    services.HalcyraNews?.setUnlinked?.(knowKey(item), id, !linked);
    item.unlinked = linked ? unlinked.filter((other) => other !== id) : [...unlinked, id];
    profileSaved();
    drawKnowLinks(namesBox, item, zoi);
  });
}

function beliefChoice(item: KnownItem, zoi: string, source: HTMLElement): HTMLElement {
  const choices = BELIEFS.map((code) => [code, BELIEF_SHORT[code]] as const);
  function set(believes: Belief): void {
    knowApi()?.setKnowledge?.(zoi, knowKey(item), { believes });
    item.believesKey = believes;
    profileSaved();
    drawSource(source, item, true);
  }
  return keepKeyboard(segments('Belief', choices, { get: () => beliefOf(item), set }));
}

function askToRemove(row: HTMLElement, key: string, zoi: string, removed: () => void): void {
  const stillOpen = sameCard();
  askConfirm({
    title: 'Remove this from what they know?',
    msg: `Only what ${nameOnCard(zoi)} knows changes; other Ruza keep what they know.`,
    yes: 'Remove',
    onYes() {
      if (!stillOpen()) return;
      knowApi()?.forget?.(zoi, key);
      removeRow(row);
      profileSaved();
      removed();
    },
  });
}

/** One thing that a Zoi knows. `item` is the row's own copy, which follows the changes made here. */
export function knowRow(item: KnownItem, zoi: string, redraw: () => void): HTMLElement {
  const key = knowKey(item);
  const [source, names] = [el('div', 'know-source'), el('div', 'pf-links')];
  // Nobody doubts their own eyes, so there the word would say nothing.
  drawSource(source, item, !item.firstHand || beliefOf(item) !== 'yes');
  drawKnowLinks(names, item, zoi);
  if (!knowApi())
    return box('div', 'pf-row', [box('div', 'pf-main', [el('div', 'pf-value', item.what), source, names])]);

  EDITS[`know.${key}`] = {
    get: () => item.what ?? '',
    set(text) {
      if (!text) return;
      if (knowApi()?.editItem?.(key, { text })) item.what = text;
      profileSaved();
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
