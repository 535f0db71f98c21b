/*
 * Checks that bracketed tags are read and removed from a model's text, and that quoted older texts
 * are shown with their neighbours.
 */
import { describe, expect, it } from 'vitest';
import { replyContext } from './quote-context';
import { aiTags } from './tags';

describe('aiTags', () => {
  // "wave" and the blank and "keine" feelings are passed over for later tags, while the second
  // REPLY is removed unused.
  it('takes the first tag of each kind that says something, and removes them all', () => {
    const raw =
      '[react: wave][REACT: heart] sure [REPLY: #03]\n[FEEL:  ][FEEL: keine][FEEL: warm ][save: Rowan][REPLY: 9]ok';
    expect(aiTags(raw)).toEqual({ text: 'sure\nok', react: 'love', replyN: 3, feel: 'warm', save: 'Rowan' });
  });

  // Ordinary brackets such as "[Friday night]" must survive.
  it.each([
    ['[REPLY: later] hi [REPLY: #1, #2]', 'hi'],
    ['hi [REACT：love] [REACT love]\n[REACT: love', 'hi'],
    ['[FEEL: happy [very]] [Save the date]', '[Save the date]'],
    ['[#4] [#5] hi [#6] you[#7]', 'hi you[#7]'],
    ['[#2] [Tuesday, yesterday 23:10] hi', 'hi'],
    ['[Friday, 8 days ago 07:26] hi [7:26]', 'hi'],
    ['[#1] [화요일 19:00] 응', '응'],
    ['[Dienstag, vor 3 Tagen 19:00] ja', 'ja'],
    ['[mardi 19:00] oui', 'oui'],
    ['[Friday night] hi', '[Friday night] hi'],
  ])('reads %j as %j', (raw, text) => expect(aiTags(raw).text).toBe(text));
});

describe('replyContext', () => {
  const chat = [...'abcdefgh'].map((id) => ({ id, who: 'Jo', text: id }));

  // With the history starting at 5, "c" already stands in the block of "a", "f" is not older, and
  // the block of "d" stops at "e".
  it('shows each older quoted text once, among its neighbours', () => {
    expect(replyContext(chat, 5, ['a', 'c', 'd', 'f', 'unknown'])).toBe(
      '> Jo: a\n  Jo: b\n  Jo: c\n  ...\n  Jo: b\n  Jo: c\n> Jo: d\n  Jo: e',
    );
  });
});
