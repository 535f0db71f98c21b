/*
 * Checks the way from a typed reply to spoken clips: dropping what is not said aloud, rewording
 * the rest, limiting a whole turn and packing it for the voice. The turn and packer cases make a
 * fresh object each, because both remember what earlier calls did.
 */
import { describe, expect, it } from 'vitest';
import { callClips, callPacker } from './clips';
import { callStyle } from './style';
import { callSentences, callTrim, callTurn } from './turn';
import { callWords } from './words';

const words = (count: number) => Array(count).fill('word').join(' ');

it.each([
  ['Hey! *picks up the phone and smiles*', 'Hey!'],
  ['you *really* came', 'you really came'],
  ['Я *не* люблю тебя *вздыхает*', 'Я не люблю тебя'],
  ['*No* quiero', 'No quiero'],
  ['(i pick up the phone while walking) Hi', 'Hi'],
  ['Hi (in the kitchen, she hums)', 'Hi'],
  ['sh*t you are so f*cking late (*^_^*)', 'sht you are so fcking late'],
  ['Come early (8:30)', 'Come early (8:30)'],
  ['It was fine (mostly)', 'It was fine (mostly)'],
])('says only the words of %j', (typed, said) => {
  expect(callWords(typed).trim()).toBe(said);
});

// "TV" keeps its capitals beside "SHOW" because its sentence has small letters, while "YA" in an
// all-capital sentence is calmed. "OK" follows the word before it: small after the shouted
// "HONESTLY", untouched after the acronym "NASA".
it.each([
  ['omg that is SO good lol lmao', 'oh my god that is so good haha'],
  ['the U.S. loves R&B', 'the U.S. loves R&B'],
  ['idk. well Omg and OMG', "I don't know. well Oh my god and oh my god"],
  ['HONESTLY OK', 'Honestly ok'],
  ['NASA OK', 'NASA OK'],
  ['my TV SHOW is on', 'my TV show is on'],
  ['SEE YA LATER', 'See ya later'],
  ["and I'M sure I DON'T", "and I'm sure I don't"],
  ['well... maybe ... not...! Fine… Go..', 'well... maybe, not! Fine. Go.'],
  ['what?!1 xD <3 ok~~ then,,sure', 'what? ok then, sure'],
])('speaks %j', (typed, said) => {
  expect(callStyle(typed, {})).toBe(said);
});

it('leaves abbreviations, capitals and the Dutch word for fun alone in another language', () => {
  expect(callStyle('u r SIKICI, veel lol haha hahaha', {}, { english: false })).toBe(
    'u r SIKICI, veel lol haha',
  );
});

describe('a call turn', () => {
  it.each([
    'This is one of many sentences.',
    'Αυτή είναι μία από πολλές προτάσεις.',
    'هذه واحدة من جمل كثيرة جدا.',
    'यह बहुत सारे वाक्यों में से एक है।',
    '오늘은 정말 좋은 날이에요.',
  ])('ends after four sentences, whatever the script: %s', (sentence) => {
    expect(callTrim(`${sentence} `.repeat(12))).toBe(`${sentence} `.repeat(4).trim());
  });

  it('ends sentences at their marks, and not inside a number', () => {
    expect(callSentences('It is 3.5 now. "Go!" 好。ok')).toEqual(['It is 3.5 now.', '"Go!"', '好。', 'ok']);
  });

  it('laughs once and asks once, over all its pieces', () => {
    const turn = callTurn();
    expect(turn.take('lol are you home?')).toBe('haha are you home?');
    // The same turn has already laughed and asked, so both the question and the "lol" disappear
    // here.
    expect(turn.take('Are you sure? Good lol.')).toBe('Good.');
    expect([turn.cut(), turn.full()]).toEqual([true, false]);
  });

  it('cuts an endless first sentence at a comma and says nothing more', () => {
    expect(callTrim(`${words(25)}, ${words(65)}. And more.`)).toBe(`${words(25)}.`);
  });

  it.each(['วันนี้ฉันไปตลาดกับแม่แล้วก็ซื้อผลไม้มาเยอะมาก ', '今日は母と一緒に市場へ行って果物をたくさん買いました、'])(
    'ends also where no space parts the words: %s',
    (phrase) => {
      // Each phrase ends in a blank or a comma; the slice drops that last character, and a full
      // stop takes its place.
      expect(callTrim(phrase.repeat(12))).toBe(`${phrase.repeat(3).slice(0, -1)}.`);
    },
  );

  it('lets its question run over the cap, and no other sentence', () => {
    expect(callTrim(`${words(30)}. ${words(14)}? Bye.`)).toBe(`${words(30)}. ${words(14)}?`);
    expect(callTrim(`${words(30)}. ${words(14)}.`)).toBe(`${words(30)}.`);
  });
});

describe('clips', () => {
  it('cuts a long sentence at spaces and keeps its words', () => {
    const clips = callClips(words(60));
    // The text has 299 characters. The last blank up to position 110 is at 109, so two cuts each
    // take 109 characters and the blank after them, which leaves 79.
    expect(clips.map(({ length }) => length)).toEqual([109, 109, 79]);
    expect(clips.join(' ')).toBe(words(60));
  });

  it.each([
    ['neutral', 'sad'],
    ['happy', 'happy'],
  ])('joins a short %s sentence to the next', (mood, joined) => {
    const packer = callPacker();
    expect(packer.add('Well.', mood)).toEqual([]);
    // "Well." is under 30 characters, so it waits and joins whatever the moods. A neutral mood
    // gives way to the next one, while "happy" is kept. At 76 characters the clip passes the 60
    // that make it ready at once.
    expect(packer.add('x'.repeat(70), 'sad')).toEqual([{ t: `Well. ${'x'.repeat(70)}`, mood: joined }]);
  });

  it('lets only the first clip go early', () => {
    const packer = callPacker();
    // Eight words are 39 characters: enough for the 30 that the first tick asks for, too few for
    // the 60 needed once a clip has gone out. The second text therefore waits for flush.
    const given = [1, 2].map(() => [...packer.add(words(8)), ...packer.tick()].length);
    expect([...given, packer.flush().length]).toEqual([1, 0, 1]);
  });
});
