/*
 * Small helpers for finding, building, placing and refilling elements of the page.
 */
import type { Rect } from '../game/smartphone';

/**
 * The type argument is a cast that nothing checks, so the caller must know which element the id
 * belongs to.
 */
export function byId<T extends HTMLElement = HTMLElement>(id: string): T {
  const found = document.getElementById(id);
  if (!found) throw new Error(`the game's page has no #${id}`);
  return found as T;
}

export function make<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  fields: Partial<HTMLElementTagNameMap[Tag]> = {},
  ...children: (Node | string)[]
): HTMLElementTagNameMap[Tag] {
  // These are properties, not attributes, hence className and not class. They are set before the
  // children are appended, so children land after any innerHTML.
  const element = Object.assign(document.createElement(tag), fields);
  element.append(...children);
  return element;
}

export function setBox({ style }: HTMLElement, [x, y, w, h]: Rect): void {
  Object.assign(style, { left: `${x}px`, top: `${y}px`, width: `${w}px`, height: `${h}px` });
}

/**
 * Weak keys let an element that has left the page be collected along with its signature.
 */
const drawnFrom = new WeakMap<Element, string>();

/** Refills `parent` only when `facts` have changed, so nothing is replaced under a pressed button. */
export function fill(parent: Element, facts: unknown, children: () => (Node | string)[]): void {
  // Facts are compared as JSON text, so the children may depend only on what the facts contain;
  // any other change goes unnoticed.
  const signature = JSON.stringify(facts);
  if (drawnFrom.get(parent) === signature) return;
  drawnFrom.set(parent, signature);
  parent.replaceChildren(...children());
}

export const sentence = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);
