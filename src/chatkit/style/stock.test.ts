/*
 * Checks the wording side of the style code: typing marks and dashes plainly, varying stock
 * phrases, remembering what was sent, and cutting signatures. Most cases are pure text in and text
 * out. The unstock cases script their random draws and count them, while the shared ring is module
 * state that lives on between calls.
 */
import { describe, expect, it } from 'vitest';
import { plainType } from './plain';
import { sharedLately, sharedNote } from './shared-ring';
import { stripSignature } from './signature';
import { unstock } from './stock';

describe('plainType', () => {
  // No options are given, so a dash between words becomes a comma and a hanging one vanishes. In
  // the second case the outer dashes go first, then those beside a mark, and only the remaining
  // two turn into commas.
  it.each([
    ['“it’s fine…”', '"it\'s fine..."'],
    ['— well — maybe - no. — ok -- ! —', 'well, maybe, no. ok!'],
    ['8 – 10 or 8 - 10 pm', '8-10 or 8 - 10 pm'],
    ['9am – 5pm or 9 a.m. - 5:30 p.m.', '9am-5pm or 9 a.m. - 5:30 p.m.'],
    ['$5 – $10, £5k – £10k, 5 € - 10 €', '$5-$10, £5k-£10k, 5 € - 10 €'],
    ['at 5pm — 3 of us, got 3 — $5 each, 5pm - 5% off', 'at 5pm, 3 of us, got 3, $5 each, 5pm, 5% off'],
    ["Certainly, it's worth noting that we Utilize it", 'we use it'],
    ['Certainly! 😀', 'Certainly! 😀'],
    ['Of course not!', 'Of course not!'],
    ['delve — HTTPS://x.io/a--b/delve/’s — ok', 'dig, HTTPS://x.io/a--b/delve/’s, ok'],
    ['; so hi :)', 'so hi :)'],
    ['idk :/ ok :3 , fine', 'idk :/ ok :3, fine'],
    [':) sure', ':) sure'],
    [':3 sure', ':3 sure'],
    ['see http://x.io :) ok :)', 'see http://x.io :) ok :)'],
    ['felix--b@mail.com — www.x.com/a--b', 'felix--b@mail.com, www.x.com/a--b'],
    ["J'utilise trop mon téléphone, tu utilises quoi ?", "J'utilise trop mon téléphone, tu utilises quoi?"],
    ['Я — твоя сестра, работаю 9 – 18', 'Я - твоя сестра, работаю 9-18'],
    ['ngl — möglich', 'ngl, möglich'],
    ['我——不知道', '我, 不知道'],
  ])('types %j as %j', (text, typed) => expect(plainType(text)).toBe(typed));

  it("follows the Zoi's dash style and dots", () => {
    // The new full stop gives "Wait" its capital, but the abbreviation "z.B." starts no sentence
    // and the link keeps its small letter.
    expect(plainType('no — wait, z.B. mit — http://x.io — ok —', { dash: 'period', dots: true })).toBe(
      'no. Wait, z.B. mit. http://x.io. Ok...',
    );
  });
});

describe('unstock', () => {
  // A swap takes one draw to decide and one to choose. "Sounds good!" was said lately, so it needs
  // only the choice. "nothing planned yet" takes four, because its first replacement, "no plans
  // yet", is itself swapped by the next entry.
  it.each<[text: string, draws: number[], reworded: string]>([
    ['Honestly, it is honestly fine, tbh.', [], 'it is fine.'],
    ['look at this', [], 'look at this'],
    ['to be honest with you, I miss him', [], 'to be honest with you, I miss him'],
    ['...wait what', [], '...wait what'],
    ['honestly 😀', [], 'honestly 😀'],
    ['tbh не знаю', [], 'не знаю'],
    ['that sounds good', [], 'that sounds good'],
    ['nothing much to say', [], 'nothing much to say'],
    ['well, nah nothing much 😀', [0.4, 0.3], 'well, nah the usual 😀'],
    ['no worries', [0.5], 'no worries'],
    ['Sounds good!', [0], 'Works for me!'],
    ['im just chillin here', [0, 0], 'im taking it easy here'],
    ['nothing planned yet', [0, 0, 0, 0.5], 'not sure yet'],
  ])('rewords %j', (text, draws, reworded) => {
    let taken = 0;
    expect(unstock([text], { recent: ['SOUNDS GOOD'], rnd: () => draws[taken++] ?? 0 })).toEqual([reworded]);
    expect(taken).toBe(draws.length);
  });

  it("cuts another Zoi's sentence as long as words of its own remain", () => {
    const shared = ['what a day', 'good night'];
    // "Good night" is shared too, but two words are too few to count as copied.
    expect(unstock(['What a day! Good night.', 'what a day', '...'], { shared })).toEqual(['Good night.']);
    expect(unstock(['What a day!'], { shared })).toEqual(['What a day!']);
  });
});

it("remembers the newest 48 longer sentences, and never gives back a Zoi's own", () => {
  // "Hi you" is too short to be noted, so each call adds one key. With the one from "2" that makes
  // 51, and the ring drops days 0 to 2.
  for (let n = 0; n < 50; n++) sharedNote(1, [`Hi you. It's day ${n}!`]);
  sharedNote('2', ['this is mine']);
  expect(sharedLately('1')).toEqual(['this is mine']);
  expect(sharedLately(2)).toHaveLength(47);
  expect(sharedLately(2)[0]).toBe('its day 3');
});

// The brackets and the stop in the name must match literally, and the first name alone also counts
// as a signature.
it.each([
  ['see you\n\n— **Jo (J.) Lee**', 'see you'],
  ['see you *jo*', 'see you'],
  ['see you - Jo', 'see you'],
  ['call me Jo', 'call me Jo'],
  ['**Jo**', '**Jo**'],
])('stripSignature makes %j %j', (text, unsigned) =>
  expect(stripSignature(text, 'Jo (J.) Lee')).toBe(unsigned),
);
