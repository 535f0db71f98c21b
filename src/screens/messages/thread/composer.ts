import { type HintedField, syncPlaceholders } from '../../../chatkit/thread/composer/hints';
import { type ReplyBar, replyBar } from '../../../chatkit/thread/composer/reply-bar';
import { typingWatch } from '../../../chatkit/thread/composer/typing-watch';
import { focusField, refocus } from '../../../chrome/keyboard';
import { isKey } from '../../../chrome/keyboard/boxes';
import { autoGrow, insertNewline } from '../../../chrome/keyboard/composer-size';
import { needProfile, profileReady } from '../../../chrome/nav/set-up';
import { route } from '../../../chrome/screens';
import { $, setText } from '../../../core/dom';
import { door } from '../../../core/door';
import { session } from '../../../core/session';
import { firstWord } from '../../../core/text';
import { warmUp } from '../../ports';

const LIVE_WORDS_MS = 60;

const composer = {
  reply: null as ReplyBar | null,
  liveWordsTimer: null as ReturnType<typeof setTimeout> | null,
};

const textBox = () => $<HTMLTextAreaElement & HintedField>('msg-input');

const wordsSoFar = (): string | null =>
  session.ownerId && route.openId ? door.threads.writing(route.openId) : null;

/** Whether the played Zoi is the one answering in the open chat. */
export const isWriting = (): boolean => wordsSoFar() !== null;

function drawLiveWords(): void {
  const words = wordsSoFar();
  const shown = words || `${firstWord(session.ownerName)} is typing...`;
  const writing = $('msg-writing');
  writing.classList.toggle('waiting', !words);
  if (writing.textContent === shown) return;
  writing.textContent = shown;
  writing.scrollTop = writing.scrollHeight;
}

/** While the played Zoi answers, the composer is locked and shows their words. What the player typed stays. */
export function syncReplying(): void {
  const locked = route.screen === 'thread' && isWriting();
  const box = textBox();
  if (locked && document.activeElement === box) box.blur();
  if (box.disabled !== locked) box.disabled = locked;
  $('composer-pill').classList.toggle('replying', locked);
  if (!locked) return;
  drawLiveWords();
  composer.liveWordsTimer ??= setTimeout(() => {
    composer.liveWordsTimer = null;
    syncReplying();
  }, LIVE_WORDS_MS);
}

/** Fades the composer under another hint; null brings its own look back. */
export function blockComposer(hint: string | null): void {
  const box = textBox();
  $('composer').classList.toggle('blocked-by', hint !== null);
  if (box._ph) setText(box._ph, hint ?? box.getAttribute('data-ph') ?? '');
}

export const focusComposer = (): void => focusField(textBox());

export function startReply(id: string, name: string, text: string): void {
  composer.reply?.set(id, name, text);
  focusComposer();
}

export const clearReply = (): void => composer.reply?.clear();

function send(): void {
  const box = textBox();
  const words = box.value.trim();
  if (!session.ownerId || !route.openId || isWriting() || !words) return;
  if (!profileReady()) {
    needProfile();
    return;
  }
  box.value = '';
  syncPlaceholders();
  autoGrow(box);
  refocus(box);
  const replyTo = composer.reply?.get() ?? null;
  clearReply();
  door.threads.send(route.openId, words, replyTo);
}

/** The player is still typing, so a burst that is gathering waits for the next text. */
function holdBurst(): void {
  if (route.openId) door.threads.hold(route.openId);
}

function onInput(): void {
  const box = textBox();
  autoGrow(box);
  if (box.value) warmUp.warm('typing');
  if (box.value.trim()) holdBurst();
}

function onKeyDown(event: KeyboardEvent): void {
  // The Enter that confirms a Korean or Japanese syllable belongs to the keyboard.
  if (!isKey(event, 'Enter') || event.isComposing) return;
  event.preventDefault();
  if (event.shiftKey || !door.setUp.enterSends()) insertNewline(textBox());
  else send();
}

export function installComposer(): void {
  composer.reply = replyBar($('composer'));
  const box = textBox();
  box.addEventListener('keydown', onKeyDown);
  box.addEventListener('input', onInput);
  box.addEventListener('keyup', () => autoGrow(box));
  typingWatch(box, holdBurst);
  $('btn-send').addEventListener('mousedown', (event) => event.preventDefault());
  $('btn-send').addEventListener('click', send);
}
