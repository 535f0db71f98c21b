import { clamp } from '../../core/basics/numbers';

/** What counts as a text box: by what the element is, never by its id. */

export type Field = HTMLInputElement | HTMLTextAreaElement;

const NOT_TEXT = [
  'checkbox',
  'radio',
  'button',
  'submit',
  'reset',
  'range',
  'color',
  'file',
  'image',
  'hidden',
];
export const KEY_CODES = { Backspace: 8, Tab: 9, Enter: 13, Escape: 27 };

export const PILLS = '#composer-pill, #hc-pill';
const CHAT_BOXES = '#msg-input, #chat-input';
const SEND_BUTTONS = '#btn-send, #send-btn';

export const isField = (node: unknown): node is Field =>
  node instanceof HTMLElement && (node.tagName === 'TEXTAREA' || node.tagName === 'INPUT');

export function isTextBox(node: unknown): node is HTMLElement {
  if (!(node instanceof HTMLElement)) return false;
  if (node.tagName === 'INPUT') return !NOT_TEXT.includes(node.getAttribute('type')?.toLowerCase() ?? '');
  return node.tagName === 'TEXTAREA' || node.isContentEditable;
}

export const isChatBox = (box: HTMLElement): boolean => box.matches(CHAT_BOXES);

export function isHiddenBox(box: HTMLElement): boolean {
  for (let node: HTMLElement | null = box; node; node = node.parentElement) {
    if (node.classList.contains('hidden') || node.style.display === 'none') return true;
  }
  return !document.body.contains(box);
}

export const holdsFocus = (box: HTMLElement): boolean => document.activeElement === box;

/** The text box that holds the page's focus, hidden or not. */
export const focusedBox = (): HTMLElement | null =>
  isTextBox(document.activeElement) ? document.activeElement : null;

export const around = (target: EventTarget | null, selector: string): HTMLElement | null =>
  target instanceof Element ? target.closest(selector) : null;

/** The box that a press means: the one pressed, or the one whose hint line or composer pill was. */
export function pressedBox(target: EventTarget | null): HTMLElement | null {
  if (isTextBox(target)) return target;
  const hint = around(target, '.ph');
  if (hint) return hint.parentElement?.querySelector<Field>('input, textarea') ?? null;
  if (around(target, SEND_BUTTONS)) return null;
  return around(target, PILLS)?.querySelector<Field>(CHAT_BOXES) ?? null;
}

/** The game's view gives some keys only by their code. */
export const isKey = (event: KeyboardEvent, key: keyof typeof KEY_CODES): boolean =>
  event.key === key || event.keyCode === KEY_CODES[key];

export const typesOneCharacter = (event: KeyboardEvent): boolean =>
  event.key?.length === 1 && !event.ctrlKey && !event.metaKey && !event.altKey;

export const fits = (box: Field, length: number): boolean => box.maxLength <= 0 || length <= box.maxLength;

/** The game's view throws at some focus, blur and caret changes; none of them is worth a failure. */
export function attempt(change: () => unknown): void {
  try {
    change();
  } catch {}
}

const SIZE_AGAIN_MS = 80;
const sizedAgain = new WeakMap<HTMLElement, ReturnType<typeof setTimeout>>();

/**
 * Sizes a box now, and again a moment later: the game's view reads a stale layout right after a text has changed,
 * and a box whose screen is still hidden has no size.
 */
export function sizeTwice<Box extends HTMLElement>(box: Box, size: (box: Box) => void): void {
  size(box);
  clearTimeout(sizedAgain.get(box));
  sizedAgain.set(box, setTimeout(size, SIZE_AGAIN_MS, box));
}

/** A screen that is still sliding in must not be scrolled into view for its box. */
export const focusBox = (box: HTMLElement): void => attempt(() => box.focus({ preventScroll: true }));

export const putCaret = (box: Field, at: number): void => attempt(() => box.setSelectionRange(at, at));

/** The selection within the text; its end when the box names none. */
export function selectionOf(box: Field): [start: number, end: number] {
  const { length } = box.value;
  const start = Math.min(box.selectionStart ?? length, length);
  return [start, clamp(box.selectionEnd ?? length, start, length)];
}

export function replaceRange(box: Field, start: number, end: number, text: string): void {
  box.value = box.value.slice(0, start) + text + box.value.slice(end);
  putCaret(box, start + text.length);
}
