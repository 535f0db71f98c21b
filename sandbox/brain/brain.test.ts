/*
 * Tests the sandbox's brain modules together on a small simulated game. Before each test a new
 * game and an empty save state are put into the globals that the modules read. The tests then act
 * through calls such as settings.update, memory.maybeFoldConv, doings.act or plans.cancel, and
 * check what comes back or what has become of the game world. Sealing and unsealing keys is
 * asynchronous, so tests that look for keys wait for keysSettled first.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { LIVE_MARK } from '../../src/ai/messages';
import { fitToBudget } from '../../src/ai/request/budget';
import { PROMPT_VARIABLES } from '../../src/core/brain/prompts';
import type { ReplyRuleOptions } from '../../src/core/brain/reply';
import type { Conversation } from '../../src/core/records/conversation';
import { createGame, type Game } from '../game/game';
import { createLevers } from '../game/levers';
import { fullName } from '../world/person';
import { activityOf } from '../world/routine';
import { CAST } from '../world/saves/park';
import { everyone, isHurt, tieBetween, type Zoi } from '../world/world';
import { actions, doings } from './actions';
import { settingsBackup } from './backups/settings';
import { createBoot } from './boot';
import { calendar } from './calendar';
import { facts } from './character/facts';
import { looks } from './character/looks';
import { memory } from './memory';
import { trimMemories } from './memory/recall';
import { plans } from './plans';
import { prompts, T } from './prompts';
import { rules } from './prompts/rules';
import { readout } from './readout';
import { relations } from './relations';
import { keysSettled, readSettings, settings } from './settings/record';
import { voice } from './voice';

const [MINA, JUN, SORA, HANA, NOBODY] = ['101', '102', '103', '105', '999'];
const SETTINGS_FILE = ['ui/phone/saved', 'api_config'] as const;

let game: Game;

beforeEach(() => {
  game = createGame();
  vi.stubGlobal('window', { parent: { gamePage: { game }, sandbox: createLevers(game) } });
  vi.stubGlobal('location', { origin: 'http://127.0.0.1:5183' });
  vi.stubGlobal('wf', { state: {}, save() {} });
  // Comes last, as it reads from the game that was just put in place; the settings module itself
  // lives on between the tests.
  readSettings();
});

describe('settings', () => {
  it('gives a newcomer a name and the built-in AI, and keeps both over a restart', () => {
    settings.update({ theme: 'dark' });
    readSettings();
    expect(settings.getCfg()).toMatchObject({
      playerName: 'Robin',
      provider: 'cloud',
      url: 'https://ai.nimbla.example',
      cloud: { key: expect.any(String) },
      theme: 'dark',
    });
  });

  it('lays a patch over key by key: records whole, null as null, and a cleared name stays cleared', () => {
    settings.update({ own: { url: 'a', model: 'm' }, linkWait: { position: 3 }, memLen: 'short' });
    settings.update({ own: { url: 'b' }, linkWait: null, playerName: '' });
    // A copy, so that the comparison after the restart does not depend on whether readSettings
    // changes the same object.
    const patched = { ...settings.getCfg() };
    expect(patched).toMatchObject({ linkWait: null, playerName: '', memLen: 'short' });
    expect(patched.own).toEqual({ url: 'b' });
    readSettings();
    expect(settings.getCfg()).toEqual(patched);
  });

  it('stores no key in the clear, and has them back after a restart', async () => {
    const secrets = { key: 'hush-1', presets: [{ name: 'Home', key: 'hush-2' }] };
    settings.update({ provider: 'own', url: 'https://one.example', ...secrets });
    await keysSettled();
    const stored = game.settings.get(...SETTINGS_FILE);
    // The stored keys are base64, so they are decoded first: otherwise a key that was merely
    // encoded would slip through the search for 'hush'.
    const sealed = atob(game.settings.get(SETTINGS_FILE[0], 'api_keys') ?? '');
    expect(stored + sealed).not.toContain('hush');

    readSettings();
    // Asked before any await: the other settings are there at once, the keys only after unsealing.
    expect(settings.keysPending()).toBe(true);
    await keysSettled();
    expect(settings.keysPending()).toBe(false);
    expect(settings.getCfg()).toMatchObject(secrets);
  });

  it('never hands a key to an address that it was not typed for', async () => {
    settings.update({ provider: 'own', url: 'https://one.example', key: 'hush' });
    await keysSettled();
    // Rewrites the settings file with another address and leaves the sealed keys file alone. That
    // one still holds the key for one.example, which must not be joined to two.example.
    game.settings.set(...SETTINGS_FILE, JSON.stringify({ provider: 'own', url: 'https://two.example' }));
    readSettings();
    await keysSettled();
    expect(settings.getCfg().key).toBeUndefined();
  });

  it('brings what is damaged back from the settings backup, with its keys, and keeps the rest', async () => {
    const home = { name: 'Home', url: 'https://two.example', key: 'hush-2' };
    settings.update({ provider: 'own', url: 'https://one.example', key: 'hush-1', presets: [home] });
    settingsBackup.backupSettings(settings.getCfg());
    // Changed after the backup, so 'dark' is found only in the stored settings. Seeing it after a
    // repair shows that the backup did not overwrite undamaged values.
    settings.update({ theme: 'dark' });
    await keysSettled();
    const stored = game.settings.get(...SETTINGS_FILE) ?? '';
    const startFrom = async (text: string) => {
      game.settings.set(...SETTINGS_FILE, text);
      readSettings();
      await keysSettled();
      return settings.getCfg();
    };

    expect(await startFrom(stored)).toMatchObject({ theme: 'dark' });
    expect(settings.restoredFromBackup()).toBe(false);
    const damaged = stored.replace('"https://one.example"', '7').replace('"Home"', '{}');
    expect(await startFrom(damaged)).toMatchObject({
      url: 'https://one.example',
      key: 'hush-1',
      theme: 'dark',
    });
    // Cutting off the end leaves text that no longer parses as JSON, so the values must come from
    // the backup.
    expect(await startFrom(stored.slice(0, -9))).toMatchObject({ key: 'hush-1', presets: [home] });
    expect(settings.restoredFromBackup()).toBe(true);
  });
});

describe('prompts', () => {
  it('has a text for every name, which asks only for its own variables and drops none but the two names', () => {
    for (const [name, given] of Object.entries<readonly string[]>(PROMPT_VARIABLES)) {
      // Collects the placeholders in the raw text. given may hold more than asked but not less, or
      // a placeholder would have no value to fill it.
      const asked = [...String(prompts.text?.[name]).matchAll(/\{(\w+)\}/g)].map(([, variable]) => variable);
      const text = prompts.t(name, Object.fromEntries(given.map((variable) => [variable, `<${variable}>`])));
      expect(text, name).not.toBe('');
      expect(given, name).toEqual(expect.arrayContaining(asked));
      // On a call the role has told the situation already.
      const untold = ['name', 'other', name === 'call.dm' && 'situation'];
      for (const variable of given.filter((one) => !untold.includes(one))) {
        expect(text, name).toContain(`<${variable}>`);
      }
    }
  });

  it("leaves braces in somebody's own words alone", () => {
    // Two traps in one note: a second round of filling would replace {other} by B, and '$&' in a
    // plain replacement string would stand for the matched text.
    expect(T('dm.notes', { name: 'A', other: 'B', notes: '{other} $&' })).toContain('{other} $&');
  });

  it('states the JSON form, in the same words whichever fields a turn offers', () => {
    // One turn has its options switched on, the other off. Only these flags differ, so a
    // difference in the text would mean that the form depends on them.
    const [offered, withheld] = [true, false].map((on) => {
      const turn = {
        act: on,
        save: on,
        about: on,
        texterMood: on,
        block: on,
        call: on,
        react: on,
        replyTo: on,
      };
      const options: ReplyRuleOptions = {
        ...turn,
        answer: on,
        other: 'Mina',
        mood: true,
        bond: true,
        plead: [],
      };
      return rules.replyRules(options).join();
    });
    expect(offered).toBe(withheld);
    expect(offered).toContain('{"status":"reply","texts":[');
  });

  it('opens its extras with the headings that the budget cut looks for', async () => {
    let now = '';
    readout.context(CAST.spouse, (live) => {
      now = live?.now ?? '';
    });
    const memories = (await relations.gameMemories(JUN, MINA))?.text ?? '';
    const named = relations.peopleNamed(JUN, 'is sora ok?', [MINA]);
    const content = [now, named, T('dm.gameMem', { name: 'Jun', other: 'Mina', memories })].join('\n\n');
    // A budget of 1 forces the cuts. Three steps mean that the present moment, the named people
    // and the game memories were all found by their headings; a reworded heading would lower the
    // number.
    expect(fitToBudget([{ role: 'system', content }], 1).steps).toHaveLength(3);
  });
});

describe('reads', () => {
  it('answer for everybody, and for an id that nobody has', async () => {
    for (const id of [...everyone(game.world).map((zoi) => String(zoi.id)), NOBODY]) {
      const done = vi.fn();
      readout.context(Number(id), done);
      // Checked before the first await, so the callback must run during the call itself. The reads
      // below only have to settle without an error.
      expect(done).toHaveBeenCalledOnce();
      await Promise.all([
        looks.parts?.(id, ''),
        facts.feelingsData(id),
        relations.gameMemories(id, MINA),
        relations.tiesOf(id),
        voice.block(id, { stats: undefined, other: 'Mina', noRomance: false }),
        voice.traits(id),
      ]);
    }
  });

  it.each([
    ['friends', MINA, SORA, 'none'],
    ['spouses', MINA, JUN, 'none'],
    ['mother and daughter', MINA, HANA, 'kin'],
    ['an adult and a teen', SORA, HANA, 'off'],
    ['somebody unknown', MINA, NOBODY, 'unknown'],
  ])('say what stands in the way of romance between %s', (_, a, b, state) => {
    expect([relations.romanceState(a, b), relations.romanceState(b, a)]).toEqual([state, state]);
  });

  it('count an unknown age as young, and give no teen a flirty mood', () => {
    expect([MINA, HANA, NOBODY].map(relations.isYoung)).toEqual([false, true, true]);
    for (const id of [HANA, SORA]) actions.mood(actions.parseTags('[MOOD: flirty 2]')?.mood ?? '', 2, id);
    // Both were given the mood, yet only Sora has a fate: Hana counts as young, so hers was
    // refused.
    expect(game.world.fates).toEqual({ [SORA]: { mood: 'Flirty' } });
  });

  it('find nobody by a first name that two people have', () => {
    expect(['Sam', 'Sam Rivera', 'sora'].map((name) => relations.findKnown(MINA, name, []))).toEqual([
      null,
      String(CAST.samRivera),
      SORA,
    ]);
  });

  it('give the same calendar all day', async () => {
    const readAt = (hour: number) => calendar.read(MINA, calendar.ticksAt(1002, hour, 0), async () => null);
    // Makes sure that there is something to compare, as two empty calendars would be equal too.
    expect(JSON.stringify(await readAt(9))).toContain('Blossom Festival');
    expect(await readAt(21)).toEqual(await readAt(9));
  });
});

describe('memory', () => {
  const KEY = '101_103';
  // Mina sends the even texts and Sora the odd ones, so 'text 0' is Mina's and 'text 1' Sora's.
  const chatOf = (count: number): Conversation => ({
    ids: [MINA, SORA],
    names: { [MINA]: 'Mina Park', [SORA]: 'Sora Lindqvist' },
    msgs: Array.from({ length: count }, (_, n) => ({ from: n % 2 ? SORA : MINA, k: 'text', t: `text ${n}` })),
    portraits: {},
    unread: {},
    last: 0,
  });
  const fold = (conv: Conversation, force = false) =>
    memory.maybeFoldConv(conv, KEY, conv.names, { memLen: 'short' }, force, 'Tuesday 13:05');
  const counts = () => [memory.start(MINA, SORA, KEY), memory.start(SORA, MINA, KEY)];

  it('folds for both sides once the history is full, and counts messages, not texts', () => {
    expect(fold(chatOf(7))).toBe(false);
    const conv = chatOf(8);
    // Makes nine entries out of eight texts. The fold leaves the last four texts, so it takes four
    // texts and the thought: start becomes 5, an index into msgs. The second and third calls find
    // only the four that were left and do nothing, even when forced.
    conv.msgs.splice(1, 0, { from: SORA, k: 'thought', t: 'a long and private thought' });
    expect([fold(conv), fold(conv), fold(conv, true)]).toEqual([true, false, false]);
    expect(counts()).toEqual([5, 5]);
    const block = memory.promptBlock(SORA, MINA, 'Mina Park');
    expect(block).toMatch(/^Your memories.*\n- Mina said: "text 0".*\n- I said: "text 1"/);
    expect(block).not.toContain('thought');
  });

  it('folds early when forced, and keeps a text that never arrived from the one it was for', () => {
    const conv = chatOf(5);
    // Of five texts the forced fold takes one, Mina's 'text 0'. As it was blocked, Mina remembers
    // sending it and Sora knows nothing of it.
    Object.assign(conv.msgs[0] ?? {}, { rc: 'blocked' });
    expect(fold(conv, true)).toBe(true);
    expect(memory.mem(MINA, SORA, false)?.items).toHaveLength(1);
    expect(memory.mem(SORA, MINA, false)?.items).toEqual([]);
  });

  it('keeps the fold count through Forget, and drops it with a cleared chat', () => {
    fold(chatOf(20));
    memory.forget(SORA, MINA);
    expect([memory.promptBlock(SORA, MINA, 'Mina'), ...counts()]).toEqual(['', 16, 16]);
    // A chat of one message is shorter than the 16 already folded, so it must have been cleared
    // and the count goes to 0. Asking again with 20 shows that the reset lasts.
    expect([1, 20].map((length) => memory.start(SORA, MINA, KEY, length))).toEqual([0, 0]);
  });

  it('lets only unpinned memories fade or be trimmed, the oldest first', () => {
    memory.addItem(SORA, MINA, 'pinned', { pinned: true });
    // Of items 0 to 25 the block drops 0 and 1, and trimming takes 2 next. The space after the
    // number in the patterns also checks that a line break inside a memory becomes a space.
    for (let n = 0; n < 26; n++) memory.addItem(SORA, MINA, `item ${n}\n\nof two paragraphs`);
    const block = LIVE_MARK + memory.promptBlock(SORA, MINA, 'Mina');
    expect(block).toMatch(/pinned\n- item 2 /);
    expect(trimMemories(block)).toMatch(/pinned\n- item 3 /);
    expect(trimMemories(block.split('\n- item')[0] ?? '')).toBeNull();
  });

  it("keeps an opinion only at a change of heart, and never over the player's", () => {
    const feel = (text: string) => memory.setOpinion(SORA, MINA, text, 'ai');
    const feelings = ['so fond of her', 'curious', 'hurt by that', 'still annoyed', 'glad we talked'];
    // Neither fond nor curious is kept at the start; 'hurt' turns the feeling, 'still annoyed'
    // stays on that side, and 'glad' turns it back.
    expect(feelings.map(feel)).toEqual([false, false, true, false, true]);
    memory.setOpinion(SORA, MINA, 'adores her', 'player');
    expect(feel('furious')).toBe(false);
  });

  it('belongs to the save', () => {
    memory.setNickname(MINA, SORA, 'Swan');
    vi.stubGlobal('wf', { state: {}, save() {} });
    expect(memory.nickname(MINA, SORA)).toBe('');
  });
});

describe('what a reply says in "do"', () => {
  const ALL_ON = { lastingOn: true, deathOn: true };
  const perform = (words: string, me: number, asker: number) => {
    const deed = doings.tagsOf(words);
    const cause = `${fullName(everyone(game.world).find(({ id }) => id === asker) as Zoi)}, by text`;
    return deed && doings.act(deed, String(me), { cause, done() {}, failed() {} });
  };

  // Where the label equals the tie that they had before, the words were turned down or not heard
  // as a deed: 'never break up' leaves the spouses as they are.
  it.each([
    ['get married', CAST.bestFriend, 118, 'Spouse'],
    ['Get married.', CAST.ten, CAST.played, 'Friend'],
    ['get married', 108, CAST.played, 'Sister'],
    ['start dating', CAST.nine, CAST.ten, 'Dating'],
    ['start dating', CAST.spouse, CAST.played, 'Spouse'],
    ['start dating', 122, CAST.teen, 'Crush'],
    ['break up', CAST.spouse, CAST.played, 'Ex'],
    ['break up', CAST.bestFriend, CAST.played, 'Best Friend'],
    ['never break up', CAST.spouse, CAST.played, 'Spouse'],
  ])('"%s" leaves %d and %d as %s', (words, me, asker, label) => {
    const tie = () => tieBetween(game.world, me, asker).label;
    const before = tie();
    perform(words, me, asker);
    // The settings still have their defaults here, so the words alone must change nothing.
    expect(tie()).toBe(before);
    settings.update(ALL_ON);
    perform(words, me, asker);
    expect(tie()).toBe(label);
  });

  it('hurts both in a fight for some hours, but never the young', () => {
    settings.update(ALL_ON);
    perform('fight', CAST.teen, CAST.played);
    expect(game.world.fates).toEqual({});
    perform('fight', CAST.bestFriend, CAST.played);
    const hurt = () => everyone(game.world).flatMap((zoi) => (isHurt(game.world, zoi) ? zoi.id : []));
    expect(hurt()).toEqual([CAST.played, CAST.bestFriend]);
    expect(tieBetween(game.world, CAST.bestFriend, CAST.played).values.Friendship).toBe(72);
    createLevers(game).jumpClock(360);
    expect(hurt()).toEqual([]);
  });

  // Corner Cafe is where Sora is at 15:00 anyway, so it means that nothing was done. 'constructor'
  // is a name that plain objects inherit, which a lookup that does not check for own keys would
  // take for a deed.
  it.each([
    ['Go to the Pier.', 'The Pier'],
    ['go home', 'The Loft'],
    ['go to the pier tomorrow', 'Corner Cafe'],
    ['constructor', 'Corner Cafe'],
  ])('"%s" has Sora at %s', (words, place) => {
    createLevers(game).setClock(15);
    perform(words, CAST.bestFriend, CAST.played);
    const sora = everyone(game.world).find(({ id }) => id === CAST.bestFriend) as Zoi;
    expect(activityOf(game.world, sora).site.name).toBe(place);
  });
});

it('calls a plan off once, for both people and for that week only', () => {
  const karaoke = (id: string, day: number) =>
    plans.forDay(id, day).find(({ title }) => /Karaoke/.test(title));
  const id = karaoke(MINA, 1002)?.plan.id ?? '';
  expect([plans.cancel(id), plans.cancel(id)]).toEqual([true, false]);
  // One cancellation must show in both calendars, since Mina and Sora share the plan. A week
  // later, on day 1009, Mina's karaoke still stands.
  expect([karaoke(MINA, 1002), karaoke(SORA, 1002)]).toEqual([undefined, undefined]);
  expect(karaoke(MINA, 1009)).toBeDefined();
  expect(plans.line(SORA, MINA)).toMatch(/^Called off with Mina/);
});

it('sends both people to their plan, unless it was called off or the played Zoi goes to none', () => {
  const levers = createLevers(game);
  // Lists who is at karaoke at a given time: both at 19:05, nobody at 18:59 or 20:00. The clock
  // then goes back to 19:05, where the setting and the cancellation are tried.
  const outAt = (hour: number, minute: number) => {
    plans.tick();
    levers.setClock(hour, minute);
    return everyone(game.world)
      .filter((zoi) => activityOf(game.world, zoi).doing === 'singing karaoke')
      .map(({ id }) => String(id));
  };
  expect([outAt(18, 59), outAt(19, 5), outAt(20, 0)]).toEqual([[], [MINA, SORA], []]);
  settings.update({ planGo: false });
  expect(outAt(19, 5)).toEqual([SORA]);
  settings.update({ planGo: true });
  plans.cancel(plans.forDay(MINA, 1002).find(({ title }) => /Karaoke/.test(title))?.plan.id ?? '');
  expect(outAt(19, 5)).toEqual([]);
});

it('has finished starting only when every step that began has ended', () => {
  const boot = createBoot();
  // Ending a step that never began leaves no step and no start time, and an empty list does not
  // count as finished.
  boot.done('save');
  expect([boot.finished(), boot.since()]).toEqual([false, 0]);
  boot.begin('save', 'Reading your save');
  boot.begin('zoi', 'Reading who you play');
  boot.done('save');
  expect(boot.finished()).toBe(false);
  boot.skipped('zoi', 'not read');
  expect(boot.finished()).toBe(true);
});
