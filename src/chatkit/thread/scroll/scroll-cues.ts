import { el, setHidden, setText } from '../../../core/basics/dom';
import { icon } from '../icon';
import { AT_BOTTOM_PX, fromBottom } from './chat-box';

const JUMP_FROM_PX = 300;

/** The "new messages" pill and the jump button, which float over a chat that the player has scrolled up. */
export function scrollCues(box: HTMLElement, wrap: HTMLElement, goTo: (firstUnseen?: string) => void) {
  let unseen: string[] = [];

  const pill = wrap.appendChild(el('button', 'new-pill hidden'));
  pill.addEventListener('click', () => {
    const [first] = unseen;
    unseen = [];
    goTo(first);
  });

  const jump = wrap.appendChild(el('button', 'jump-btn hidden'));
  jump.title = 'Jump to the latest';
  jump.appendChild(icon('jump-down-v2'));
  jump.addEventListener('click', () => goTo());

  return {
    count(arrived: readonly string[]): void {
      unseen.push(...arrived);
    },
    clear(): void {
      unseen = [];
    },
    draw(headingDown: boolean): void {
      const distance = fromBottom(box);
      if (distance < AT_BOTTOM_PX) unseen = [];
      const count = unseen.length;
      if (count > 0) setText(pill, count === 1 ? '1 new message' : `${count} new messages`);
      setHidden(pill, count === 0);
      setHidden(jump, count > 0 || distance < JUMP_FROM_PX || headingDown);
    },
  };
}
