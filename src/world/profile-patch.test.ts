/*
 * Applies one patch at a time to the same frozen card and compares the whole result, so a field
 * that the patch does not name must come out unchanged.
 */
import { expect, it } from 'vitest';
import type { ProfileCard, ProfilePatch } from '../core/brain/memory';
import { patchedProfile } from './profile-patch';

const A = { id: 'a', t: 'Pets', v: 'a cat' };
const B = { id: 'b', t: '', v: 'untitled' };
const CARD = { facts: 'old', sections: [A, B], unlinked: ['9'] };

// Null drops a section, or does nothing for an unknown id; `b` goes too, as a blank text leaves it
// without title and text.
it.each<[ProfilePatch, ProfileCard]>([
  [{ facts: '' }, { facts: '' }],
  [{ sections: { a: { v: ' a dog ' } } }, { sections: [{ ...A, v: 'a dog' }, B] }],
  [{ sections: { c: { t: 'New' } } }, { sections: [A, B, { id: 'c', t: 'New', v: '' }] }],
  [{ sections: { a: null, c: null } }, { sections: [B] }],
  [{ sections: { b: { v: ' ' } } }, { sections: [A] }],
  [{ unlinked: { 9: true, 10: true } }, { unlinked: ['9', '10'] }],
  [{ unlinked: { 9: false } }, { unlinked: [] }],
])('applies %j and nothing else', (patch, changed) => {
  expect(patchedProfile(Object.freeze(CARD), patch)).toEqual({ ...CARD, ...changed });
});
