/*
 * Checks that cutting never leaves half an emoji, and that typed spellings find a name.
 */
import { expect, it } from 'vitest';
import { cutAt, plainName } from './text';

// In the last case the cut falls between the emoji's two code units, so both go.
it.each([
  ['all', 3, 'all'],
  ['whole', 3, 'who…'],
  ['hi😊', 4, 'hi😊'],
  ['hi😊!', 3, 'hi…'],
])('cuts %j at %i to %j', (text, max, cut) => expect(cutAt(text, max, '…')).toBe(cut));

it.each([
  ['İrem', 'irem'],
  ['Işıl', 'ışıl'],
  ['José', 'jose'],
  ['Maria Clara', 'ｍａｒｉａ　ｃｌａｒａ'],
  ['Søren Weiß', 'soren weiss'],
  ['민준', '민주'],
  ['O’Brien', "o'brien"],
  ['أحمد', 'احمد'],
])('finds %s by "%s"', (name, typed) => expect(plainName(name)).toContain(plainName(typed)));
