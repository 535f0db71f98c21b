/*
 * Checks how a streamed reply turns into spoken sentences, first on liveSegmenter alone and then
 * on turnReader, with its clips and its said list. The table feeds each reply one character at a
 * time and again in two pieces at every cut, since the points where a stream breaks must not
 * change what is said. The later cases cover when a clip comes out, a script the voice cannot
 * read, the time a long run of dots takes and which questions a turn keeps.
 */
import { expect, it } from 'vitest';
import type { MoodPart } from '../../link/protocol/calls';
import { turnReader } from './reader';
import { liveSegmenter } from './segmenter';

function sentencesOf(pieces: string[]): string[] {
  const given: string[] = [];
  const segmenter = liveSegmenter((words, mood) =>
    given.push(mood === 'neutral' ? words : `${mood}: ${words}`),
  );
  pieces.forEach(segmenter.feed);
  segmenter.end();
  return given;
}

/**
 * Has 37 characters without its spaces, over the 24 that let a sentence go out alone. With them it
 * has 44, so 13 copies make 572, a 14th still passes the limit of 600, and at 616 the rest is
 * dropped.
 */
const LONG = 'This sentence is long enough to stand alone.';

it.each<[string, string, string[]]>([
  ['a short sentence waits for the next', `Hi. ${LONG} Bye.`, [`Hi. ${LONG}`, 'Bye.']],
  [
    'a mood tag ends the sentence before it',
    'Well, [Sad] he left [sighs] me.',
    ['Well,', 'sad: he left me.'],
  ],
  ['an action goes and a stressed word stays', '*laughs* That is **so** good *waves*', ['That is so good']],
  [
    'a stage direction goes and an aside stays',
    'Yes (I pick up the cup) fine (mostly).',
    ['Yes fine (mostly).'],
  ],
  ['what never closes', 'Fine *really (you know [and so', ['Fine really (you know']],
  ['only the quotes of a story', ' "Hello," she said, “you there.” She waved.', ['Hello, you there.']],
  ['nothing of JSON', '[ "Hello there, my dear old friend. " ]', []],
  ['no thinking', `<think>${LONG} </think> Hello.`, ['Hello.']],
  ['no thinking after the first words', `Hm. <think>${LONG}</think>Hello.`, ['Hm. Hello.']],
  ['what only looks like thinking', 'I <think> so', ['I <think> so']],
  ['no thinking that never opened', 'He asks (again) *how* I am</think> *really* fine', ['fine']],
  ['nothing that only the eye reads', 'Look 😀 :-) https://a.example/b #cats', ['Look cats']],
  ['no more than about 600 characters', `${LONG} `.repeat(16), Array(14).fill(LONG)],
])('says %s, wherever the reply is cut', (_, reply, said) => {
  expect(sentencesOf([...reply])).toEqual(said);
  // Both ends are included, so an empty piece is fed too, and a cut can fall inside the emoji,
  // between its two halves.
  for (let at = 0; at <= reply.length; at++)
    expect(sentencesOf([reply.slice(0, at), reply.slice(at)]), `cut at ${at}`).toEqual(said);
});

it('gives the voice its first clip before the reply ends, and no script that it cannot read', () => {
  const clips: MoodPart[] = [];
  const reader = turnReader('en', true, (clip) => clips.push(clip));
  reader.feed(`[happy] ${LONG} `);
  expect(clips).toEqual([{ t: LONG, mood: 'happy' }]);
  reader.feed('こんにちは。');
  reader.end();
  expect(clips).toHaveLength(1);
  // The voice gets no clip of the unreadable sentence, yet said still holds it, joined to the one
  // before because the mood is the same.
  expect(reader.said).toEqual([{ t: `${LONG} こんにちは。`, mood: 'happy' }]);
});

it('speaks a Japanese sentence as soon as it is there, though the next comes only later', () => {
  const clips: MoodPart[] = [];
  const sentence = '今日は本当にとても楽しかったですね、またいつか一緒に遊びに行きましょう。';
  turnReader('ja', false, (clip) => clips.push(clip)).feed(sentence);
  expect(clips).toEqual([{ t: sentence, mood: 'neutral' }]);
});

it('reads a reply that loops on dots as fast as any other', () => {
  const began = performance.now();
  expect(sentencesOf([`I see${'.'.repeat(100_000)}`])).toHaveLength(1);
  expect(performance.now() - began).toBeLessThan(5000);
});

it('asks its one question whole, also with a German date or abbreviation in it', () => {
  const said = (english: boolean, reply: string) => {
    // With an empty language the flag alone decides whether the English rules apply.
    const reader = turnReader('', english, () => {});
    [...reply].forEach(reader.feed);
    reader.end();
    return reader.said.map(({ t }) => t).join();
  };
  const question = 'Kommst du dann wirklich schon am 24. Dezember zu uns, z.B. mit dem Zug?';
  expect(said(false, `${question} Bist du da?`)).toBe(question);
  expect(said(false, `Bist du da? ${question}`)).toBe('Bist du da?');
  // A statement after the question is kept, a second question is not.
  expect(said(false, 'Bist du da? Ich komme heute erst um 18:30. Ist das gut?')).toBe(
    'Bist du da? Ich komme heute erst um 18:30.',
  );
  expect(said(true, 'Are you home? I really am back at 7. Is that okay?')).toBe(
    'Are you home? I really am back at 7.',
  );
});
