import { syncPlaceholders } from '../../chatkit/thread/composer/hints';
import { replyBar } from '../../chatkit/thread/composer/reply-bar';
import { typingWatch } from '../../chatkit/thread/composer/typing-watch';
import { focusField, refocus } from '../../chrome/keyboard';
import { isKey } from '../../chrome/keyboard/boxes';
import { autoGrow, insertNewline } from '../../chrome/keyboard/composer-size';
import { needProfile, profileReady } from '../../chrome/nav/set-up';
import { door } from '../../core/door';

interface ComposerParts {
  area: HTMLElement;
  box: HTMLTextAreaElement;
  button: HTMLElement;
  /** The chat takes a text now. Otherwise the words stay in the box. */
  open(): boolean;
  send(words: string, replyTo: string | null): unknown;
  /** The player is still typing, so a burst that is gathering waits for the next text. */
  hold(): unknown;
}

export interface Composer {
  replyTo(id: string, name: string, words: string): void;
  clearReply(): void;
  /** Drops the draft and the text it was answering. */
  clear(): void;
}

/** The box at the foot of a chat, with its reply bar and its send button. */
export function wireComposer({ area, box, button, open, send, hold }: ComposerParts): Composer {
  const bar = replyBar(area);

  function clear(): void {
    box.value = '';
    syncPlaceholders();
    autoGrow(box);
    bar.clear();
  }

  function submit(): void {
    const [words, replyTo] = [box.value.trim(), bar.get()];
    if (!words || !open()) return;
    if (!profileReady()) {
      needProfile();
      return;
    }
    clear();
    refocus(box);
    send(words, replyTo);
  }

  box.addEventListener('keydown', (event) => {
    // The Enter that confirms a Korean or Japanese syllable belongs to the keyboard.
    if (!isKey(event, 'Enter') || event.isComposing) return;
    event.preventDefault();
    if (event.shiftKey || !door.setUp.enterSends()) insertNewline(box);
    else submit();
  });
  box.addEventListener('input', () => {
    autoGrow(box);
    if (box.value.trim()) hold();
  });
  box.addEventListener('keyup', () => autoGrow(box));
  typingWatch(box, hold);
  // The box keeps the focus, and an on-screen keyboard stays up.
  button.addEventListener('mousedown', (event) => event.preventDefault());
  button.addEventListener('click', submit);

  return {
    clear,
    clearReply: bar.clear,
    replyTo(id, name, words) {
      bar.set(id, name, words);
      focusField(box);
    },
  };
}
