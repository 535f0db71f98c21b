/*
 * Pins the exact output of applyHabits, of the seeded numbers and of recase with tables of cases.
 * The habit cases replace the random source with a scripted list of draws, so they fix both the
 * resulting texts and how many numbers the steps consume. Seed values are compared digit for
 * digit, and recase is checked by mode and language.
 */
import { describe, expect, it } from 'vitest';
import { applyHabits } from './habits';
import { seededRnd, unitOf } from './random';
import { recase, SOME_LANGUAGE } from './recase';

/**
 * At 97 characters this passes the 90 from which "triple" splits a text. The stops after "Dr" and
 * "3" end no sentence, so the cuts are at 52 and 81. Sharing the reply with "ok" leaves room for
 * two pieces, and 52 lies nearest the ideal 48.5.
 */
const LONG =
  'I saw Dr. Lee at 3. Then we walked all the way down. It was a lovely evening out! Come next time?';

describe('applyHabits', () => {
  // Each case lists every draw that it takes, in order.
  it.each<[habits: string, texts: string[], draws: number[], shaped: string[]]>([
    ['', ['a  b'], [], ['a  b']],
    [
      'triple runon',
      [LONG],
      [],
      [
        'I saw Dr. Lee at 3. Then we walked all the way down.',
        'It was a lovely evening out!',
        'Come next time?',
      ],
    ],
    ['triple', [LONG, 'ok'], [], [LONG.slice(0, 52), LONG.slice(53), 'ok']],
    ['runon', ['so.', 'well...', 'ok.'], [], ['so well... ok.']],
    ['runon', ['so.', 'http://x.io'], [], ['so.', 'http://x.io']],
    ['noperiods', ['ok.', 'at 3.', 'hm...'], [], ['ok', 'at 3.', 'hm...']],
    ['haha', ['Lol http://x.io/lol'], [], ['Haha http://x.io/lol']],
    ['lmao', ['haha hehe http://x.io/haha'], [0.4, 0.5], ['lmao lol http://x.io/haha']],
    ['lmao', ['nice', 'http://x.io/lol'], [0.5, 0.6], ['nice lol', 'http://x.io/lol']],
    ['lmao dots', ['you ok? '], [], ['you ok?']],
    ['lmao smash emoticons', ['so sorry!'], [], ['so sorry!']],
    ['dots', ['fine!', ':)'], [0.5], ['fine...', ':)']],
    ['caps smash', ['at 5!', 'omg', 'ok'], [0.4, 0.4, 0.5], ['at 5!', 'OMG', 'ok AHHHH']],
    ['emoticons', ['yay'], [0.3, 0.9], ['yay :)']],
    ['emoticons', ['hi <3', 'yay'], [0.3], ['hi <3', 'yay']],
    ['typofix', ['ok', 'rowan @hello coffee'], [0.3, 0.002], ['ok', 'rowan @hello cofefe', '*coffee']],
    ['typofix', ['coffee', 'a', 'b'], [0.3, 0], ['coffee', 'a', 'b']],
    ['typoleave', ['hello'], [0.2, 0.001], ['hlelo']],
    ['typoleave', ['https://example.com'], [0.2], ['https://example.com']],
    ['typofix', ["möglicherweise wouldn't"], [0.3], ["möglicherweise wouldn't"]],
  ])('%j shapes %j', (habits, texts, draws, shaped) => {
    let taken = 0;
    const options = {
      habits: habits.split(' ').filter(Boolean),
      faces: [':)', ':(', '-_-'],
      names: ['Rowan Lee'],
      // A draw beyond the list reads as 0, which passes every chance, so an unplanned draw shows
      // up in the count below.
      rnd: () => draws[taken++] ?? 0,
    };
    expect(applyHabits(texts, options)).toEqual(shaped);
    // Right texts are not enough: a draw more or less would shift all later ones for the same
    // seed. With three texts "typofix" changes nothing, yet it has already taken both its draws.
    expect(taken).toBe(draws.length);
  });

  it('adds nothing playful to an upset reply', () => {
    const habits = ['noperiods', 'lmao', 'caps', 'smash', 'kaomoji'];
    // A draw of 0 would let every chance succeed, so here the upset flag has to do the holding
    // back, for the full stop too.
    expect(applyHabits(['no way.'], { habits, faces: [':)'], upset: true, rnd: () => 0 })).toEqual([
      'no way.',
    ]);
  });
});

it('gives a seed the same numbers in every build', () => {
  const rnd = seededRnd('abc');
  expect([rnd(), rnd()]).toEqual([0.5166419988963753, 0.6596221292857081]);
  // unitOf keeps the last three digits of the hash: "abc" hashes to 440920331, which gives 0.331.
  expect([unitOf('abc'), unitOf()]).toEqual([0.331, 0.261]);
});

// Without a language, a lone "i" becomes "I" only if the text has no letter beyond a to z, so the
// "ż" protects the Polish "i". The Croatian case has plain letters only and depends on the
// language being named.
it.each<[mode: string, text: string, cased: string, language?: string]>([
  ['punctuation', '"hey? i think so.) ok\n yes, i.e. that', '"Hey? I think so.) Ok\n Yes, i.e. That'],
  ['lowercase', "Hey Jo. OK then! I'm in, I guess", "hey Jo. OK then! i'm in, i guess"],
  ['punctuation', 'see http://x.io', 'see http://x.io'],
  ['punctuation', 'jasne że ty i ja', 'Jasne że ty i ja'],
  ['punctuation', 'ti i ja', 'Ti i ja', 'Croatian'],
  ['punctuation', 'am 5. und 6. mai, z.B. mit Anna', 'Am 5. und 6. mai, z.B. mit Anna', 'German'],
  ['punctuation', 'il treno? i bus no', 'Il treno? I bus no', 'Italian'],
  ['punctuation', 'iyi misin? çok iyi', 'İyi misin? Çok iyi', 'Turkish'],
  ['lowercase', 'Isındım. İyiyim', 'ısındım. iyiyim', 'Turkish'],
  ['punctuation', 'iyi misin? çok iyi', 'iyi misin? Çok iyi', SOME_LANGUAGE],
  ['punctuation', 'Zoë and i', 'Zoë and I', 'English'],
  ['lowercase', 'Ich komme am 6. Juni. Und du?', 'ich komme am 6. Juni. und du?', SOME_LANGUAGE],
  ['lowercase', 'Işıl geldi', 'ışıl geldi', SOME_LANGUAGE],
  ['punctuation', "¿vienes? 's avonds niet, np. jutro", "¿Vienes? 's avonds niet, np. jutro", 'Spanish'],
  ['punctuation', 'привет. как дела?', 'Привет. Как дела?'],
  ['lowercase', 'Über dich. Я тут. İyi. ÖPNV', 'über dich. я тут. iyi. ÖPNV'],
])('recase to %s makes %j %j', (mode, text, cased, language) =>
  expect(recase(text, mode, language)).toBe(cased),
);
