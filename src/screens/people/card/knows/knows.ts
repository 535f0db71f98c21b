import { route } from '../../../../chrome/screens';
import { $, setHidden } from '../../../../core/basics/dom';
import { isZoi } from '../../../../core/basics/text';
import type { NewKnowledge } from '../../../../core/brain/news';
import { services } from '../../../../core/services';
import { editRow, replaceRows } from '../../rows/controls';
import { commitEdits, EDITS, openRowsIn, rowsIn, startEdit } from '../../rows/edit';
import { linkedNames, nameOnCard } from '../../rows/links';
import { changedFor, forgetShown, profileScope } from '../../rows/scope';
import { dimLine, profileSaved } from '../../rows/values';
import { knowApi, knowRow, SENTENCE } from './know-row';
import { knowIds, knowKey } from './knows-model';

const DRAFT_KEY = 'know.draft';

/** The row for a new item is open. */
let knowsDraft = false;

export const forgetKnowsShown = (): void => forgetShown($('pf-knows-rows'));

/** Runs a turn after a row has closed, and by then another card may show. */
function redrawOpenCard(): void {
  forgetKnowsShown();
  if (route.profileId) drawProfileKnows(route.profileId);
}

function knowDraftRow(id: string): HTMLElement {
  EDITS[DRAFT_KEY] = {
    adds: true,
    get: () => '',
    set(text) {
      if (!text) return;
      // The news module reports the change inside this call, and the tab is drawn again at once.
      knowsDraft = false;
      const people = knowIds([], linkedNames(text), id);
      // The player said it, so neither its kind nor its truth is claimed.
      const item: NewKnowledge = { text, kind: 'other', people, truth: 'unknown', believes: 'yes' };
      profileSaved(knowApi()?.addKnowledge?.(id, item), { refused: () => addKnowing(text) });
    },
    closed() {
      knowsDraft = openRowsIn($('pf-knows-rows')).some((row) => row.dataset.edit === DRAFT_KEY);
      redrawOpenCard();
    },
  };
  return editRow(DRAFT_KEY, { ...SENTENCE, label: 'New' });
}

/** Unless forced, it never takes a box from under the player's hands. */
export function drawProfileKnows(id: string, force = false): void {
  const [card, list, news] = [$('pf-knows-card'), $('pf-knows-rows'), services.HalcyraNews];
  setHidden(card, !news || !isZoi(id));
  if (!news || !isZoi(id) || (!force && openRowsIn(list).length > 0)) return;
  const items = news.knownBy?.(id) ?? [];
  const editable = knowApi() !== undefined;
  const drafting = knowsDraft && editable;
  const shown = items.map((item) => [
    knowKey(item),
    item.what,
    item.believes,
    knowIds(item.people, [], id).map(nameOnCard),
  ]);
  if (!changedFor(list, profileScope(), editable, drafting, shown) && !force) return;

  replaceRows(list, () => [
    ...items.map((item) => knowRow({ ...item }, id, redrawOpenCard)),
    drafting ? knowDraftRow(id) : items.length === 0 && dimLine('Nothing yet.'),
  ]);
  setHidden($('pf-knows-add'), !editable || drafting);
}

/** Opens the row for a new item; `typed` is what it says already. */
export function addKnowing(typed?: string): void {
  const id = route.profileId;
  if (!knowApi() || !id || !isZoi(id)) return;
  commitEdits($('scr-profile'));
  knowsDraft = true;
  drawProfileKnows(id, true);
  const draft = rowsIn($('pf-knows-rows')).pop();
  if (draft) startEdit(draft, false, typed);
}
