/*
 * Checks how a reply is shown while it is typed or streamed in, and which messages are dropped for
 * having no words.
 */
import { expect, it } from 'vitest';
import { draftShown, dropWordless, partialText } from './drafts';

it('types a text out without ever cutting an emoji in half', () => {
  const text = 'hi 😀😀, ok';
  const steps = Array.from({ length: 101 }, (_, percent) => draftShown(text, percent / 100));
  const prefixes = Array.from(text).map((_, i, chars) => chars.slice(0, i + 1).join(''));
  // The Set keeps the first of equal steps in order, so the hundredths must pass through each
  // prefix; half an emoji would add an extra entry.
  expect([...new Set(steps)]).toEqual(['', ...prefixes]);
});

it.each([
  ['{"status":"reply"', ''],
  ['{"texts": [ "hel', 'hel'],
  ['{"texts":["say \\"hi\\"","next', 'say "hi"'],
  ['{"texts":["caf\\u00e', 'caf'],
  ['{"texts":["a\\', 'a'],
  ['{"texts":["a\\\\', 'a\\'],
  ['{"texts":["a\\q', ''],
])('reads the first text of %s', (raw, words) => {
  expect(partialText(raw)).toBe(words);
});

it("drops what says nothing, but not the player's dots", () => {
  const kept = [
    { k: 'text', t: '...' },
    { k: 'text', t: '🙂', ai: true },
    { k: 'note', t: '' },
  ] as const;
  const msgs = [
    { k: 'text', t: '…', ai: true },
    { k: 'thought', t: '(-)' },
    ...kept,
    { k: 'text', t: '' },
  ] as const;
  // dropWordless splices the list it is given, so it gets a copy that can be changed.
  const list = [...msgs];
  dropWordless(list);
  expect(list).toEqual(kept);
});
