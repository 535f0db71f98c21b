/*
 * Checks the service's small pure helpers: the limit banner's words, the model filter and the
 * key's fingerprint.
 */
import { expect, it } from 'vitest';
import { cloudPickable, keyTag, limitText } from './cloud';

// 3541 s rounds up to 60 min, shown as a bare hour.
it.each([
  [0, '1 min'],
  [3540, '59 min'],
  [3541, '1 h'],
  [5400, '1 h 30 min'],
])('counts %i s of the message limit as %s', (seconds, words) => {
  expect(limitText(seconds)).toBe(`Message limit reached · resets in ${words}`);
});

it("offers only the service's own chat models", () => {
  const listed = ['gpt-4.1-mini', 'nimbla-summary', 'Nimbla-Events', 'NIMBLA-CHAT', 'nimbla-events-2'];
  expect(cloudPickable(listed)).toEqual(['NIMBLA-CHAT', 'nimbla-events-2']);
});

// For "a": 5381 * 33 + 97 = 177670, or 2b606 in hex.
it('takes a fingerprint that stays within 32 bits', () => {
  expect(['', 'a', 'hello world'].map(keyTag)).toEqual(['', '2b606', '3551c8c1']);
});
