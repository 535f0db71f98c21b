/*
 * Builds the picker rows for one person's photo. Choosing and pasting both carry `load` along, and
 * the row that moves a photo is there only if `movablePhoto` agrees when the rows are built. The
 * row that makes a code stays open and reports in its own title whether the address was copied.
 */
import { SITE_URL } from '../../../ai/providers/hosts';
import type { PickerItem } from '../../../chrome/dialogs/picker-rows';
import { drawTick } from '../../../chrome/kit/rows';
import { sleep } from '../../../core/async';
import { copyText } from '../../../core/command';
import { THIS_PHOTO } from '../../../screens/people/photo-menu';
import { choosePhoto, movablePhoto, movePhoto } from './box';
import { openCodeBox } from './code-box';

const PHOTO_PAGE = `${SITE_URL}/photos/`;
const STUDIO = 'Photo Studio on the website';
const MAKE_CODE = 'Make Profile Photo Code';
const COPIED_SHOWN_MS = 2000;

/**
 * Keeps a second pick from starting while the row still shows the outcome of the first.
 */
const copying = new WeakSet<HTMLElement>();

/** The game cannot open a web page, so the player is given its address. */
async function copyPhotoPage(row: HTMLElement): Promise<void> {
  const title = row.querySelector('.set-title');
  if (!title || copying.has(row)) return;
  copying.add(row);
  // A failed copy becomes false instead of throwing, so the title and the mark in `copying` are
  // still reset.
  const copied = await copyText({ text: PHOTO_PAGE }).then(
    () => true,
    () => false,
  );
  title.textContent = copied ? 'Link copied' : 'Could not copy the link';
  drawTick(row, copied);
  await sleep(COPIED_SHOWN_MS);
  title.textContent = MAKE_CODE;
  drawTick(row, false);
  copying.delete(row);
}

export const photoMenuRows = (who: string, load: number): PickerItem[] => [
  { title: 'Choose Photo', onPick: () => choosePhoto(who, load) },
  { title: MAKE_CODE, section: STUDIO, stay: true, onPick: copyPhotoPage },
  { title: 'Paste Photo Code', section: STUDIO, onPick: () => openCodeBox(who, load) },
  ...(movablePhoto(who)
    ? [{ title: 'Move and Zoom', section: THIS_PHOTO, onPick: () => movePhoto(who) }]
    : []),
];
