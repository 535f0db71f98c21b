/** The page element of that id. The page is ours, so it is there. */
export const $ = <E extends HTMLElement = HTMLElement>(id: string): E => document.getElementById(id) as E;

/** A new element; the text goes in as text, never as markup. */
export function el<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  className?: string,
  text?: string,
): HTMLElementTagNameMap[Tag] {
  const element = document.createElement(tag);
  if (className) element.className = className;
  if (text !== undefined) element.textContent = text;
  return element;
}

export function setHidden(element: Element, hidden: boolean): void {
  element.classList.toggle('hidden', hidden);
}

export const isHidden = (element: Element): boolean => element.classList.contains('hidden');

/** Leaves the page alone when the words are the same: every change costs the game's view a layout. */
export function setText(element: Element, text: string): void {
  if (element.textContent !== text) element.textContent = text;
}

/** Sets a status line, which is hidden while it is empty. */
export function setNote(id: string, text: string): void {
  const line = document.getElementById(id);
  if (!line) return;
  line.textContent = text;
  setHidden(line, !text);
}
