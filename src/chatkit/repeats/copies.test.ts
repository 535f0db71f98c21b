/*
 * Pins down how a reply is checked against earlier texts: the rules that call two texts alike, the
 * hits and the note built from them, then the last filter for doubles and the count of unanswered
 * texts. The cases share no state, so they can run in any order.
 */
import { expect, it } from 'vitest';
import { copyScore, nearCopies, repeatNote } from './copies';
import { freshTexts } from './fresh';
import { oldAsk } from './old-ask';
import { similarRule } from './similar';
import { faceTokens } from './worn';

// The identical pair "lol ok" meets no rule because similarRule needs three words on both sides.
// "game" against "news" still leaves five of the first six words in place, enough for "first
// words".
it.each([
  ['Ok see you soon!', 'ok... see you soon', 'same'],
  ['lol ok', 'LOL ok!', ''],
  ['omg did you see the game last night', 'omg did you see the news last night', 'first words'],
  ['so I was thinking we could grab food', 'so I was thinking about the trip and food', 'first words'],
  ["can't wait to see the new movie with you", "the new movie with you, can't wait to see it", 'overlap'],
  ['I still think about that night at the lake', 'Honestly that night at the lake was something', 'phrase'],
  ['I still think about "that night at the lake"', 'Honestly “that night at the lake” was something', ''],
  ['Jules you free tonight or what', 'Jules you free tomorrow or not?', ''],
  ['오늘 뭐 해', '오늘 뭐 해', 'same'],
  ['저녁 7시 영화 볼래?', '영화는 7시에 시작해', ''],
])('%j against %j meets %j', (a, b, rule) => expect(similarRule(a, b, 'Jules')).toBe(rule));

it.each([
  ['저녁 7시 영화 볼래?', '7시에 만나'],
  ['PC방 갈래?', 'PC방에서 만나'],
  ['OK、行こう', 'OK!'],
  ['Встретимся в 7?', 'Кино в 7'],
])('takes %j for no copy of %j', (text, said) => expect(nearCopies([text], [said])).toEqual([]));

it('finds faces by their shape', () => {
  const faces = ':) xD <3 (^o^) o_O -_- ^^ c: >:( :3';
  expect(faceTokens(`hello: 10:30 :: ;-; lol 네~ 안녕~ на_связи ${faces}!!`).join(' ')).toBe(faces);
});

it('names copies and worn-out words and faces in one note', () => {
  const earlier = ['literally vibes :3', 'vibes literally :3', 'literally a vibe :3', 'lol ok', 'hm'];
  const hits = nearCopies(['LOL ok!', 'literally no', 'vibe is literally off', 'bye :3'], earlier, [], {
    worn: true,
  });
  // "LOL ok!" is a word-for-word copy and scores two; the text with both worn words and the one
  // with the worn ":3" score one each. "literally no" uses a single worn word and is no hit.
  expect(copyScore(hits)).toBe(4);
  expect(repeatNote(hits, (name, ...values) => `${name} ${values.flatMap(Object.values)}`)).toBe(
    'reply.repeated “LOL ok!”\nreply.worn vibe, literally\nreply.wornFaces :3',
  );
});

it('wears out no words of a language whose little words it does not know', () => {
  const earlier = ['ich bin da, und du?', 'ich mag das', 'kommst du?', 'du, ich auch', 'ich kann, du :3'];
  const hits = (readable: boolean) =>
    nearCopies(['ich ruf dich an, wenn du magst'], earlier, [], { worn: true, readable });
  // "ich" and "du" each stand in four of the five earlier texts, over the need of three, so only
  // the `readable` switch prevents a hit.
  expect([hits(true).length, hits(false).length]).toEqual([1, 0]);
});

it('drops doubles within a reply, and only long repeats of earlier turns', () => {
  const seven = 'one two three four five six seven';
  // An earlier text blocks its repeat from eight words on, so the seven words stay. "don’t" makes
  // eight, and the key ignores the apostrophe.
  const reply = [', meet me?', '. sure', 'ok', 'OK!', ':) yes', seven, `${seven}, don’t`];
  expect(freshTexts(reply, [seven, `${seven} dont`])).toEqual(['meet me?', 'sure', 'ok', ':) yes', seven]);
});

it('counts unanswered texts once the newest is half an hour old', () => {
  const chat = [{ mine: false }, { mine: true }, { mine: false }, { mine: false, day: 3, time: '10:20' }];
  const at = 3 * 1440 + 10 * 60 + 50;
  // Exactly 30 minutes counts as old and 29 does not.
  expect([oldAsk(chat, at), oldAsk(chat, at - 1), oldAsk(chat), oldAsk(chat.slice(0, 3), at)]).toEqual([
    2, 0, 0, 0,
  ]);
});
