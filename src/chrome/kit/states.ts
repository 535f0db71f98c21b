import { icon } from '../../chatkit/thread/icon';
import { el, setHidden, setText } from '../../core/basics/dom';
import { box, type Child } from './page';

const STATUS_LOOKS = ['good', 'bad', 'busy'] as const;

/** Says what came of an action in a `status-line`, which is hidden while it is empty. */
export function setStatus(line: Element, words: string, look?: (typeof STATUS_LOOKS)[number]): void {
  for (const name of STATUS_LOOKS) line.classList.toggle(name, name === look);
  setHidden(line, !words);
  setText(line, words);
}

interface EmptyState {
  icon: string;
  title?: string;
  text?: string;
  /** A button that leads on. */
  action?: Child;
}

export const emptyState = ({ icon: iconName, title, text, action }: EmptyState): HTMLElement =>
  box('div', 'empty', [
    box('div', 'empty-art', [icon(iconName)]),
    title && el('div', 'empty-title', title),
    text && el('div', 'empty-text', text),
    action,
  ]);
