import { msSince } from '../../core/basics/numbers';
import { log } from '../../core/log';
import { type Field, fits, holdsFocus, isChatBox, isField, typesOneCharacter } from './boxes';
import { focusField, sameChatFocus } from './focus';

const LETTER_WAIT_MS = 220;
const REPAIR_GAP_MS = 1500;

const repairs = { timer: undefined as ReturnType<typeof setTimeout> | undefined, at: -Infinity, count: 0 };

/** Boxes that have typed since they took the focus. They work, whatever keys come later. */
const proven = new WeakSet<EventTarget>();

export const noteTyped = ({ target }: Event): void => void (target && proven.add(target));
export const forgetTyped = (box: HTMLElement): void => void proven.delete(box);

const unproven = (box: Field): boolean => document.hasFocus() && !proven.has(box);

function repair(box: Field): void {
  if (msSince(repairs.at) < REPAIR_GAP_MS) return;
  repairs.at = Date.now();
  repairs.count++;
  log.info('kb', 'keys reached the box but no characters landed: native keyboard renewed without blurring', {
    count: repairs.count,
  });
  focusField(box, false, true);
}

/** A key that should type a letter and does not means that the game's text input has come loose. */
export function expectLetter(event: KeyboardEvent): void {
  const box = event.target;
  if (!isField(box) || box.readOnly || box.disabled || !unproven(box)) return;
  if (!typesOneCharacter(event) || !fits(box, box.value.length + 1)) return;
  const text = box.value;
  const sameChat = sameChatFocus();
  clearTimeout(repairs.timer);
  repairs.timer = setTimeout(() => {
    if (unproven(box) && holdsFocus(box) && box.value === text && (!isChatBox(box) || sameChat()))
      repair(box);
  }, LETTER_WAIT_MS);
}
