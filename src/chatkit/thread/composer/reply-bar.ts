import { el, setHidden } from '../../../core/basics/dom';
import { snippet } from '../bubbles/tapbacks';
import { icon } from '../icon';

const SNIPPET_MAX = 90;

export interface Quoted {
  id: string;
  name: string;
  text: string;
}

export interface ReplyBar {
  set(id: string, name: string, text: string): void;
  clear(): void;
  /** The id of the text being answered. */
  get(): string | null;
  /** That text, to `set` it again later. */
  quoted(): Quoted | null;
}

/** The "Replying to" bar at the top of a composer. */
export function replyBar(composer: HTMLElement, onChange?: () => void): ReplyBar {
  let answering: Quoted | null = null;

  const bar = el('div', 'reply-bar hidden');
  bar.appendChild(el('div', 'reply-line'));
  const texts = bar.appendChild(el('div', 'reply-texts'));
  const who = texts.appendChild(el('div', 'reply-who'));
  const what = texts.appendChild(el('div', 'reply-what'));
  const cancel = bar.appendChild(el('button', 'reply-x'));
  cancel.title = 'Cancel reply';
  cancel.appendChild(icon('x-grey'));
  composer.insertBefore(bar, composer.firstChild);

  function answer(quoted: Quoted | null): void {
    answering = quoted;
    setHidden(bar, quoted === null);
    onChange?.();
  }

  // The text box keeps the focus, and an on-screen keyboard stays up.
  cancel.addEventListener('mousedown', (event) => event.preventDefault());
  cancel.addEventListener('click', () => answer(null));

  return {
    set(id, name, text) {
      who.textContent = `Replying to ${name}`;
      what.textContent = snippet(text, SNIPPET_MAX);
      answer({ id, name, text });
    },
    clear: () => answer(null),
    get: () => answering?.id ?? null,
    quoted: () => answering,
  };
}
