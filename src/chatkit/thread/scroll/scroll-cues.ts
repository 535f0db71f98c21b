import { el, setHidden, setText } from '../../../core/basics/dom';
import { icon } from '../icon';
import { fromBottom, textById, topInChat } from './chat-box';

const JUMP_FROM_PX = 300;
/** How far above the chat's end the pill floats. */
const PILL_FOOT_PX = 12;

/** The "new messages" pill and the jump button, which float over a chat that the player has scrolled up. */
export function scrollCues(box: HTMLElement, wrap: HTMLElement, goTo: (firstUnseen?: string) => void) {
  let unseen: string[] = [];

  /** Once a text shows, the pill would cover what it announces. */
  function isUnseen(id: string): boolean {
    const text = textById(box, id);
    return Boolean(text && topInChat(box, text) > box.scrollTop + box.clientHeight - PILL_FOOT_PX);
  }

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
      unseen = unseen.filter(isUnseen);
      const count = unseen.length;
      if (count > 0) setText(pill, count === 1 ? '1 new message' : `${count} new messages`);
      setHidden(pill, count === 0);
      setHidden(jump, count > 0 || distance < JUMP_FROM_PX || headingDown);
    },
  };
}
