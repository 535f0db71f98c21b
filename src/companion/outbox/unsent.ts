/**
 * The texts that the game has answered, and that no snapshot has held yet: those it has taken, and those that failed.
 * Without this list the next snapshot would wipe them, words and all.
 */
import { device } from '../../core/host-env';
import { dequeue, hasOrigin, outbox, readEntries } from './queue';
import { type Entry, isText, type TextEntry } from './rules';

const UNSENT_KEY = 'hc_unsent';

const unsent = { texts: [] as TextEntry[] };

export const unsentTexts = (): readonly TextEntry[] => unsent.texts;

function store(texts: TextEntry[]): void {
  unsent.texts = texts;
  if (texts.length > 0) device.setJson(UNSENT_KEY, texts);
  else device.remove(UNSENT_KEY);
}

export const keepUnsent = (text: TextEntry): void => store([...unsent.texts, text]);

export function dropUnsent(goes: (text: TextEntry) => boolean): void {
  if (unsent.texts.some(goes)) store(unsent.texts.filter((text) => !goes(text)));
}

/** A tapback on a text that the game has yet to store would be lost. */
export function isOnUnsent(entry: Entry): boolean {
  const { args } = entry;
  if (isText(entry) || !('id' in args)) return false;
  const texts = [...unsent.texts, ...outbox.entries.filter(isText)];
  return texts.some(({ id, msg }) => id === args.id && msg.rc !== 'failed');
}

/** A snapshot holds them, or their chat was cleared and would come back with them. */
export function forgetTexts(goes: (text: TextEntry) => boolean): void {
  const waiting = outbox.entries.filter(isText).filter(goes);
  dropUnsent(goes);
  if (waiting.length > 0) dequeue(...waiting);
}

export function loadUnsent(): void {
  unsent.texts = readEntries(UNSENT_KEY).filter(hasOrigin).filter(isText);
}
