/*
 * Checks the news wiring against a started host whose brain modules are replaced by fakes. A fake
 * records what it is called with and exposes the hooks it was given, so the tests call those hooks
 * as the module would and compare the answers. Time moves through `pass`, which makes the waits
 * for ties exact. The first tests use a fake record; the last one supplies none and fakes the
 * modules that act on the news instead.
 */
import { expect, it, vi } from 'vitest';
import {
  brain,
  CAST,
  FELIX,
  GRACE,
  HANA,
  JUN,
  LIO,
  MINA,
  NOBODY,
  pass,
  SORA,
  startHost,
} from '../../../../tests/support/node';
import { driver, expectAnswers, maker } from '../../../../tests/support/outside-modules';
import type { NewsItem } from '../../../core/brain/town/news';
import { heldPair } from './rules';

/**
 * Strings, because the hooks and the record's `knows` are keyed by string ids.
 */
const [DEAD, RIVAL, BOSS] = [CAST.dead, CAST.blocker, CAST.boss].map(String);
const TODAY = 1002;

// Without an actor the pair starts at the first of `about`, followed by the target, the second of
// `about` or the teller, whichever comes first. Hence 3 and 4 win over teller 5, who steps in when
// 3 stands alone. Naming the same person twice leaves one id, and so no pair.
it.each<[NewsItem, boolean, string[] | null]>([
  [{ actor: 1, target: '2' }, false, ['1', '2']],
  [{ actor: 1, about: [3] }, false, null],
  [{ actor: 1, about: [3] }, true, ['1', '3']],
  [{ about: [3, 4], teller: 5 }, true, ['3', '4']],
  [{ about: [3], teller: 5 }, true, ['3', '5']],
  [{ actor: 1, target: '1' }, false, null],
  [{ actor: 1, target: 'talk' }, false, null],
])('%j (romance: %s) is judged by the tie of %j', (item, romance, pair) => {
  expect(heldPair(item, romance)).toEqual(pair);
});

/**
 * Starts a host with a fake record, and returns both that record's spy and the module as the host
 * sees it.
 */
async function startRecord(items: NewsItem[] = []) {
  const listeners: (() => void)[] = [];
  // The id has to be truthy: a held item looks itself up and calls `after` only if `record`
  // returned one.
  const record = vi.fn((_item: NewsItem) => 7);
  // An empty tie means not read yet, so items with a pair are held until a test changes this
  // answer.
  const ties = { tie: vi.fn(() => ''), warm: vi.fn(async (_ids: string[]) => false), clear: vi.fn() };
  const hub = { use() {}, output() {}, onSeen: vi.fn() };
  const set = {
    setClock: vi.fn(),
    setAges: vi.fn(),
    setTies: vi.fn(),
    setNames: vi.fn(),
    setRoster: vi.fn(),
  };
  const news = {
    ...set,
    record,
    // Hands out the caller's own array, so a test can add news later by pushing to it.
    list: () => items,
    get: () => ({ key: 'filed' }),
    onChange: (fn: () => void) => void listeners.push(fn),
  };
  const host = await startHost({
    runMs: 6000,
    brain: { HalcyraNews: news, HalcyraTies: ties, HalcyraReactions: { hub } },
  });
  // The last argument of each setter is the function under test, and is offered as a hook under
  // the setter's name.
  const hook = driver(() =>
    Object.fromEntries(Object.entries(set).map(([name, fn]) => [name, fn.mock.lastCall?.[0]])),
  );
  // Plays the record's part: it tells the registered listeners that something changed.
  const changed = () => listeners.map((listener) => listener());
  // `news` comes from the host's globals because holding items replaces `record` on the module;
  // the separate `record` is the inner spy, called only when an item is really filed.
  return { ...host, news: host.globals.HalcyraNews, record, ties, hub, hook, changed };
}

it('the record sees ages, ties and names as the screens know them', async () => {
  const { hook, ties } = await startRecord();
  // A recognisable word that marks which answers fall through to the ties module. For Sora and
  // Felix it does, since neither of them is played.
  ties.tie.mockReturnValue('theirs');
  await expectAnswers(hook, [
    ['setClock', [], expect.objectContaining({ hour: 13 })],
    ['setAges', [LIO], 'child'],
    ['setAges', [HANA], expect.stringMatching(/teen$/)],
    ['setAges', [GRACE], 'adult'],
    ['setAges', [NOBODY], 'unknown'],
    ['setTies', [JUN, MINA], 'partner'],
    ['setTies', [SORA, MINA], 'close'],
    ['setTies', [MINA, RIVAL], 'acquaintance'],
    ['setTies', [MINA, BOSS], 'theirs'],
    ['setTies', [SORA, FELIX], 'theirs'],
    ['setNames', [FELIX], 'Felix Brandt'],
    ['setRoster', [], expect.arrayContaining([MINA, FELIX])],
  ]);
});

it('an item waits for its tie, a minute at most, and never lands in another save', async () => {
  const { news, record, ties, sandbox } = await startRecord([
    { actor: JUN, knows: { [SORA]: {} } },
    { actor: LIO },
  ]);
  // `with` adds a third person: Jun's ties are warmed too, though the item is judged by Mina and
  // Lio.
  const [kiss, after] = [{ actor: MINA, target: LIO, with: [JUN] }, vi.fn()];
  expect(news.record?.(kiss, after)).toBe('held');
  await pass(59_000);
  expect(record).not.toHaveBeenCalled();
  await pass(1000);
  // The tie is asked for at 0, 20, 40 and 60 seconds, which makes four calls. After the last one
  // the item is filed although the tie is still unknown.
  expect([ties.warm.mock.calls, after.mock.calls]).toEqual([
    Array(4).fill([[MINA, LIO, JUN]]),
    [[{ key: 'filed' }]],
  ]);

  // A failed read ends the waiting at once, so this kiss is filed without any time passing.
  ties.warm.mockRejectedValueOnce(new Error('unreadable'));
  news.record?.(kiss);
  await pass(0);
  expect(record).toHaveBeenCalledTimes(2);

  // This one is still asleep when the other save is loaded. It wakes after 20 seconds, finds that
  // the load has changed and is dropped.
  news.record?.(kiss);
  await pass(1000);
  sandbox.loadSave('holt');
  ties.tie.mockReturnValue('family');
  await pass(21_000);
  // The array is filled from left to right: the count of 2 is taken before the new call, which
  // goes straight through and returns 7 because the tie is now known.
  expect([record.mock.calls.length, news.record?.(kiss), ties.clear.mock.calls.length]).toEqual([2, 7, 2]);

  ties.warm.mockClear();
  news.knownBy?.(SORA);
  // Lio's item is left out because Sora does not know of it; the missing target of the other is
  // dropped from the ids.
  expect(ties.warm.mock.calls).toEqual([[[SORA, JUN]]]);
});

it('only what was just witnessed is offered to the reactions, and once', async () => {
  // Sora counts as a witness and Jun as a hearer, while Lio's forgotten knowledge counts for
  // nothing.
  const knows = { [SORA]: { how: 'saw' }, [JUN]: { how: 'rumour' }, [LIO]: { how: 'saw', forgotten: true } };
  const item = (key: string, more?: NewsItem): NewsItem => ({ key, knows, found: { day: TODAY }, ...more });
  const items = [item('came with the save')];
  const { hub, changed } = await startRecord(items);
  // The record's first word after a load is that it has read the save.
  changed();
  // An item nobody knows of is passed over without being marked, which is why it can still be
  // offered later.
  const unseen = item('seen later', { knows: {} });
  // The stale item was found two days ago, one more than counts as fresh, and the probe is skipped
  // outright.
  items.push(
    item('new'),
    item('stale', { found: { day: TODAY - 2 } }),
    item('test', { probe: true }),
    unseen,
  );
  changed();
  unseen.knows = knows;
  changed();
  const who = { witnesses: [SORA], hearers: [JUN] };
  // The second change offers the item that has become known and does not repeat the first one.
  expect(hub.onSeen.mock.calls).toEqual([
    [item('new'), who],
    [unseen, who],
  ]);
});

it('starts the modules that act on the news, ticks them, and answers their hooks', async () => {
  const ticking = () => maker({ tick: vi.fn() });
  const [snoop, deeds, catchUp, truth] = [ticking(), ticking(), ticking(), ticking()];
  // Two different answers, neither of them the default 'yes', show which method each belief hook
  // reaches.
  const act = maker({ tick: vi.fn(), touch: vi.fn(), believeNow: () => 'doubts', believeFrom: () => 'no' });
  const [gossip, rumours] = [maker({ tickText: vi.fn() }), maker({ take: vi.fn() })];
  const fails = () => {
    throw new Error('broken');
  };
  const mood = vi.fn(() => 'given');
  // Three and a half days in ticks, which round down to day 3.
  const grief = (iD: string, value: unknown) => ({
    iD,
    startTime: 3.5 * 864e9,
    detail: { initiator: { value } },
  });
  const host = await startHost({
    settings: { tourSeen: true },
    runMs: 31_000,
    brain: {
      HalcyraNewsAct: act,
      HalcyraSnoop: snoop,
      HalcyraNewsDeeds: deeds,
      HalcyraGossip: gossip,
      HalcyraNewsCatch: catchUp,
      HalcyraNewsTruth: truth,
      HalcyraRumours: rumours,
      HalcyraSeenHear: maker({ take: fails }),
      HalcyraNewsMoves: { m: { Kiss: {} } },
      HalcyraCastRules: { dials: (given) => given },
      HalcyraActions: { mood },
      HalcyraChat: { askSmall: (...question) => question },
    },
  });
  const ticks = [act, snoop, catchUp, truth, deeds].map(({ instance }) => instance.tick);
  // The paces differ: within the same 31 seconds some modules tick three times and others once.
  expect([...ticks, gossip.instance.tickText].map(({ mock }) => mock.calls.length)).toEqual([
    3, 3, 3, 2, 1, 1,
  ]);
  host.globals.HalcyraNews.forget?.(MINA, 'n0');
  expect(act.instance.touch).toHaveBeenCalledOnce();
  // The truth module holding the actual instance proves that the news actions were set up before
  // it.
  expect([act.hooks(), truth.hooks()]).toMatchObject([
    { snoop: snoop.instance, deeds: true },
    { act: act.instance },
  ]);

  await expectAnswers(gossip.hook, [
    ['ties', [MINA], expect.arrayContaining([{ id: JUN, friendship: expect.any(Number), close: true }])],
    ['between', [MINA, NOBODY], { Friendship: 0 }],
    ['canText', [MINA, SORA], true],
    ['canText', [MINA, RIVAL], !host.wf.state.convos?.[`${MINA}_${RIVAL}`]?.block],
  ]);
  // One reply serves every component, so moods, traits and values sit side by side. The two griefs
  // for the same dead must give one death, and Jun, who is alive, must give none.
  host.answer({
    'entity.reflect': {
      buffs: { a: grief('Grief', DEAD), b: grief('Grief', DEAD), c: grief('Grief', JUN), d: {} },
      traitIdList: ['Kind'],
      characteristics: ['Shy'],
      perspectives: { Fun: { value: 60 }, Love: { value: 90 }, Rules: { value: 10 } },
    },
    'data.table_get': { InteractionBagTags: ['Romantic'], buffBasicInfo: [{ tags: ['Dead_Close_Zoi'] }] },
  });
  await expectAnswers(snoop.hook, [
    ['act', [], act.instance],
    ['known', ['Kiss'], true],
    ['rowTags', ['Kiss'], ['Romantic']],
    [
      'buffs',
      [MINA],
      expect.arrayContaining([
        { id: 'Grief', other: DEAD },
        { id: '', other: '' },
      ]),
    ],
    ['watched', [], expect.arrayContaining([MINA, SORA])],
  ]);
  await expectAnswers(act.hook, [
    ['matters', [LIO], true],
    ['matters', [String(CAST.townsperson)], false],
    ['mood', [SORA, 'Sad', 2, 'Hurt', 'It stings.'], 'given'],
    ['log', ['shout', 'something'], undefined],
  ]);
  // The hook puts the Zoi first, whereas the game's mood call wants the mood and its strength
  // before the Zoi, and gets the reason's title a second time at the end.
  expect(mood).toHaveBeenCalledWith('Sad', 2, SORA, 'Hurt', 'It stings.', 'Hurt');
  await expectAnswers(deeds.hook, [
    ['dials', [SORA], { traits: ['Kind', 'Shy'], values: { top: ['Love', 'Fun'], core: ['Love'] } }],
  ]);
  // `ask` shows the added false, because the fake `askSmall` returns its arguments.
  await expectAnswers(catchUp.hook, [
    ['roster', [], expect.not.arrayContaining([DEAD])],
    ['playerName', [], 'Robin'],
    ['deaths', [MINA], [{ id: DEAD, name: expect.stringMatching(/^Walter/), day: 3 }]],
    ['deathTies', [MINA], [{ id: DEAD, name: expect.stringMatching(/^Walter/) }]],
    ['gameMem', [NOBODY], null],
    ['msType', ['x'], ''],
    ['find', [MINA, 'Sora', []], SORA],
    ['ask', ['prompt', 'text', null, [], 9], ['prompt', 'text', null, [], 9, false]],
    ['aiOn', [], true],
    ['aiBusy', [], false],
    ['lean', [], true],
    ['believe', [SORA, {}, {}], 'no'],
  ]);
  // The `take` of `HalcyraSeenHear` throws, and the tag must reach the rumours regardless.
  brain.HalcyraCalendar.onTags?.(['a tag']);
  expect(rumours.instance.take).toHaveBeenCalledWith(['a tag']);
  await expectAnswers(rumours.hook, [
    ['believes', [SORA, {}], 'doubts'],
    ['cares', [[NOBODY]], false],
    ['cares', [[NOBODY, SORA]], true],
  ]);
});
