import { type HintedField, syncPlaceholders } from '../../../chatkit/thread/composer/hints';
import { type ReplyBar, replyBar } from '../../../chatkit/thread/composer/reply-bar';
import { typingWatch } from '../../../chatkit/thread/composer/typing-watch';
import { focusField, refocus } from '../../../chrome/keyboard';
import { isKey } from '../../../chrome/keyboard/boxes';
import { autoGrow, enterSends, insertNewline } from '../../../chrome/keyboard/composer-size';
import { needProfile, profileReady } from '../../../chrome/nav/set-up';
import { route } from '../../../chrome/screens';
import { convKey } from '../../../conversations/pair';
import { $, setText } from '../../../core/dom';
import { door } from '../../../core/door';
import { REMOTE } from '../../../core/host-env';
import { services } from '../../../core/services';
import { session } from '../../../core/session';
import { firstWord } from '../../../core/text';
import { draftNow, playedIsReplying } from '../../../game/exchange/draft';
import { chatOf } from '../../../game/store/chat-state';

const LIVE_WORDS_MS = 60;
const HOLD_PING_GAP_MS = 1500;

const composer = {
  reply: null as ReplyBar | null,
  /** In the phone app: the played Zoi's words so far by the other Zoi's id, as the game last reported. */
  remoteWriting: {} as Record<string, string>,
  liveWordsTimer: null as ReturnType<typeof setTimeout> | null,
  pingedAt: 0,
};

const textBox = () => $<HTMLTextAreaElement & HintedField>('msg-input');

const openKey = (): string | null =>
  session.ownerId && route.openId ? convKey(session.ownerId, route.openId) : null;

/** Whether the played Zoi is the one answering in the open chat. */
export function isWriting(): boolean {
  if (!REMOTE) return playedIsReplying();
  return openKey() !== null && (route.openId ?? '') in composer.remoteWriting;
}

function drawLiveWords(): void {
  const words = REMOTE ? composer.remoteWriting[route.openId ?? ''] : draftNow(openKey() ?? '');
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

/** Takes the game's typing report in the phone app. */
export function setWriting(report: Record<string, string> | null | undefined): void {
  composer.remoteWriting = report ?? {};
  if (route.screen === 'thread') syncReplying();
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

/** A ping that is lost only means that the answer starts a little early. */
async function quietly(ask: () => unknown): Promise<void> {
  try {
    await ask();
  } catch {}
}

function holdPing(other: string): void {
  const link = services.HalcyraLink;
  if (!link || Date.now() - composer.pingedAt < HOLD_PING_GAP_MS) return;
  composer.pingedAt = Date.now();
  void quietly(() => link.request('threads.hold', { other }));
}

/** The player is still typing, so a burst that is gathering waits for the next text. */
function holdBurst(): void {
  const key = openKey();
  if (key) chatOf(key).running?.hold?.();
  if (REMOTE && route.openId) holdPing(route.openId);
}

function onInput(): void {
  const box = textBox();
  autoGrow(box);
  if (box.value) void quietly(() => services.HalcyraWarm?.('typing'));
  if (box.value.trim()) holdBurst();
}

function onKeyDown(event: KeyboardEvent): void {
  // The Enter that confirms a Korean or Japanese syllable belongs to the keyboard.
  if (!isKey(event, 'Enter') || event.isComposing) return;
  event.preventDefault();
  if (event.shiftKey || !enterSends()) insertNewline(textBox());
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
