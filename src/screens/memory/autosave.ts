/** What is typed on the memory page is saved a moment after the typing stops, for the Zoi it was typed for. */
import { onTyped } from '../../chrome/kit/fields';
import { motion } from '../../chrome/tween';
import { $, setText } from '../../core/basics/dom';
import { dayLabel } from '../../core/clock';
import { door } from '../../core/door';
import { log } from '../../core/log';
import { session } from '../../core/session';
import { feelingsLocked } from '../people/rows/feelings';

const SAVE_AFTER_MS = 700;
const SAVED_SHOWN_MS = 1400;
const SAVED_FADE_MS = 400;

type Timer = ReturnType<typeof setTimeout> | undefined;

export const page = {
  /** Whose memory of whom it was entered for. No owner: it shows nobody's, and writes nothing. */
  memOwner: null as string | null,
  about: '',
  /** The box that the player is typing in, until they leave it. */
  typing: null as HTMLTextAreaElement | null,
};

const saving = { waits: false, memSaveTimer: undefined as Timer, memSavedTimer: undefined as Timer };
const fade = motion();

/** The text that each box was drawn with, renewed at each save. */
const drawnWith = new WeakMap<HTMLTextAreaElement, string>();

export const summaryBox = () => $<HTMLTextAreaElement>('mp-summary');
export const feelingBox = () => $<HTMLTextAreaElement>('mp-opinion');

/** The played Zoi, for as long as the page is theirs. */
export const pageOwner = (): string | null => (page.memOwner === session.ownerId ? page.memOwner : null);

export function drawBox(box: HTMLTextAreaElement, text: string): void {
  if (box === page.typing) return;
  // The same text would still move the caret to its end.
  if (box.value !== text) box.value = text;
  drawnWith.set(box, text);
}

/** Null while the box says what it was drawn with: what came in meanwhile, a new summary say, must not be written over. */
function takeEdit(box: HTMLTextAreaElement): string | null {
  const text = box.value.trim();
  if (text === drawnWith.get(box)?.trim()) return null;
  drawnWith.set(box, text);
  return text;
}

/** Puts the texts of the key memory boxes back into the memory. One edited after its memory went is a new one. */
export function collectMemItems(owner: string): void {
  const { about } = page;
  const boxes = [...$('mp-items').querySelectorAll('textarea')];
  const was = boxes.map((box) => drawnWith.get(box));
  const texts = boxes.map((box) => box.value);
  const edits = boxes.map(takeEdit);
  if (edits.every((edit) => edit === null)) return;
  const there = door.memory.mem(owner, about)?.items.map(({ t }) => t) ?? [];
  door.memory.setItemTexts(owner, about, texts, was);
  edits.forEach((edit, box) => {
    if (edit && !there.includes(was[box] ?? '')) door.memory.addItem(owner, about, edit, { day: dayLabel() });
  });
}

function saySaved(): void {
  const line = $('mp-saved');
  const pose = (k: number) => line.style.setProperty('opacity', String(1 - k));
  fade.stop();
  pose(0);
  setText(line, 'Saved');
  clearTimeout(saving.memSavedTimer);
  saving.memSavedTimer = setTimeout(
    () => fade.start(SAVED_FADE_MS, pose, () => setText(line, '')),
    SAVED_SHOWN_MS,
  );
}

function dropMemSave(): void {
  clearTimeout(saving.memSaveTimer);
  saving.waits = false;
}

/** In another save the page is nobody's until it is entered anew. */
export function leaveMemPage(): void {
  dropMemSave();
  page.memOwner = null;
}

export function saveMemEdits(): void {
  const owner = saving.waits && pageOwner();
  const { about } = page;
  dropMemSave();
  if (!owner) return;
  collectMemItems(owner);
  const [summary, feeling] = [takeEdit(summaryBox()), feelingsLocked() ? null : takeEdit(feelingBox())];
  if (summary !== null) door.memory.setSummary(owner, about, summary);
  if (feeling !== null) door.memory.setOpinion(owner, about, feeling, 'player');
  door.memory.save();
  log.info('memory', 'player edited memories', {
    owner,
    about,
    items: door.memory.mem(owner, about)?.items.length ?? 0,
  });
  saySaved();
}

/** What is typed in the box is saved a moment later, or when it is left. */
export function savesItself(box: HTMLTextAreaElement): void {
  onTyped(box, () => {
    page.typing = box;
    clearTimeout(saving.memSaveTimer);
    Object.assign(saving, { waits: true, memSaveTimer: setTimeout(saveMemEdits, SAVE_AFTER_MS) });
  });
  box.addEventListener('blur', () => {
    saveMemEdits();
    page.typing = null;
  });
}
