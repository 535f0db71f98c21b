/*
 * Tests the spell check first as plain functions over one rank table, then in a started host,
 * where a message box is typed into and tapped. The host tests reach that box through `inChat` and
 * wait with `pass`, since lines and bubbles also change on timers. The last test skips the screens
 * and calls the published service.
 */
import { describe, expect, it, vi } from 'vitest';
import { fill, mouse, pass, read, startHost, tap, WORD_LIST } from '../../../tests/support/node';
import { check } from './check';
import { edits1, suggest } from './suggest';
import { rankTable } from './word-list';

const ranks = rankTable(WORD_LIST);

describe('the rules', () => {
  // Stretched words pass by any of three shortenings: "alll" becomes "al", then "al" plus its last
  // letter, "all". "blooorp" gives "blorp", "blorpp" and "bloorp", none of them listed.
  it.each([
    ["don't it’s I'm y'all shan't mightn't dog'd", []],
    ["dont im dog'x blorp's", ['dont', 'im', "dog'x", "blorp's"]],
    ['sooo yesss goood alll blooorp', ['blooorp']],
    ['3rd @blorp #blorp blorp.com a/blorp blorp_x :blorp blorp2 https://a.co/?q=blorp', []],
    ['iPhonne LOLZZ we went to Lisbonne', []],
    ['Lisbonne is far. "Parris" too\nRoome', ['Lisbonne', 'Parris', 'Roome']],
    ['constructor tostring', ['tostring']],
    ['the café, naïvely, cafe\u0301', []],
  ])('finds in %j: %j', (text, wrong) => {
    expect(check(text, -1, (word) => ranks.has(word)).map(({ word }) => word)).toEqual(wrong);
  });

  // The 42 letters of the repeated "ab" exceed the 40 that `suggest` will edit, so nothing is
  // offered.
  it.each([
    ['teh', 'the'],
    ['Recieve', 'Receive'],
    ['WIERD', 'WEIRD'],
    ['tommorow', 'tomorrow'],
    ['Dont', "Don't"],
    ['im', "I'm"],
    ['helllo', 'hello'],
    ['ab'.repeat(21), undefined],
    ['tihs', 'this'],
    ['suceed', 'succeed'],
  ])('puts first for %s: %s', (typed, best) => expect(suggest(typed, ranks)[0]).toBe(best));

  it.each(['tommorow', 'nesesary', 'xqzt', 'iwerdd', "cuodl'nt", 'wouldtn', 'ocasionaly', 'frnedz'])(
    'finds for %s just what editing it twice would',
    (word) => {
      // Nothing here leaves out the words of `NEVER_OFFERED`, so a typed word added above must not
      // lie within two edits of one.
      const listed = (texts: string[]) =>
        texts.filter((text) => ranks.has(text)).sort((a, b) => Number(ranks.get(a)) - Number(ranks.get(b)));
      const near = new Set(listed(edits1(word)));
      // A set keeps first places, so words one edit away stay ahead of more common ones two edits
      // away.
      const all = new Set([...near, ...listed(edits1(word).flatMap(edits1))]);
      // Farther words only fill up to four: two near words leave room for two more, four for none,
      // and seven are cut to five.
      expect(suggest(word, ranks)).toEqual([...all].slice(0, near.size > 4 ? 5 : 4));
    },
  );
});

async function inChat() {
  const host = await startHost();
  await host.openApp();
  await tap('.hub2-tile[data-app="list"]');
  await tap('#thread-list .row', 'Sora');
  const box = document.querySelector('#msg-input') as HTMLTextAreaElement;
  // The caret is set before the tap because the overlay reads it shortly after the release.
  async function tapAt(caret: number): Promise<void> {
    box.setSelectionRange(caret, caret);
    await tap('#msg-input');
  }
  return { host, box, tapAt };
}

describe('a message box', () => {
  it('marks a word once it is finished, and replaces or learns it', async () => {
    const { host, box, tapAt } = await inChat();
    await fill('#msg-input', 'teh <b> zzqqxxjj');
    expect(read('.sp-bad')).toEqual(['teh']);
    // The word at the caret gets its line when the box is redrawn 1050 ms after the last input.
    await pass(1100);
    expect(read('.sp-bad')).toEqual(['teh', 'zzqqxxjj']);

    // Place 3 is just after "teh", and a caret at either edge of a word counts as on it.
    await tapAt(3);
    mouse(document.querySelector('.sp-chip'), 'mousedown');
    expect([box.value, box.selectionStart, read('.sp-pop')]).toEqual(['the <b> zzqqxxjj', 3, []]);

    await tapAt(10);
    expect(read('.sp-pop > *')).toEqual(['No suggestions', 'Ignore']);
    await tap('.sp-ignore');
    expect(read('.sp-bad')).toEqual([]);
    expect((await host.restart()).globals.HalcyraSpell.words()).toEqual(['zzqqxxjj']);
  });

  it('never writes a suggestion into a text that has changed, and shows nothing when switched off', async () => {
    const { host, box, tapAt } = await inChat();
    await fill('#msg-input', 'so wierd');
    await tapAt(5);
    // Setting the value fires no input event, so the bubble stays open. Its word stood at 3 to 8,
    // where the new text has only "rd", so the pick is dropped.
    box.value = 'wierd';
    mouse(document.querySelector('.sp-chip'), 'mousedown');
    expect(box.value).toBe('wierd');

    await tapAt(2);
    host.globals.HalcyraHost.setUp.setSpellOn(false);
    // No event reports the switch; `followBoxes` notices it on its timer.
    await pass(250);
    expect(read('.sp-bad, .sp-pop')).toEqual([]);
    await tapAt(2);
    expect(read('.sp-pop')).toEqual([]);
  });

  it('takes the names in the phone as they are typed, and leaves other languages alone', async () => {
    const { host } = await inChat();
    // The space at the end puts the caret past "blorp", which is therefore marked without a wait.
    await fill('#msg-input', "sora, mina and felix's velladm blorp ");
    expect(read('.sp-bad')).toEqual(['blorp']);
    host.globals.HalcyraHost.cfg.update({ replyLang: 'Spanish' });
    await pass(250);
    expect(read('.sp-bad')).toEqual([]);

    host.globals.HalcyraHost.cfg.update({ replyLang: '' });
    const device = vi.spyOn(navigator, 'language', 'get');
    const marked = async (language: string) => {
      device.mockReturnValue(language);
      await pass(250);
      return read('.sp-bad');
    };
    expect([await marked('en-GB'), await marked('de-DE')]).toEqual([['blorp'], []]);
  });
});

it('keeps the newest 500 learned words, each in its first place', async () => {
  const { HalcyraSpell: spell } = (await startHost({ stored: { hc_spell_learned: '{"no":"list"}' } }))
    .globals;
  expect(spell.words()).toEqual([]);
  spell.setWords(Array.from({ length: 600 }, (_, at) => `W${at}`));
  // "w1" keeps its place, the empty word is ignored, and "zoi's", now with a straight apostrophe,
  // is the 501st and pushes out "w0".
  for (const word of ['w1', 'Zoi’s', '']) spell.learn(word);
  const words = spell.words();
  expect([words.length, words[0], ...words.slice(-2)]).toEqual([500, 'w1', 'w499', "zoi's"]);
});
