/*
 * Manages the sections that the player titles and writes on a profile card, next to the presets.
 * Each draw takes the stored ids that are not presets and builds one row per id, whose edits are
 * saved straight to the record. A new section exists only as a draft row until its title or text
 * is saved. Drawing is held back while a row is open, and the closing of a row draws again to
 * catch up.
 */
import { askConfirm } from '../../../../chrome/dialogs/confirm';
import { takeBox } from '../../../../chrome/keyboard';
import { route } from '../../../../chrome/screens';
import { $, setHidden } from '../../../../core/basics/dom';
import { editRow, replaceRows } from '../../rows/controls';
import {
  commitEdits,
  EDITS,
  isOpen,
  openRowsIn,
  removeRow,
  rowsIn,
  startEdit,
  titleBoxOf,
} from '../../rows/edit';
import { changedFor, profileScope } from '../../rows/scope';
import { sameCard } from '../open-card';
import { PRESETS } from './fields';
import { saveSection, sectionOf, sectionsOfCard } from './record';

const CUSTOM_MAX = 15;
/** After the row's own hand-over of the keyboard to its text box. */
const TITLE_FOCUS_MS = 30;

let sectionCount = 0;

/**
 * The time in base 36 plus one counter digit, so ids made in the same millisecond still differ:
 * counts 0 and 35 end in "0" and "z", and 36 starts again at "0".
 */
const newSectionId = (): string => `s${Date.now().toString(36)}${(sectionCount++ % 36).toString(36)}`;

const customIds = (): string[] => sectionsOfCard().flatMap(({ id }) => (id in PRESETS ? [] : [id]));

function askToRemove(row: HTMLElement, id: string): void {
  const title = sectionOf(id)?.t;
  const stillOpen = sameCard();
  askConfirm({
    title: title ? `Remove the ${title} section?` : 'Remove this section?',
    msg: 'What is written in it goes with it.',
    yes: 'Remove',
    onYes() {
      // `saveSection` writes to whichever profile is open now, so an answer given after the card
      // changed must not go through.
      if (!stillOpen()) return;
      saveSection(id, null);
      removeRow(row);
      drawExtras();
    },
  });
}

function sectionRow(id: string): HTMLElement {
  EDITS[`sec.${id}`] = {
    get: () => sectionOf(id)?.v ?? '',
    set: (v) => saveSection(id, { v }),
    title: { get: () => sectionOf(id)?.t ?? '', set: (t) => saveSection(id, { t }) },
    // Draws that came while the row was open were skipped, so the list is brought up to date here.
    closed: () => drawExtras(),
  };
  const row: HTMLElement = editRow(`sec.${id}`, {
    hint: 'Write anything',
    max: 1000,
    titled: true,
    remove: ['Remove this section', () => askToRemove(row, id)],
  });
  return row;
}

/**
 * Draws the player's own sections, unless one of them is open. `draft` is a new one of which nothing is stored
 * yet; left empty, it goes with the next draw.
 */
export function drawExtras(draft?: string): void {
  const list = $('pf-custom-rows');
  const stored = customIds();
  const ids = draft ? [...stored, draft] : stored;
  // Set before the early return, so the button follows the stored count even when the rows are
  // left alone. A draft does not count towards the limit.
  setHidden($('pf-custom-add'), stored.length >= CUSTOM_MAX);
  if (openRowsIn(list).length > 0 || !changedFor(list, profileScope(), ids)) return;
  replaceRows(list, () => ids.map(sectionRow));
}

export function addSection(): void {
  if (!route.profileId) return;
  // Open edits are committed first: an open row would keep the draft from being drawn, and what
  // they store has to count towards the limit.
  commitEdits($('scr-profile'));
  if (customIds().length >= CUSTOM_MAX) return;
  drawExtras(newSectionId());
  // The draft's id is put last in the list, so its row is the last one.
  const row = rowsIn($('pf-custom-rows')).pop();
  const titleBox = row && titleBoxOf(row);
  if (!row || !titleBox) return;
  startEdit(row);
  setTimeout(() => isOpen(row) && takeBox(titleBox, 'row'), TITLE_FOCUS_MS);
}
