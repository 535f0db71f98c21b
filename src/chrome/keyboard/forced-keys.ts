/*
 * Turns key presses into edits of a box that the page does not focus. A press first tries the
 * focus once more; if that fails, a character or Backspace changes the value directly, while Enter
 * or Escape is sent again from the box itself.
 */
import {
  type Field,
  fits,
  focusBox,
  focusedBox,
  holdsFocus,
  isField,
  isHiddenBox,
  isKey,
  KEY_CODES,
  replaceRange,
  selectionOf,
  typesOneCharacter,
} from './boxes';
import { forcedBox } from './take';

const RESENT_KEYS = ['Enter', 'Escape'] as const;

function edit(box: Field, event: KeyboardEvent, start: number, end: number, text: string): void {
  replaceRange(box, start, end, text);
  event.preventDefault();
  box.dispatchEvent(new Event('input', { bubbles: true }));
}

function resend(box: Field, event: KeyboardEvent): void {
  const key = RESENT_KEYS.find((name) => isKey(event, name));
  if (!key) return;
  const press = new KeyboardEvent('keydown', {
    key,
    keyCode: KEY_CODES[key],
    bubbles: true,
    cancelable: true,
  });
  // The mark makes typeForForcedBox pass over the resent key; without it the key would be resent
  // without end.
  box.dispatchEvent(Object.assign(press, { hcSynthetic: true }));
}

function typeInto(box: Field, event: KeyboardEvent): void {
  const [start, end] = selectionOf(box);
  if (typesOneCharacter(event)) {
    // The selection is about to go: with a limit of 3, a fully selected "old" gives 3 - 3 + 1 = 1
    // and fits, a bare caret gives 4 and does not.
    if (fits(box, box.value.length - (end - start) + 1)) edit(box, event, start, end, event.key);
  } else if (isKey(event, 'Backspace'))
    edit(box, event, start < end ? start : Math.max(0, start - 1), end, '');
  else resend(box, event);
}

/** Types for a box that has the game's keyboard and cannot get the page's focus. */
export function typeForForcedBox(event: KeyboardEvent): void {
  const box = forcedBox();
  if (!isField(box) || 'hcSynthetic' in event || focusedBox() || isHiddenBox(box)) return;
  focusBox(box);
  if (!holdsFocus(box)) typeInto(box, event);
}
