/*
 * Holds the emoji, face and laugh functions to exact results, so the blanks, full stops and
 * capitals left after a cut count too. Where a draw decides, the test passes it in as a function,
 * which keeps chance out of the outcome. The face and laugh functions take no draw.
 */
import { describe, expect, it, vi } from 'vitest';
import { emojiUnits, stripEmojiText, tameEmoji } from './emoji';
import { tameFaces } from './faces';
import { tameLaughs } from './laughs';

describe('emoji', () => {
  it('counts a joined emoji as one, a toned one as two and a rare ideograph as none', () => {
    expect(emojiUnits('👨‍👩‍👧 ❤️ 👍🏽 𠮷')).toEqual(['👨‍👩‍👧', '❤️', '👍', '🏽']);
  });

  // A draw must be below the chance: 0.74 < 0.75 lets "lots" keep up to two emoji in each of the
  // last ceil(3 / 2) = 2 texts, but 0.75 lets none. The third text still keeps one, having nothing
  // else.
  it.each([
    ['lots', 0.74, ['a', 'b 😀😀', '😂😂']],
    ['lots', 0.75, ['a', 'b', '😂']],
    ['one', 0.49, ['a', 'b', '😂']],
    ['none', 0, ['a', 'b', '😂']],
  ])('holds a reply to mode %s on a draw of %d', (mode, draw, kept) => {
    expect(tameEmoji(['a 😀', 'b 😀😀😀', '😂😂😂'], mode, () => draw)).toEqual(kept);
  });

  it('takes no draw for a reply without emoji', () => {
    const rnd = vi.fn();
    tameEmoji(['hi'], 'lots', rnd);
    expect(rnd).not.toHaveBeenCalled();
  });

  // A text of nothing but emoji comes back whole here, where tameEmoji would cut it to one.
  it.each([
    ['nice 😀 See you', 'nice. See you'],
    ['nice 😀 one', 'nice one'],
    ['🇰🇷', '🇰🇷'],
    ['I ❤️ you so much ❤️', 'I ❤️ you so much'],
    ['I ❤️ Paris', 'I ❤️ Paris'],
    ['😀😀', '😀😀'],
  ])('strips %j to %j', (text, bare) => expect(stripEmojiText(text)).toBe(bare));
});

describe('tameFaces', () => {
  it.each([
    '(привет)',
    '(네)',
    '(ラーメン)',
    '(B형)',
    '(Tシャツ)',
    '(không)',
    '(°2)',
    '(𠮷)',
    '(^_^)',
    '(^_^;)',
    'http://x.io/(°ω°)?q=D',
  ])('leaves %s alone', (words) => expect(tameFaces([`ok ${words}`], false)).toEqual([`ok ${words}`]));

  it.each(['(°ω°)', '（ーー;）', '(ツ)', '(ノಠ益ಠ)', '¯\\_(ツ)_/¯'])('removes the undrawable %s', (face) => {
    expect(tameFaces([`ok ${face}`, face], false)).toEqual(['ok', face]);
  });

  it('gives a glad text only a glad face in its place', () => {
    expect(tameFaces(['yay (°ω°)'], true, [':(', '-_-', '^^'])).toEqual(['yay ^^']);
  });

  // The last text with both words and a face wins, and its last face moves to the end, behind
  // "ok". ":P" has no words, so it stays and is not the one kept.
  it('keeps one face a reply with the habit, and none without', () => {
    const reply = ['hi:)', 'so ;) well:D, ok', ':P'];
    expect(tameFaces(reply, true)).toEqual(['hi', 'so well, ok :D', ':P']);
    expect(tameFaces(reply, false)).toEqual(['hi', 'so well, ok', ':P']);
  });
});

it.each([
  ['haha', 'LMAO Loool lol Lola', 'HAHA Haha haha Lola'],
  ['haha', 'lol http://x.io', 'lol http://x.io'],
  ['none', 'Lol, état stable', 'État stable'],
  ['none', 'so true, lmao!', 'so true!'],
  ['none', 'lol!', 'haha!'],
  ['none', 'lol :P kidding', ':P kidding'],
  ['none', 'idk lol :/ , ok', 'idk :/, ok'],
  ['', 'lol', 'lol'],
])('tameLaughs in mode %j makes %j %j', (mode, text, tamed) => {
  expect(tameLaughs([text], mode)).toEqual([tamed]);
});
