import { placeholders } from '../../chatkit/thread/composer/hints';
import { el } from '../../core/basics/dom';
import { dotSections } from './sections';

/** A piece that is only there sometimes can be written `condition && piece`. */
export type Child = Node | false | '' | null | undefined;

/** An element around those of `children` that are there. */
export function box<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  className: string,
  children: readonly Child[],
): HTMLElementTagNameMap[Tag] {
  const element = el(tag, className);
  for (const child of children) if (child) element.append(child);
  return element;
}

export const classes = (...names: (string | false | undefined)[]): string => names.filter(Boolean).join(' ');

export const card = (...rows: Child[]): HTMLElement => box('div', 'set-group', rows);

export const sectionTitle = (words: string): HTMLElement => el('h2', 'pf-section', words);

export const footnote = (words: string): HTMLElement => el('p', 'card-note', words);

/** Replaces what `parent` holds, and gives the new titles their dots and the new boxes their hints. */
export function fill(parent: HTMLElement, children: readonly Child[]): void {
  parent.textContent = '';
  for (const child of children) if (child) parent.append(child);
  placeholders(parent);
  dotSections(parent.closest<HTMLElement>('.screen') ?? parent);
}
