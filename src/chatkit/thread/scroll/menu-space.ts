import { el } from '../../../core/basics/dom';
import { AT_BOTTOM_PX, bottomOf, fromBottom, THERE_PX, topInChat } from './chat-box';

type Slide = (top: number, done?: () => void) => void;

/** How far to scroll for that much space around a text. The space above it comes first. */
function slideFor(box: HTMLElement, target: HTMLElement, above: number, below: number): number {
  const top = topInChat(box, target) - box.scrollTop;
  const spareAbove = top - above;
  const missingBelow = top + target.offsetHeight - (box.clientHeight - below);
  return Math.min(spareAbove, Math.max(0, missingBelow));
}

/** Slides a chat so that a message menu fits around a text, past the chat's end if need be. */
export function menuSpace(box: HTMLElement, slide: Slide) {
  let spacer: HTMLElement | null = null;

  function removeSpacer(): void {
    spacer?.remove();
    spacer = null;
  }

  function lengthen(by: number): void {
    const height = Math.ceil(by) + (spacer?.offsetHeight ?? 0);
    removeSpacer();
    spacer = box.appendChild(el('div', 'menu-spacer'));
    spacer.style.height = `${height}px`;
  }

  function focus(target: HTMLElement | null, above: number, below: number, done: () => void): void {
    const change = target && box.clientHeight > 0 ? slideFor(box, target, above, below) : 0;
    if (Math.abs(change) < THERE_PX) {
      done();
      return;
    }
    const wanted = box.scrollTop + change;
    if (wanted > bottomOf(box)) lengthen(wanted - bottomOf(box));
    slide(Math.max(0, wanted), done);
  }

  function unfocus(): void {
    const mine = spacer;
    if (!mine) return;
    const goal = Math.max(0, bottomOf(box) - mine.offsetHeight);
    if (box.scrollTop <= goal + 1) {
      removeSpacer();
      return;
    }
    const height = box.clientHeight;
    slide(goal, () => {
      if (spacer !== mine) return;
      removeSpacer();
      // What was picked in the menu may have added a tapback or the reply bar on the way.
      if (fromBottom(box) - (height - box.clientHeight) < AT_BOTTOM_PX) slide(bottomOf(box));
    });
  }

  return { focus, unfocus, removeSpacer };
}
