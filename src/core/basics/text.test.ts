import { expect, it } from 'vitest';
import { cutAt } from './text';

it.each([
  ['all', 3, 'all'],
  ['whole', 3, 'who…'],
  ['hi😊', 4, 'hi😊'],
  ['hi😊!', 3, 'hi…'],
])('cuts %j at %i to %j', (text, max, cut) => expect(cutAt(text, max, '…')).toBe(cut));
