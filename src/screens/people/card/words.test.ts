/*
 * Checks the functions that turn raw game data and the player's typing into the words on a
 * person's card. Plain values go in and finished words or rows come out, with no page or game set
 * up. The tables hold mainly edge cases: absent fields, nulls, odd digits and fallbacks.
 */
import { expect, it } from 'vitest';
import { listWords, lookRows, namesOf, pronounWords, schoolOf } from './facts/facts-words';
import { beliefOf } from './knows/knows-model';
import { cleanAge, cleanName } from './notes/you-rules';
import { causeWords, growthRow, moodBoxes, quirkRows } from './now/now-words';

// What is current wins over what is lasting, so Hair is short. A line without a dash is passed
// over, which leaves Eyes empty, and of the outfits only the everyday one counts. The scar is
// split at its first colon, so its value keeps the second.
it('reads looks into the six rows and the extra ones', () => {
  const rows = lookRows({
    lasting: '- Hair: long\n-scar: left cheek: old\n- From their profile: tall\nEyes: no dash',
    current: '- Hair: short\n- Wearing (everyday outfit): jeans\n- Wearing (formal): a suit',
  });
  expect(rows.map((row) => row.join('=')).join()).toBe(
    'Body=,Hair=short,Eyes=,Skin=,Wearing=jeans,Accessories=,Scar=left cheek: old',
  );
});

// A student who also has work gets no school.
it.each([
  [{ student: true, step: 'LowTeen' }, 'Middle school'],
  [{ student: true, step: 'Youth' }, 'College'],
  [{ student: true, step: 'HighTeen', work: 'Barista' }, ''],
])('names the school of %j', (facts, school) => {
  expect(schoolOf(facts)).toBe(school);
});

// Weight is the distance from zero: 9, 4.4 and 3 are shown, while 2 and the reason without a value
// are the two smaller ones. The pill rounds 4.4 to +4.
it('shows the three weightiest reasons for a mood, and counts the others', () => {
  const reasons = [
    { emotion: 'Calm', value: 2 },
    { emotion: 'Sad', title: 'Left out', reason: 'not invited', from: 'Jun', value: -9 },
    { emotion: 'Happy', from: 'Sora', value: 4.4 },
    { emotion: 'Bored' },
    { emotion: 'Tense', value: -3 },
  ];
  const [doing, feeling] = moodBoxes({ mood: 'Sad', reasons }, { own: false, developer: true });
  expect(doing).toEqual({ rows: [], nothing: 'Nothing in particular.' });
  expect(feeling.tail).toBe('And 2 smaller ones.');
  expect(feeling.rows).toEqual([
    { label: 'Mood', value: 'Sad' },
    { label: 'Sad · Left out', value: 'Not invited (because of Jun)', pill: '-9' },
    { label: 'Happy', value: '(because of Sora)', pill: '+4' },
    { label: 'Tense', value: '', pill: '-3' },
  ]);
});

// With no name to put in, `{other}` becomes "someone"; with no reaction, the words come from the
// cause's own key.
it.each([
  ['Dev_Anything', 'ignored', 'forced by hand'],
  ['Push_Block', 'ignored', 'since blocking you'],
  ['Social_Fight', 'fought with {other}', 'since they fought with someone'],
  ['Career_GotPromoted', undefined, 'since got promoted'],
])('words the cause %s', (cause, reaction, words) => {
  expect(causeWords(cause, reaction)).toBe(words);
});

// The leading "lately:" goes in either case, and a line with nothing after it falls back on the
// cause.
it.each([
  ['lately: quieter than usual. ', 'Quieter than usual.'],
  ['Lately:', 'Since blocking you'],
])('makes a sentence of "%s"', (line, value) => {
  expect(growthRow({ q: 'more_quiet' }, line, 'since blocking you', false)).toMatchObject({
    label: 'More quiet',
    value,
  });
});

it('shows nothing for what the brain gives as null', () => {
  const flavor = { name: 'Temper', flavor: null as unknown as string };
  expect([listWords(null), namesOf([null]), namesOf(null), pronounWords(null)]).toEqual(['', '', '', '']);
  expect(quirkRows([flavor], [])).toEqual([{ label: 'Temper', value: '' }]);
});

it('lists texting habits in one row', () => {
  expect(quirkRows([], ['lowercase', { id: 'triple' }, {}, 'big_words'])).toEqual([
    { label: 'Texting', value: 'Texts in lowercase, several short texts in a row, big words' },
  ]);
});

// `believesKey` comes before `belief`. A key that is no known belief gives way to the words in
// `believes`, and an empty item counts as believed.
it.each([
  [{ believesKey: 'no', belief: 'doubts' }, 'no'],
  [{ believesKey: 'what', believes: 'Doubts it' }, 'doubts'],
  [{}, 'yes'],
])('finds the belief of %j', (item, belief) => {
  expect(beliefOf(item)).toBe(belief);
});

// Full-width and Arabic digits are read as numbers. An empty age stays empty, while null marks one
// that is refused, such as 0 or 121.
it("cleans the player's age and name", () => {
  expect(['007', '２５', '٢٥', '', '0', '121', '12a', '-5'].map(cleanAge)).toEqual([
    '7',
    '25',
    '25',
    '',
    null,
    null,
    null,
    null,
  ]);
  expect(cleanName('  van <der>   "Berg"\u0007 ')).toBe('van der Berg');
});
