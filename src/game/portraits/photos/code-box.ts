/*
 * Runs the box in which a photo code is pasted for one person. Opening remembers the person and
 * the load, saving reads the code and applies it for them, and closing forgets them. A refusal
 * from either step is shown in the box, which stays open so the text can be corrected.
 */
import { syncPlaceholders } from '../../../chatkit/thread/composer/hints';
import { dialog, letBoxGo } from '../../../chrome/dialogs/dialog';
import { takeBox } from '../../../chrome/keyboard';
import { isKey } from '../../../chrome/keyboard/boxes';
import { $, setNote } from '../../../core/basics/dom';
import { applyPhoto } from '../../../screens/people/photo-menu';
import { readPhotoCode } from './code';

const input = () => $<HTMLTextAreaElement>('cb-input');
const codeBox = dialog('codebox', 1.08, closeCodeBox);

/** Whose photo the box is open for, and under which load. */
let photoFor: { who: string; load: number } | null = null;

export function openCodeBox(who: string, load: number): void {
  photoFor = { who, load };
  input().value = '';
  setNote('cb-error', '');
  syncPlaceholders();
  codeBox.open();
  // The tap that opened it has to end first, or it takes the focus away again.
  setTimeout(() => photoFor && takeBox(input(), 'dialog'), 0);
}

function closeCodeBox(instant = false): void {
  // Cleared first, so a focus timer still waiting from openCodeBox finds nobody and leaves the
  // keyboard alone.
  photoFor = null;
  letBoxGo(input());
  codeBox.close(instant);
}

function savePhotoCode(): void {
  if (!photoFor) return;
  const code = readPhotoCode(input().value);
  const failure = 'why' in code ? code.why : applyPhoto(photoFor.who, code.jpeg, photoFor.load);
  if (failure) setNote('cb-error', failure);
  else closeCodeBox();
}

export function installCodeBox(): void {
  $('cb-save').addEventListener('click', savePhotoCode);
  // The wrapper keeps the click event from arriving as the instant argument.
  $('cb-cancel').addEventListener('click', () => closeCodeBox());
  codeBox.onTapOutside(closeCodeBox);
  input().addEventListener('keydown', (event) => isKey(event, 'Escape') && closeCodeBox());
}
