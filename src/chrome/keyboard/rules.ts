/*
 * Turns the page's mouse, focus, key and window events into calls that keep the game's keyboard
 * with the right text box. A press first ends what other boxes held, its release moves the focus,
 * and the focus landing starts a timed check that the game has sent a fresh "on". The handlers
 * keep no state of their own: they ask the focus, link and take modules each time.
 */
import { log } from '../../core/log';
import { around, focusBox, holdsFocus, isKey, isTextBox, PILLS, pressedBox } from './boxes';
import { endChatFocus, isNothing, keepChatBox, keptBox, lookAtChatBox } from './focus';
import { typeForForcedBox } from './forced-keys';
import { freshOn, KB_SETTLE, kbOn, kbSeen, renew, renewQuietly, sendKb } from './link';
import { releaseField, sweepSoon } from './release';
import { expectLetter, forgetTyped, noteTyped } from './repair';
import { isTaking, stopTaking } from './take';

/**
 * The window may lose the focus for a moment: if the document has it again when these 400 ms are
 * up, the focused box stays.
 */
const AWAY_MS = 400;

function pressBox(box: HTMLElement): void {
  if (document.hasFocus()) keepChatBox(box);
  if (renewQuietly(box)) log.info('kb', 'a press on the focused box: keyboard renewed');
  // The game sends the "on" when the focus lands. An "off" too many does no harm.
  else if (!holdsFocus(box) && (kbOn() || !kbSeen())) sendKb(false);
}

function onMouseDown(event: MouseEvent): void {
  const box = pressedBox(event.target);
  const pill = around(event.target, PILLS);
  const kept = keptBox();
  // With no box pressed and none being taken this still calls `stopTaking`, which then returns at
  // once.
  if (!isTaking(box)) stopTaking('a press elsewhere');
  // Comes before `pressBox`, which may keep the box just pressed: in the other order the new hold
  // would be ended with the old one.
  if (kept && !pill?.contains(kept)) endChatFocus();
  if (box) pressBox(box);
  // The send button must not take the focus from its box.
  if (pill && !isTextBox(event.target)) event.preventDefault();
}

function onMouseUp({ target }: MouseEvent): void {
  // The browser focuses a text box that is pressed directly, so only a press beside one needs
  // `focusBox`.
  const box = isTextBox(target) ? null : pressedBox(target);
  if (box && !holdsFocus(box)) focusBox(box);
  sweepSoon();
}

/** The mod host answers a click by asking for the view's focus, which would unhook the box. */
function keepFromHost(event: Event): void {
  event.stopPropagation();
}

function onClick(event: MouseEvent): void {
  if (isTextBox(event.target) || around(event.target, '.ph')) keepFromHost(event);
}

function judge(box: HTMLElement): void {
  if (document.hasFocus() && !freshOn())
    renew(box, 'no fresh "on" came from the game after it took the focus');
}

function onFocusIn({ target }: FocusEvent): void {
  if (target !== keptBox()) endChatFocus();
  if (!isTextBox(target)) return;
  log.debug('kb', 'box focused', { id: target.id });
  // Each focus has to prove itself anew, or `expectLetter` would skip a box that typed only during
  // an earlier one.
  forgetTyped(target);
  keepChatBox(target);
  setTimeout(judge, KB_SETTLE, target);
}

function onFocusOut({ target, relatedTarget }: FocusEvent): void {
  if (isTextBox(target)) log.debug('kb', 'box let go', { id: target.id });
  if (target !== keptBox()) return;
  if (isNothing(relatedTarget)) lookAtChatBox(0);
  else endChatFocus();
}

function onKeyDown(event: KeyboardEvent): void {
  const leaves = isKey(event, 'Tab') || isKey(event, 'Escape');
  if (leaves && isTextBox(event.target)) endChatFocus();
  if (leaves || isKey(event, 'Enter')) sweepSoon();
  typeForForcedBox(event);
  expectLetter(event);
}

function onWindowBlur(): void {
  endChatFocus();
  setTimeout(() => document.hasFocus() || releaseField(), AWAY_MS);
}

/** Listens on the way down from the page's root, so before any screen and before the mod host. */
export function listenToBoxes(): void {
  document.addEventListener('mousedown', onMouseDown, true);
  document.addEventListener('mouseup', onMouseUp, true);
  document.addEventListener('click', onClick, true);
  document.addEventListener('focusin', onFocusIn, true);
  document.addEventListener('focusout', onFocusOut, true);
  document.addEventListener('keydown', onKeyDown, true);
  document.addEventListener('input', noteTyped, true);
  window.addEventListener('blur', onWindowBlur);
  // Unlike the listeners above, these run on the way up, so a button inside the pill still hears
  // its click. Only pills that are on the page at this call get one.
  for (const pill of document.querySelectorAll(PILLS)) pill.addEventListener('click', keepFromHost);
}
