/*
 * Carries out the phone's edits of what a Zoi remembers. Each edit runs through `edit`, which
 * makes the change, saves and redraws, in that order. Edits of whole texts can bring along `was`,
 * the values that the phone knew, and are dropped if the game holds something else by now.
 * `memory.fold` stands apart: it hands a chat to the memory to be folded and answers whether that
 * was done.
 */
import { oneLine } from '../../../../src/chatkit/words';
import type { Boxes } from '../../../../src/core/door/memory-edit';
import { presentLabel } from '../../memory/store';
import { type Answers, door, list, need, person, phone, record, text, zoi } from '../reach';

type Memory = ReturnType<typeof door>['memory'];

/**
 * If `change` throws, nothing is saved or redrawn and the request is refused with that error.
 */
async function edit(change: (memory: Memory) => unknown) {
  await change(door().memory);
  door().memory.save();
  phone().redraw();
  return { ok: true };
}

/** The edits that take whose memory it is, whom it is about, and one text. */
const withValue =
  (name: 'removeItem' | 'removeItemByText') =>
  ({ about, value }: { about: string; value: string }, owner: string) =>
    edit((memory) => memory[name](owner, person(about), text(value ?? '')));

/** An edit that has waited on the phone must not undo what was written here since. */
const hasNewer = (now: string | undefined, was: string[] | undefined): boolean =>
  was !== undefined && !list(was).includes(oneLine(now ?? ''));

/**
 * Without `was` the edit is always written. With `was: ['Bo']` and a stored "Bob", `hasNewer` is
 * true and "Bob" stays. The phone is still told `ok: true`, since a dropped edit is no failure.
 */
const withWords =
  (name: 'setNickname' | 'setNotes', read: 'nickname' | 'notes') =>
  ({ about, value, was }: { about: string; value: string; was?: string[] }, owner: string) =>
    edit((memory) => {
      // `person(about)` is worked out even when `was` is missing, so the bare `about` in the write
      // has passed the check by then.
      if (!hasNewer(memory[read](owner, person(about)), was)) memory[name](owner, about, text(value ?? ''));
    });

/**
 * An empty place stays null rather than being left out, so every box keeps its position in the
 * list.
 */
const boxes = (texts: Boxes): Boxes => list(texts).map((box) => (box == null ? null : text(box)));

export const memoryAnswers: Answers<`memory.${string}`> = {
  'memory.setNickname': withWords('setNickname', 'nickname'),
  'memory.setNotes': withWords('setNotes', 'notes'),
  'memory.removeItem': withValue('removeItem'),
  'memory.removeItemByText': withValue('removeItemByText'),
  'memory.setSummary': ({ about, value, was }, owner) =>
    edit((memory) => {
      if (!hasNewer(memory.mem(owner, person(about))?.summary, was))
        memory.setSummary(owner, about, text(value ?? ''));
    }),
  'memory.setOpinion': ({ about, text: words, by, was }, owner) =>
    edit((memory) => {
      // An opinion that does not say whose it is counts as the AI's, while a contact saved without
      // `by` counts as the player's.
      if (!hasNewer(memory.opinion(owner, person(about))?.t, was))
        memory.setOpinion(owner, about, text(words), text(by ?? 'ai'));
    }),
  'memory.saveProfile': ({ id, patch }) => edit((memory) => memory.saveProfile(person(id), record(patch))),
  'memory.saveContact': ({ id, by }, owner) =>
    edit((memory) => memory.saveContact(owner, zoi(id), text(by ?? 'player'))),
  'memory.removeContact': ({ id }, owner) => edit((memory) => memory.removeContact(owner, zoi(id))),
  'memory.setItemTexts': ({ about, value, was }, owner) =>
    edit((memory) => memory.setItemTexts(owner, person(about), boxes(value), was && boxes(was))),
  'memory.forget': ({ about }, owner) => edit((memory) => memory.forget(owner, person(about))),
  'memory.forgetAll': () => edit((memory) => memory.forgetAll()),

  'memory.addItem'({ about, text: words, opts }, owner) {
    // Only a real `true` pins. A day has to be a string if one is given.
    const marks = { pinned: opts?.pinned === true, day: opts?.day && text(opts.day) };
    return edit((memory) => memory.addItem(owner, person(about), text(words), marks));
  },

  'memory.togglePin': ({ about, value, pinned }, owner) =>
    edit((memory) => {
      // The item is found by its exact text. The phone sends the state it wants and the memory can
      // only toggle, so an item that is already in that state is left alone; asking twice does not
      // undo the pin.
      const item = memory.mem(owner, person(about))?.items.find(({ t }) => t === value);
      if (Boolean(item?.pinned) !== pinned) memory.togglePin(owner, about, value);
    }),

  async 'memory.fold'({ key, force }) {
    // Looking through the entries, instead of indexing by `key`, finds only the chats themselves
    // and no inherited property such as "constructor".
    const chats = Object.entries(need(phone().phoneSnapshot)().threads);
    const conv = chats.find(([pair]) => pair === key)?.[1];
    const { memory, cfg } = door();
    // An unknown key gives false without anything being folded.
    return Boolean(
      conv && (await memory.maybeFoldConv(conv, key, conv.names, cfg.get(), force === true, presentLabel())),
    );
  },
};
