/*
 * Ties the shared composer to the open thread. The callbacks given to `wireComposer` read the
 * route and the session when they are called, so one wired composer serves whichever chat is open.
 * While the played Zoi answers, `syncReplying` locks the box, draws the words so far and calls
 * itself again by a timer until the writing ends.
 */
import type { HintedField } from '../../../chatkit/thread/composer/hints';
import { find } from '../../../chatkit/thread/rules/ids';
import { route } from '../../../chrome/screens';
import { $, setText } from '../../../core/basics/dom';
import { door } from '../../../core/door';
import { firstNameIn, session } from '../../../core/session';
import { type Composer, wireComposer } from '../../chat/composer';
import { warmUp } from '../../ports';

const LIVE_WORDS_MS = 60;

const composer = {
  wired: null as Composer | null,
  liveWordsTimer: null as ReturnType<typeof setTimeout> | null,
};

const textBox = () => $<HTMLTextAreaElement & HintedField>('msg-input');

/**
 * Null means that the played Zoi is not answering here. An empty string means that they are, with
 * no words yet, so test against null and not for truth.
 */
const wordsSoFar = (): string | null =>
  session.ownerId && route.openId ? door.threads.writing(route.openId) : null;

/** Whether the played Zoi is the one answering in the open chat. */
export const isWriting = (): boolean => wordsSoFar() !== null;

function drawLiveWords(): void {
  const words = wordsSoFar();
  const shown = words || `${firstNameIn(session.ownerName)} is typing...`;
  const writing = $('msg-writing');
  writing.classList.toggle('waiting', !words);
  // Unchanged words are left alone, so a reader who scrolled up is not thrown back to the end by
  // each tick.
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
  // `??=` starts a timer only when none is pending, however often redraws come through here. The
  // callback clears the field first, or the next round could not be set; once unlocked, no new one
  // starts.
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

/**
 * Does nothing until `installComposer` has run.
 */
export const startReply: Composer['replyTo'] = (...text) => composer.wired?.replyTo(...text);

export function drawComposer(): void {
  composer.wired?.follow();
  syncReplying();
}

/** The same two Ruza's chat is another one in another save. */
function chatName(): string {
  const played = door.people.played();
  // An empty `played` is returned as it is, so that no name is made from the open id alone.
  return played && `${played} ${route.openId}`;
}

export function installComposer(): void {
  const box = textBox();
  composer.wired = wireComposer({
    area: $('composer'),
    box,
    button: $('btn-send'),
    chat: chatName,
    holds: (id) => Boolean(route.openId && find(door.threads.get(route.openId)?.msgs ?? [], id)),
    // Closed while the played Zoi answers, in step with the lock in `syncReplying`.
    open: () => Boolean(session.ownerId && route.openId) && !isWriting(),
    send: (words, replyTo) => route.openId && door.threads.send(route.openId, words, replyTo),
    hold: () => route.openId && door.threads.hold(route.openId),
  });
  box.addEventListener('input', () => box.value && warmUp.warm('typing'));
}
