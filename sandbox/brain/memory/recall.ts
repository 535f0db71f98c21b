/*
 * Stores dated memories that one owner has of another person and turns them into the paragraph
 * that goes into a prompt. New items are added at the end, so list order is age order, and the
 * fading, the prompt and the trimming all count on that. Pinned items are exempt from fading and
 * trimming. Adding an item does not save by itself: the caller has to call keep or save
 * afterwards.
 */
import type { Heard, MemoryBrain, MemoryItem } from '../../../src/core/brain/memory';
import { keep, kept } from '../surroundings';
import { bullets, lines, mentions, oneLine } from '../words';
import { entriesOf, entryOf, openMemory, presentLabel, presentWhen } from './store';

/** Unpinned memories of one person; the oldest fade. */
const ITEMS_KEPT = 24;
const HEARD_TOLD = 3;
/**
 * Written by itemLine and looked for by trimMemories, which sees only the finished text and has no
 * other way to tell a pinned memory.
 */
const PINNED = '(never forget) ';

function addItem(owner: string, about: string, text: string, marks: Omit<MemoryItem, 't'> = {}): void {
  const memory = openMemory(owner, about);
  const had = memory.items.find(({ t }) => t === text);
  // A memory with the same text is not added twice. It keeps its first date and place, and the
  // repeat can pin it but never unpin it.
  if (had) had.pinned ||= marks.pinned;
  else memory.items.push({ t: text, when: presentWhen(), ...marks });
  // With 25 unpinned items this picks the first one; with 24 or fewer it is empty.
  const faded = memory.items.filter(({ pinned }) => !pinned).slice(0, -ITEMS_KEPT);
  memory.items = memory.items.filter((item) => !faded.includes(item));
  memory.updated = Date.now();
}

const itemLine = ({ t, pinned, day }: MemoryItem): string =>
  `${pinned ? PINNED : ''}${oneLine(t)}${day ? ` (${day})` : ''}`;

/** One paragraph, oldest first. The AI client knows it by its opening, "Your memories". */
function promptBlock(owner: string, about: string, name: string): string {
  const { summary = '', items = [] } = entryOf(owner, about).memory ?? {};
  // oneLine matters here, since trimMemories takes each line of the paragraph as one memory.
  const body = lines(summary && `In short: ${oneLine(summary)}`, bullets(items.map(itemLine)));
  return body && lines(`Your memories of ${name}:`, body);
}

/** That paragraph without its oldest unpinned memory; null when it has none. */
export function trimMemories(paragraph: string): string | null {
  const all = paragraph.split('\n');
  // The heading and the summary do not start with a dash, so they are never the line that goes.
  const oldest = all.findIndex((line) => line.startsWith('- ') && !line.startsWith(`- ${PINNED}`));
  return oldest < 0 ? null : all.filter((_, index) => index !== oldest).join('\n');
}

/**
 * An opinion alone does not list a person; there must be a memory record too.
 */
const memList = (owner: string) =>
  Object.entries(entriesOf(owner)).flatMap(([about, { memory, opinion }]) =>
    memory && (memory.summary || memory.items.length > 0 || opinion) ? [{ about, m: memory }] : [],
  );

/**
 * Looks for the names in what the owner remembers of other people, and keeps the last three
 * matches in list order.
 */
function heardAbout(owner: string, names: string[], other: string): Heard[] {
  return memList(owner)
    .filter(({ about }) => about !== other)
    .flatMap(({ about, m }) => m.items.map(({ t, day }) => ({ t, about, when: day })))
    .filter(({ t }) => names.some((name) => mentions(t, name)))
    .slice(-HEARD_TOLD);
}

/** The fold counts stay, or the forgotten texts would be folded again. */
function wipe(owner: string, about: string): void {
  // This is the stored object itself, so the changes below reach the save. When there is no entry,
  // it is a throwaway.
  const entry = entryOf(owner, about);
  const { memory } = entry;
  delete entry.opinion;
  if (memory) Object.assign(memory, { summary: '', items: [], updated: Date.now() });
}

export const recall = {
  // With create, a missing record is added to the save; without it, the answer is null and nothing
  // changes.
  mem: (owner, about, create) => (create ? openMemory(owner, about) : (entryOf(owner, about).memory ?? null)),
  memList,
  addItem,
  promptBlock,
  heardAbout,
  nowLine: () => `Your memories are dated; it is now ${presentLabel()}.`,
  save: keep,
  forget(owner, about) {
    wipe(owner, about);
    keep();
  },
  forgetAll() {
    for (const owner of Object.keys(kept().hcMinds?.entries ?? {})) {
      for (const about of Object.keys(entriesOf(owner))) wipe(owner, about);
    }
    keep();
  },
} satisfies Partial<MemoryBrain>;
