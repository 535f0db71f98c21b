/*
 * Checks the plan rules on their own first, then the hooks as the plans module receives them from
 * a started host. The host tests put fakes into the brain, catch the object passed to a fake's
 * setup or create, and call its functions through a driver. Several tests change the brain, the
 * sandbox or the stubbed game answers halfway, so the order of their steps is part of what they
 * check.
 */
import { expect, it, vi } from 'vitest';
import {
  CAST,
  changeBrain,
  FELIX,
  GRACE,
  HANA,
  JUN,
  LIO,
  MINA,
  NOBODY,
  pass,
  SORA,
  settled,
  startHost,
} from '../../../../tests/support/node';
import type { HostOptions } from '../../../../tests/support/node/game-host';
import { driver, expectAnswers, maker } from '../../../../tests/support/outside-modules';
import { arrivalIn, freeBy } from './rules';

// In "Bed_Sleep_01" the word is bounded by underscores and matches, while in "Sleepwalk" a "w"
// follows and it does not. "CareerType: Invalid" is excluded by the lookahead, and "SiteEventId:
// -1" has no digit right after the space, so that person is free.
it.each([
  ['Bed_Sleep_01', '', 'they are asleep'],
  ['Sleepwalk', '', undefined],
  ['', 'CareerType: Office', 'they are at work or school'],
  ['', 'CareerType: Invalid SiteEventId: -1', undefined],
  ['', 'SiteEventId: 12 ScheduleName: SocialEvent_BirthdayParty', 'they are at Birthday party'],
  ['', 'SiteEventId: 12', 'they are at an event'],
])('somebody doing "%s" by the routing "%s": %s', (interaction_bag_id, routing, why) => {
  // has_schedule must be true here, because freeBy otherwise treats the routing as empty. toEqual
  // takes an undefined why as equal to a missing one, so the free rows need no separate check.
  expect(freeBy({ interaction_bag_id }, { has_schedule: true, routing }, null)).toEqual({ ok: !why, why });
});

// The pattern is anchored at both ends, so "678x" and the "nimbla.seen" prefix give null. Without
// a third number the event comes out as 0; the minute becomes a number and the id stays a string.
it('reads only whole arrival tags', () => {
  const tags = [
    'nimbla.here|960|678',
    'nimbla.here|960|678|9',
    'nimbla.here|960|678x',
    'nimbla.seen|960|678',
  ];
  expect(tags.map(arrivalIn)).toEqual([
    { min: 960, zoi: '678', ev: 0 },
    { min: 960, zoi: '678', ev: 9 },
    null,
    null,
  ]);
});

async function startPlans(brain: HostOptions['brain'] = {}) {
  const setup = vi.fn();
  const host = await startHost({
    state: {},
    settings: { tourSeen: true },
    runMs: 6000,
    brain: { ...brain, HalcyraPlans: { setup } },
  });
  // Read at the moment of use, so a test gets the hooks of the latest setup call and not those of
  // an earlier one.
  const hooks = () => setup.mock.lastCall?.[0];
  return { ...host, hooks, hook: driver(hooks) };
}

it('decides who may plan together, who fits and who is free', async () => {
  const { hook, sandbox, answer } = await startPlans();
  sandbox.block(CAST.ten);
  // eventFit keeps a guest from -10 upwards, so these two bonds stand on either side of the limit:
  // -10 stays and -10.5 does not.
  sandbox.setBond(CAST.played, CAST.nine, 'Friendship', -10);
  sandbox.setBond(CAST.played, CAST.boss, 'Friendship', -10.5);
  // The romance is set in both directions. Without a tie, allowed would return ok for a plain
  // hangout before it ever looked at the age bar.
  for (const [from, to] of [
    [CAST.played, CAST.teen],
    [CAST.teen, CAST.played],
  ] as const)
    sandbox.setBond(from, to, 'Romance', 80);
  // The stage has to be one that romance admits. Otherwise ageBar would stop at its first check
  // and answer "a date needs both to be High Teen or older".
  sandbox.setStage(CAST.teen, 'HighTeen');
  sandbox.switchHousehold(CAST.played);
  await pass(6000);
  // A barred date still has ok true: it is turned into a hangout and carries the reason along.
  const hangout = (why: string) => ({ ok: true, kind: 'hangout', why });
  // The same bar has two outcomes: for a date it gives a hangout with a why, and for another kind
  // of meeting it gives ok false. The party passes although it includes GRACE, since family only
  // matters once a date or a romance is in play.
  await expectAnswers(hook, [
    ['allowed', [MINA, [JUN], 'date'], { ok: true }],
    ['allowed', [MINA, [GRACE, SORA], 'party'], { ok: true }],
    ['allowed', [MINA, [GRACE], 'date'], hangout('family, or that could not be read')],
    ['allowed', [SORA, [HANA], 'date'], hangout('never a teen with an adult')],
    ['allowed', [MINA, [HANA], 'hangout'], { ok: false, why: 'never a teen with an adult' }],
    ['allowed', [MINA, [LIO], 'hangout'], { ok: false, why: 'someone in it is gone or too young' }],
    ['allowed', [MINA, [NOBODY], 'hangout'], { ok: false, why: 'an age is not read yet' }],
    ['allowed', [MINA, [FELIX], 'hangout'], { ok: false, why: 'blocked' }],
    ['eventFit', [MINA, String(CAST.nine)], true],
    ['eventFit', [MINA, String(CAST.boss)], false],
    ['eventFit', [MINA, NOBODY], false],
    ['free', [SORA, true], expect.objectContaining({ ok: expect.any(Boolean) })],
  ]);
  // "pref" is among the states that do not bar a date, but it is not "none" either. So
  // romanceVerdict makes a hangout of it and gives no why, unlike the family case above.
  changeBrain({ HalcyraChat: { romanceState: () => 'pref' } });
  expect(await hook('allowed', MINA, [SORA], 'date')).toEqual({ ok: true, kind: 'hangout' });

  // The second number is the spouse's value and the first is anybody else's. The lowest values are
  // 20, 35 and 19, so FELIX misses the limit of 20 and SORA comes before GRACE.
  const liked: Record<string, number[]> = { [GRACE]: [20, 30], [SORA]: [40, 35], [FELIX]: [25, 19] };
  // The tags use both spellings, Value and value, since arrivals accepts either. The tag "other"
  // matches no arrival and vanishes from the list.
  answer({
    'relationships.get_value_between': ({ owner_id, target_id }) => ({
      stats: { Friendship: { value: liked[String(target_id)]?.[Number(owner_id === CAST.spouse)] } },
    }),
    'entity.reflect': { EntityTags: [{ Value: 'nimbla.here|960|678' }, { value: 'other' }] },
  });
  await expectAnswers(hook, [
    ['closeTo', [[MINA, JUN]], [SORA, GRACE]],
    ['arrivals', [], [{ min: 960, zoi: '678', ev: 0 }]],
  ]);
});

it('acts for the plans, and gives fixed answers for what the brain lacks', async () => {
  const { hook, hooks, ai, globals, wf } = await startPlans();
  ai.next({ texts: ['See you at seven'] });
  // The first two rows differ in kind: JUN is not the one being played, which gives "later", while
  // LIO is too young, which gives a flat false before the recipient is looked at. The rows from
  // talkFirst to travel show the defaults used when the brain has no module for them.
  await expectAnswers(hook, [
    ['textFirst', [FELIX, JUN, 'x'], { status: 'later' }],
    ['textFirst', [LIO, MINA, 'x'], false],
    ['textFirst', [FELIX, MINA, 'Remind {mine}.'], { status: 'reply', asleep: false, shown: 1 }],
    ['nameOf', [MINA], 'Mina'],
    ['nameOf', [NOBODY], ''],
    ['people', [], expect.arrayContaining([{ id: FELIX, name: 'Felix Brandt' }])],
    ['calendar', [], expect.objectContaining({ state: 'ok' })],
    ['bond', [MINA, FELIX, { Friendship: 2 }], [{ kind: 'Friendship', d: 2 }]],
    ['remember', [MINA, FELIX, 'We met', '', true], undefined],
    ['talkFirst', [MINA, 'x'], false],
    ['greet', [MINA, FELIX], true],
    ['social', ['hug', MINA, FELIX], false],
    ['travel', [MINA, 1, 'Pier'], { ok: false, why: 'no actions' }],
    ['birthday', [FELIX], null],
    ['goOwner', [], true],
    ['changed', [], undefined],
  ]);
  await expect(hook('small')).rejects.toThrow('no chat');
  expect(JSON.stringify(ai.requests('initiate'))).toContain('Remind Mina Park.');
  expect(wf.state.convos?.[`${FELIX}_${MINA}`]?.msgs[0]?.first).toBeUndefined();
  expect(globals.HalcyraMemory.mem(MINA, FELIX, false)?.items).toMatchObject([{ t: 'We met', pinned: true }]);
  // All four are null and not undefined: this brain has no event modules, and eventHooks fills the
  // gaps with null.
  expect(hooks()).toMatchObject({ schedule: null, gameEvent: null, aftermath: null, eventForm: null });
  changeBrain({ HalcyraChat: { callBusy: () => true } });
  expect(await hook('textFirst', FELIX, MINA, 'x')).toEqual({ status: 'later' });
  // The call is still busy at this point, yet the answer changes from "later" to false, because
  // textFirst looks at the setting before it asks whether the player may be disturbed.
  globals.HalcyraChat.update({ textFirst: false });
  expect(await hook('textFirst', FELIX, MINA, 'x')).toBe(false);
});

it('joins the event modules to one another and to the game', async () => {
  // Hands its arguments back as an array, so an expected value below shows exactly what the
  // joining code passed on, including anything it added.
  const echo = (...given: unknown[]) => given;
  const ok = () => ({ ok: true });
  const schedule = maker({
    // Repeats the reason it was given, so the police rows further down can tell which site was
    // chosen.
    police: (_id: string, why: string) => ({ ok: true, why }),
    condition: echo,
    crimeFrom: () => ({ ok: true, scores: [1] }),
    birthday: () => ({ ok: true, days: 0 }),
    hex: (text: string) => Buffer.from(text).toString('hex'),
  });
  const passedOn = {
    prepare: echo,
    take: echo,
    update: echo,
    swap: echo,
    titles: echo,
    release: echo,
    extend: echo,
  };
  // ready and warm answer ok as spies, so the calls to warm can be counted after the start.
  const rows = maker({ ...passedOn, ready: vi.fn(ok), warm: vi.fn(ok) });
  const witness = maker({ take: vi.fn(), why: () => '', reset: vi.fn() });
  const [form, run, crowd] = [
    maker({ generic: () => 'steps', form: echo }),
    maker({ run: echo }),
    maker({ run: echo }),
  ];
  const [rules, aftermath, heard, switches] = [
    maker({}),
    maker({ watch: echo }),
    maker({ take() {} }),
    maker({}),
  ];
  const host = await startPlans({
    HalcyraSchedule: schedule,
    HalcyraEventRows: rows,
    HalcyraWitness: witness,
    HalcyraEventForm: form,
    HalcyraEventRun: run,
    HalcyraCrowd: crowd,
    HalcyraEventRules: rules,
    HalcyraAftermath: aftermath,
    HalcyraSeenHear: heard,
    HalcyraSwitches: switches,
    HalcyraGameEvent: maker({ gone: 'gone', look: 'look' }),
    HalcyraNews: { classify: echo },
  });
  // Once at the start, and once when the save came.
  expect([rows.instance.warm.mock.calls.length, witness.instance.reset.mock.calls.length]).toEqual([2, 1]);
  expect(await rows.hook('saveKey')).toBe(host.sandbox.savedState().hcSaveId);
  expect(await form.hook('small')).toBe('');
  expect(await switches.hook('cfg')).toMatchObject({ tourSeen: true });
  await heard.hook('told', 'a slap');
  expect(witness.instance.take).toHaveBeenCalledWith('a slap');

  // With echo behind them, prepare and take show that the two loose numbers are folded into the
  // first argument: 5 becomes now and 9 becomes until. titles passes its arguments through
  // unchanged, and an empty list for keepOnly is refused.
  await expectAnswers(
    driver(() => host.hooks().eventForm),
    [
      ['prepare', [{ a: 1 }, 5, 9], [{ a: 1, now: 5, until: 9 }]],
      ['take', [{}, 5, 9], [{ now: 5, until: 9 }]],
      ['titles', [1, 'a', 'b'], [1, 'a', 'b']],
      ['keepOnly', [[]], { ok: false }],
      ['run', [1], [1]],
      ['form', ['plan'], ['plan']],
      ['pill', ['A', 'B'], expect.anything()],
    ],
  );
  // The fake hex turns "A" into 41 and "B" into 42, so the setting holds the two texts of the pill
  // call joined by an underscore.
  expect(host.sandbox.setting('lua_in', 'wordevent')).toBe('41_42');
  // No name is in this answer, which is why the zoi row expects "They" as the first name and an
  // empty last name.
  host.answer({ 'entity.get_character_info': { growth_step: 'Adult', gender: 'Male' } });
  await expectAnswers(form.hook, [
    ['zoi', [FELIX], { first: 'They', last: '', age: 'Adult', gender: 'Male' }],
    ['spouse', [JUN, MINA], true],
    ['kinState', [MINA, GRACE], 'kin'],
    ['kinState', [SORA, HANA], 'unknown'],
    ['family', [MINA, GRACE], expect.stringContaining('mother')],
    ['tie', [MINA, SORA], ''],
    ['knows', [MINA, FELIX], [expect.stringContaining('two coffees')]],
    ['manner', [FELIX], expect.stringMatching(/^\w.*, \w/)],
  ]);

  const { session } = await import('../../../core/session');
  const danger = driver(() => Reflect.get(form.hooks() ?? {}, 'danger'));
  // Object.assign returns the clock, which is truthy, so the day is set first and due is then
  // asked for that day.
  const dueOn = (dayNum: number | null) => Object.assign(session.clock, { dayNum }) && danger('due');
  // The entries run from top to bottom and depend on it. Day 40 is due and gets marked; on day 46
  // only six days have passed, so it is not due, and on day 47 the seventh day makes it due again.
  // An unknown day is never due here.
  expect([
    await dueOn(null),
    await dueOn(40),
    await danger('mark'),
    await dueOn(46),
    await dueOn(47),
  ]).toEqual([false, true, undefined, false, true]);

  expect(await witness.hook('police', FELIX)).toEqual({
    ok: false,
    why: expect.stringMatching(/^no police known for the loaded sites \w+, \w+, \w+$/),
  });
  // These answers serve the rest of the test: the second site leads to a known police name, the
  // tag makes FELIX wanted, and the 34.6 returns as "Friendship 35".
  host.answer({
    'world.get_loaded_sites': { sites: [{ id: 'Nowhere_1' }, { id: 'RedCity_Park' }] },
    'entity.reflect': { tags: ['Zoi_CriminalBehavior'] },
    'relationships.get_value_between': { stats: { Friendship: { value: 34.6 }, Romance: { value: 12 } } },
  });
  await pass(60_000);
  await expectAnswers(witness.hook, [
    ['police', [FELIX], { ok: true, why: 'Police_CatchCriminals_Blissbay' }],
    ['wanted', [FELIX], true],
    ['crowd', ['slap', FELIX, []], ['slap', FELIX, []]],
    ['sameHome', [MINA, JUN], true],
    ['sameHome', [MINA, SORA], false],
    ['sameHome', [MINA, NOBODY], null],
  ]);
  // The fake crimeFrom returns only ok and scores, so wanted is added by the joining code. In the
  // same way watch gains look from the game event module.
  await expectAnswers(run.hook, [
    ['crime', [FELIX, 'slap', MINA], { ok: true, scores: [1], wanted: true }],
    ['policeWhy', [FELIX], expect.stringMatching(/^the witness never heard of the hit/)],
    ['watch', [{ slot: 1 }], [{ look: 'look', slot: 1 }]],
  ]);
  // A birthday today is 0 days away and has to stay 0. Null is kept for "not known".
  expect([
    await form.hook('between', MINA, FELIX),
    await rules.hook('ask', 'q'),
    await host.hook('birthday', FELIX),
  ]).toEqual(['Friendship 35, Romance 12', ['q'], 0]);
});

it('makes one suggestion instance, which loads the moves once and asks the AI for a pick', async () => {
  const suggest = maker({});
  // The two one-time results are used up in order by the two identical canDo rows. An end means
  // the move cannot be done, while a failed check lets it count as possible.
  const prepare = vi.fn().mockReturnValueOnce({ end: 'no way' }).mockRejectedValueOnce(new Error('lost'));
  const { ai, globals } = await startPlans({
    HalcyraSuggest: suggest,
    HalcyraCastRules: { reader: () => ({ peek: () => 'warm', zoi: () => 'shy' }) },
    HalcyraActions: { prepare },
  });
  ai.next({ kind: 'decision', raw: '{"move":"hug"}' });
  await expectAnswers(suggest.hook, [
    ['peek', [MINA, SORA], 'warm'],
    ['zoi', [SORA], 'shy'],
    ['canDo', ['hug', MINA, 103, MINA], false],
    ['canDo', ['hug', MINA, 103, MINA], true],
    ['englishGate', [['could you come over']], true],
    ['ask', ['Pick', 'Hug me', { schema: {} }, Promise.resolve(1)], '{"move":"hug"}'],
  ]);
  expect(ai.requests().at(-1)).toMatchObject({ max_tokens: 80 });

  const { moveLib, suggestLive } = await import('../suggest');
  // The creation count of 1 covers everything above as well, so the hooks and the global share a
  // single instance.
  expect([suggestLive(), suggest.create.mock.calls.length]).toEqual([globals.HalcyraSuggest.live, 1]);
  const scripts: Node[] = [];
  // The scripts are collected and not loaded, which lets the test decide when each one fails or
  // succeeds.
  vi.spyOn(document.head, 'appendChild').mockImplementation((script) => {
    scripts.push(script);
    return script;
  });
  // Both calls are made before the error, and they share one script: the final count of 2 is this
  // failed script plus the one of the retry. allSettled takes up both rejections before the event
  // fires.
  const failing = Promise.allSettled([moveLib(), moveLib()]);
  scripts[0]?.dispatchEvent(new Event('error'));
  expect((await failing).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  const loading = moveLib();
  // The global has to exist before the load event, as moveLib resolves with what it finds there.
  globals.HalcyraMoves = { hug: 1 };
  scripts[1]?.dispatchEvent(new Event('load'));
  expect([await settled(loading), scripts.length]).toEqual([{ hug: 1 }, 2]);
});
