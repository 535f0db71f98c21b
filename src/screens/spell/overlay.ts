/** Keeps a message box's wavy lines up to date, and offers suggestions for the word that is tapped. */
import { type Field, holdsFocus, replaceRange, selectionOf } from '../../chrome/keyboard/boxes';
import { msSince } from '../../core/basics/numbers';
import { door } from '../../core/door';
import { repliesInEnglish } from '../../core/settings';
import { closeBubble, openBubble } from './bubble';
import type { Misspelled } from './check';
import { matchCopy, newCopy, scrollCopy, writeCopy } from './copy';
import { spell } from './engine';
import { awaitingWords } from './word-list';

/** For this long after a key the word at the caret is unfinished, and gets no line. */
const TYPING_MS = 1000;
const DRAW_AFTER_TYPING_MS = 1050;
const CLOSE_AFTER_BLUR_MS = 200;
/** The caret arrives a moment after the release. */
const CARET_MS = 30;

interface Checked {
  box: Field;
  holder: HTMLElement;
  copy: HTMLElement;
  /** 0 after a tap. */
  typedAt: number;
  drawn: { text: string; on: boolean; bad: Misspelled[] };
}

const attached = new Map<Field, Checked>();

/** Who is answered in another language writes in it too. */
const checking = (): boolean => door.setUp.spellOn() && !awaitingWords() && repliesInEnglish();

function typingAt({ box, typedAt }: Checked): number {
  const [start, end] = selectionOf(box);
  return holdsFocus(box) && start === end && msSince(typedAt) < TYPING_MS ? end : -1;
}

function draw(checked: Checked): void {
  const { box, copy } = checked;
  const [text, on] = [box.value, checking()];
  const bad = text && on ? spell.check(text, typingAt(checked)) : [];
  writeCopy(copy, text, bad);
  matchCopy(copy, box);
  checked.drawn = { text, on, bad };
}

function replaceWord(checked: Checked, { start, end, word }: Misspelled, suggestion: string): void {
  const { box } = checked;
  // The game's view does not report every key, so the word may have moved since the bubble opened.
  if (box.value.slice(start, end) !== word) return;
  replaceRange(box, start, end, suggestion);
  try {
    box.dispatchEvent(new Event('input', { bubbles: true }));
  } catch {
    draw(checked);
  }
}

function offerAtCaret(checked: Checked): void {
  if (!checking()) return;
  const [caret] = selectionOf(checked.box);
  checked.typedAt = 0;
  draw(checked);
  const tapped = checked.drawn.bad.find(({ start, end }) => start <= caret && caret <= end);
  if (!tapped) return closeBubble();
  openBubble(checked.holder, {
    suggestions: spell.suggest(tapped.word),
    onPick: (suggestion) => replaceWord(checked, tapped, suggestion),
    onIgnore() {
      spell.learn(tapped.word);
      attached.forEach(draw);
    },
  });
}

function listen(checked: Checked): void {
  const { box, holder, copy } = checked;
  let pause: ReturnType<typeof setTimeout> | undefined;
  box.addEventListener('input', () => {
    checked.typedAt = Date.now();
    closeBubble();
    draw(checked);
    clearTimeout(pause);
    pause = setTimeout(draw, DRAW_AFTER_TYPING_MS, checked);
  });
  box.addEventListener('scroll', () => scrollCopy(copy, box));
  box.addEventListener('blur', () => {
    // A press on the focused box renews the game's keyboard by a blur and a focus, which must not close it.
    setTimeout(() => holdsFocus(box) || closeBubble(holder), CLOSE_AFTER_BLUR_MS);
    draw(checked);
  });
  // A click on a text box never reaches the box's own listeners.
  box.addEventListener('mouseup', () => setTimeout(offerAtCaret, CARET_MS, checked));
}

export function attach(box?: Field | null): void {
  const holder = box?.parentElement;
  if (!box || !holder || attached.has(box)) return;
  // The browser's own lines would double ours.
  box.setAttribute('spellcheck', 'false');
  const copy = holder.appendChild(newCopy());
  const checked = { box, holder, copy, typedAt: 0, drawn: { text: '', on: false, bad: [] } };
  attached.set(box, checked);
  listen(checked);
  draw(checked);
}

function follow(checked: Checked): void {
  const { box, holder, copy, drawn } = checked;
  // An empty box has nothing to show, and is not worth a look at its style.
  if (!box.value && !drawn.text) return;
  const on = checking();
  const rewritten = box.value !== drawn.text;
  if (rewritten || !on) closeBubble(holder);
  if (rewritten || on !== drawn.on) draw(checked);
  else matchCopy(copy, box);
}

/** Catches what no event reports: a text that the app wrote, another type, the switch. */
export const followBoxes = (): void => attached.forEach(follow);
