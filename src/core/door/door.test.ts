/*
 * Checks the door against brain objects that are stubbed as globals after the door was imported.
 * One test goes from no brain to a partial one, one from a brain that answers to one that throws,
 * and the table runs box edits on a plain record.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { door } from '.';

afterEach(() => vi.unstubAllGlobals());

it('answers "nothing there" without the brain, and reaches one that loads later', async () => {
  expect([door.cfg.get(), await door.chat.talkChats(), door.memory.length('short')]).toEqual([{}, [], 16]);
  expect(door.has('chat', 'unread')).toBe(false);
  vi.stubGlobal('HalcyraChat', { unread: () => true, talkChats: async () => null });
  expect([door.chat.unread(), door.has('chat', 'unread')]).toEqual([true, true]);
  // What could not be read is not an empty list.
  expect(await door.chat.talkChats()).toBeNull();
  // The stub has no `foldTalk`, so the call falls back to false. `threads` has a placeholder
  // `list`, yet `has` speaks for the brain alone.
  expect([door.chat.foldTalk(true), door.has('chat', 'foldTalk'), door.has('threads', 'list')]).toEqual([
    false,
    false,
    false,
  ]);
});

it('gives the last settings while the brain fails to, so that a change made from them loses nothing', () => {
  const getCfg = vi.fn(() => ({ cloud: { key: 'k' } }));
  vi.stubGlobal('HalcyraChat', { getCfg });
  const before = door.cfg.get();
  getCfg.mockImplementation(() => {
    throw new Error('broken');
  });
  expect([before, door.cfg.get()]).toEqual([{ cloud: { key: 'k' } }, { cloud: { key: 'k' } }]);
});

// Columns: name, items, texts now in the boxes, texts they were drawn with, items after. In the
// first case, finding and writing box by box would make a into b, find that one again for box two,
// and end as "c b".
it.each([
  ['a box changed to another box’s old text', 'a b', ['b', 'c'], ['a', 'b'], 'b c'],
  ['an emptied box, and a memory that came meanwhile', 'new a b', [' ', 'b'], ['a', 'b'], 'new b'],
  ['a memory that went while its box was edited', 'b', ['x', 'y'], ['a', 'b'], 'y'],
  ['a memory that went under an untouched box', 'b', ['a', 'y'], ['a', 'b'], 'y'],
  ['two memories with the same text', 'a a', ['a', 'z'], ['a', 'a'], 'a z'],
  ['boxes by position', 'a b c', ['x', ''], undefined, 'x c'],
])('writes the memory boxes back: %s', (_, before, texts, was, after) => {
  const memory = { summary: '', items: before.split(' ').map((t) => ({ t })) };
  vi.stubGlobal('HalcyraMemory', { mem: () => memory });
  door.memory.setItemTexts('1', '2', texts, was);
  expect(memory.items.map(({ t }) => t).join(' ')).toBe(after);
});
