import { el } from '../../../core/basics/dom';
import { snippet } from './tapbacks';

const QUOTE_MAX = 120;

/** The text that a reply answers, to go at the top of its bubble. */
export function quote(name: string, text: string, onTap?: () => void): HTMLElement {
  const block = el('div', 'quote');
  block.appendChild(el('div', 'quote-name', name));
  block.appendChild(el('div', 'quote-text', snippet(text, QUOTE_MAX)));
  if (onTap) {
    block.addEventListener('click', (event) => {
      // A tap on the bubble around it would open the menu.
      event.stopPropagation();
      onTap();
    });
  }
  return block;
}
