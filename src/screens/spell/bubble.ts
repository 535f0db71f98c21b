/** The suggestions over a message box. One bubble is open at the most. */
import { box } from '../../chrome/kit/page';
import { el } from '../../core/basics/dom';

const CHIPS = 4;
const SIDE_GAP = 10;
const LIFT = 8;
const LEAST_WIDTH = 120;

interface Offer {
  suggestions: string[];
  onPick(suggestion: string): void;
  onIgnore(): void;
}

let open: HTMLElement | null = null;

export const bubbleIsOpen = (): boolean => open !== null;

/** With a holder, only that holder's bubble closes. */
export function closeBubble(holder?: HTMLElement): void {
  if (holder && open?.parentElement !== holder) return;
  open?.remove();
  open = null;
}

/** It acts on the press itself and swallows it, so the box keeps its focus. */
function chip(className: string, words: string, act: () => void): HTMLElement {
  const element = el('div', className, words);
  const press = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
    closeBubble();
    act();
  };
  element.addEventListener('mousedown', press);
  element.addEventListener('touchstart', press, { passive: false });
  return element;
}

export function openBubble(holder: HTMLElement, { suggestions, onPick, onIgnore }: Offer): void {
  closeBubble();
  open = box('div', 'sp-pop', [
    ...suggestions.slice(0, CHIPS).map((word) => chip('sp-chip', word, () => onPick(word))),
    suggestions.length === 0 && el('div', 'sp-none', 'No suggestions'),
    chip('sp-chip sp-ignore', 'Ignore', onIgnore),
  ]);
  // In plain pixels: the game's view drops computed lengths.
  open.style.left = `${SIDE_GAP}px`;
  open.style.bottom = `${holder.offsetHeight + LIFT}px`;
  open.style.maxWidth = `${Math.max(LEAST_WIDTH, holder.offsetWidth - 2 * SIDE_GAP)}px`;
  holder.append(open);
}

export function closeOnPressElsewhere({ target }: Event): void {
  if (!(target instanceof HTMLElement && target.className.startsWith('sp-'))) closeBubble();
}
