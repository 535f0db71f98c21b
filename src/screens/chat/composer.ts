import { syncPlaceholders } from '../../chatkit/thread/composer/hints';
import { type Quoted, replyBar } from '../../chatkit/thread/composer/reply-bar';
import { typingWatch } from '../../chatkit/thread/composer/typing-watch';
import { focusField, refocus } from '../../chrome/keyboard';
import { isKey } from '../../chrome/keyboard/boxes';
import { autoGrow, insertNewline } from '../../chrome/keyboard/composer-size';
import { needProfile, profileReady } from '../../chrome/nav/set-up';
import { notify } from '../../chrome/notices/banner';
import { route } from '../../chrome/screens';
import { fresh } from '../../core/async';
import { door } from '../../core/door';
import { gameLoadSeq } from '../../core/host-env';
import { session } from '../../core/session';
import { view } from '../../core/view';

interface ComposerParts {
  area: HTMLElement;
  box: HTMLTextAreaElement;
  button: HTMLElement;
  /** The name of the chat that would get the text: this save and this Zoi, and the other one. Empty before the save is read. */
  chat(): string;
  /** The chat still holds that text. A cleared chat or a Try again takes what was being answered away. */
  holds(id: string): boolean;
  /** The chat takes a text now. Otherwise the words stay in the box. */
  open(): boolean;
  send(words: string, replyTo: string | null): unknown;
  /** The player is still typing, so a burst that is gathering waits for the next text. */
  hold(): unknown;
}

/** What the player has typed for one chat, and the text that it answers. */
interface Draft {
  words: string;
  quote: Quoted | null;
}

const NOTHING: Draft = { words: '', quote: null };

export interface Composer {
  replyTo(id: string, name: string, words: string): void;
  /** Every drawing of the chat calls it: what was typed for another chat makes way, and waits for that one. */
  follow(): void;
  clear(): void;
}

/** Why a chat takes no text now. The words stay in the box. */
export function sayNotNow(text: string): void {
  notify({ key: 'save', app: 'talk', title: 'Nimbla', text });
}

/** The box at the foot of a chat, with its reply bar and its send button. It owns the drafts. */
export function wireComposer({ area, box, button, chat, holds, open, send, hold }: ComposerParts): Composer {
  const bar = replyBar(area);
  const waiting = new Map<string, Draft>();
  /** The chat that the words in the box are for. Empty until the save is read: they are for the one on screen then. */
  let shown = '';
  const sameScreen = () => fresh(() => [session.zoiSwitches, route.openId]);
  let inPlace = sameScreen();
  let load = gameLoadSeq();

  function put({ words, quote }: Draft): void {
    box.value = words;
    syncPlaceholders();
    autoGrow(box);
    if (quote) bar.set(quote.id, quote.name, quote.text);
    else bar.clear();
  }

  /** False when the words in the box were for another chat, and have made way. */
  function swapDrafts(): boolean {
    if (load !== gameLoadSeq()) {
      waiting.clear();
      // Only what was typed before the first load waits for it.
      if (shown || load > 0) put(NOTHING);
      shown = '';
      load = gameLoadSeq();
    }
    if (!shown && !inPlace()) {
      put(NOTHING);
      inPlace = sameScreen();
    }
    const [before, now] = [shown, chat()];
    if (!now || now === before) return true;
    shown = now;
    if (!before) return true;
    waiting.set(before, { words: box.value, quote: bar.quoted() });
    put(waiting.get(now) ?? NOTHING);
    return false;
  }

  function follow(): boolean {
    const isSameChat = swapDrafts();
    const answered = bar.get();
    if (answered && !holds(answered)) bar.clear();
    return isSameChat;
  }

  function submit(): void {
    // Under a rising lock the next Zoi's words may stand in the box, which the player has not seen.
    if (view.lockShown || !follow()) return;
    const [words, replyTo] = [box.value.trim(), bar.get()];
    if (!words || !open()) return;
    if (!chat()) {
      sayNotNow('Your save is still being read');
      return;
    }
    if (!profileReady()) {
      needProfile();
      return;
    }
    put(NOTHING);
    refocus(box);
    send(words, replyTo);
  }

  box.addEventListener('keydown', (event) => {
    if (isKey(event, 'Escape') && bar.get()) {
      event.preventDefault();
      bar.clear();
      // Escape takes the keyboard away from a box. This one only dropped the quote.
      focusField(box);
      return;
    }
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
    follow,
    clear: () => put(NOTHING),
    replyTo(id, name, words) {
      bar.set(id, name, words);
      focusField(box);
    },
  };
}
