/*
 * Checks how Zois text the player first, at two depths. The first group runs whole exchanges
 * against a fake host and AI and looks at the thread, the stored reason and the ledger of starts.
 * One test then leaves the phone to its own timer. The last group replaces the exchange with a
 * stub, so each start is only noted and its outcome, where one matters, is handed in through
 * `proPicked`. That makes it cheap to play a month of rolls and to choose each draw of the dice.
 */
import { describe, expect, it, vi } from 'vitest';
import {
  CAST,
  changeBrain,
  FELIX,
  JUN,
  LIO,
  MINA,
  pass,
  SORA,
  settled,
  startHost,
  until,
} from '../../../../tests/support/node';
import { FAILS, PAIR, replies, saveWith, says, startTexting } from '../../../../tests/support/texting';
import type { Rate, Settings } from '../../../core/records/settings-record';

const MINUTE_MS = 60_000;
const DAY = 1440;

/**
 * The engine is imported here and not at the top, so that it loads after the caller has started
 * the host.
 */
async function running() {
  const { session, contactById } = await import('../../../core/session');
  const { gameMinute } = await import('../../../core/clock');
  const { ledger } = await import('./ledger');
  const { proStart } = await import('./start');
  const now = () => gameMinute() ?? 0;
  function start(id: string, night = false): boolean {
    const contact = contactById(id);
    // An unknown contact counts as a start that did not happen.
    return contact !== null && proStart(contact, now(), night);
  }
  return { session, ledger, now, start, ...(await import('./roll')), ...(await import('./outcomes')) };
}

describe('through the exchange', () => {
  async function felixStarts(
    prepare?: (page: Awaited<ReturnType<typeof startTexting>>) => void,
    night = false,
  ) {
    const page = await startTexting();
    const engine = await running();
    // Without the voice there are no tiers, so the tie is named outright.
    vi.spyOn(await import('../../town/ties'), 'proKindOf').mockReturnValue('friend');
    // Comes before the start, so that a queued answer or a sleeping Felix is already in place when
    // the exchange looks.
    prepare?.(page);
    engine.start(FELIX, night);
    return { ...page, ...engine };
  }

  it('the text arrives for one reason and in one manner, and the next answer is told why', async () => {
    const page = await felixStarts(({ ai }) => ai.next(says('Fancy a walk?')));
    await page.settle();
    const why = page.conv().opened?.why ?? '';
    expect(why).toMatch(/^You .*Mina/);
    expect(page.prompts()[0]).toContain(why);
    expect(page.prompts()[0]).toContain(page.ledger.style);
    expect(page.conv().msgs).toMatchObject([{ t: 'Fancy a walk?', first: true }]);
    // One start counts once for the day, and the one request was answered with the first reason on
    // the list.
    expect([page.ledger.today.n, page.ledger.stats]).toEqual([1, { asked: 1, skipped: 0, first: 1 }]);

    page.threads.send(FELIX, 'Sure');
    await page.settle();
    // The reason goes along with the next answer too, so that Felix knows why he wrote; after that
    // it is marked as told.
    expect(page.prompts()[1]).toContain(why);
    expect(page.conv().opened?.told).toBe(true);
  });

  type Prepare = Parameters<typeof felixStarts>[0];
  // The day's count, whether the gap for everybody stands, and the game minutes until Felix may start again.
  it.each<[string, Prepare, [number, boolean, number]]>([
    ['asleep', ({ sandbox }) => sandbox.sleep(Number(FELIX)), [0, false, 90]],
    ['in jail', ({ sandbox }) => sandbox.jail(Number(FELIX)), [0, false, 720]],
    ['dead', ({ sandbox }) => sandbox.kill(Number(FELIX)), [0, false, 720]],
    ['not in the mood', ({ ai }) => ai.next(replies({ status: 'skip', texts: [] })), [1, true, 90]],
    ['writing only marks', ({ ai }) => ai.next(says('...')), [0, true, 90]],
    ['failed by the AI', ({ ai }) => ai.next(FAILS), [1, true, 720]],
  ])('somebody who is %s leaves no text and no reason behind', async (_, prepare, expected) => {
    // A reason from before stands in the chat, so the test sees both that no new one is stored and
    // that the old one survives.
    const earlier = { by: FELIX, why: 'You saw a goose.' };
    const { ledger, now, ...page } = await felixStarts((page) => {
      // Spread into a copy, so that a change to the saved reason cannot change the expected one as
      // well.
      Object.assign(page.wf.state, saveWith([], { opened: { ...earlier } }));
      prepare?.(page);
    });
    await page.settle();
    expect([page.lines().filter((line) => line.startsWith('Felix')), page.conv().opened]).toEqual([
      [],
      earlier,
    ]);
    // The last number is what remains of the 720 minutes per person at the normal rate. A mark at
    // the present minute leaves 720; one set back by 630 leaves 90, the shorter wait of those who
    // may soon be asked again.
    expect([ledger.today.n, ledger.at !== undefined, (ledger.by[FELIX] ?? 0) + 720 - now()]).toEqual(
      expected,
    );
  });

  it("an empty text at night takes nothing off the day's count", async () => {
    const page = await felixStarts(({ ai }) => ai.next(says('...')), true);
    // Set by hand after the start, so that a wrong deduction would show as 1. By day the same
    // empty text does give its count back, as the table above has it.
    page.ledger.today.n = 2;
    await page.settle();
    expect(page.ledger.today.n).toBe(2);
  });

  it('a text that the player forestalls leaves no reason behind', async () => {
    const page = await felixStarts(({ ai }) => ai.next(says('Fancy a walk along the pier later on?')));
    // By now the answer is in and counted, but the text is not yet in the thread, which is the
    // moment to get ahead of it.
    await until(() => page.ledger.stats.first === 1);
    page.threads.send(FELIX, 'Hey');
    await page.settle();
    // Felix answers the "Hey" and his own opening is dropped, together with its reason.
    expect([page.lines(), page.conv().opened]).toEqual([['Mina: Hey (read)', 'Felix: ok'], undefined]);
  });

  it('a swap leaves the text with the Zoi it was meant for', async () => {
    const page = await felixStarts(({ ai }) => ai.next(says('Fancy a walk?')));
    // The request must be on its way before the swap; otherwise there would be no text to
    // misplace.
    await until(() => page.prompts().length > 0);
    await page.play(JUN);
    await page.settle();
    expect([page.lines(), page.conv().unread[MINA]]).toEqual([['Felix: Fancy a walk?'], true]);
    // Jun, who is played now, gets neither a chat nor a banner out of it.
    expect([Object.keys(page.wf.state.convos ?? {}), page.banners]).toEqual([[PAIR], []]);
  });

  it('a household switch leaves the day its count, and the text its outcome', async () => {
    const { ledger, ...page } = await felixStarts();
    await until(() => page.prompts().length > 0);
    page.sandbox.switchHousehold(CAST.bestFriend);
    await page.settle();
    expect([ledger.today.n, ledger.stats.first]).toEqual([1, 1]);
  });

  it('a load lets nothing through, and keeps only the marks in real time', async () => {
    const { ledger, ...page } = await felixStarts();
    await until(() => page.prompts().length > 0);
    page.load({});
    // Long enough for the answer to the old request to come in and be refused.
    await pass(20_000);
    expect(page.conv()).toBeUndefined();
    // The marks in game time go with the old save. The one in real time stays, so a load does not
    // shorten the wait between two texts.
    expect([ledger.at, ledger.by, ledger.today.n, ledger.realAt > 0]).toEqual([undefined, {}, 0, true]);
  });
});

it('left alone, the phone gets a text from the first roll that the dice allow', async () => {
  const { sandbox, wf } = await startHost({ state: {}, settings: { tourSeen: true } });
  sandbox.hush(false);
  await pass(MINUTE_MS - 5000);
  // The dice are fixed only for the last five seconds of the minute, around the first roll, and
  // are real again for whatever follows.
  const dice = vi.spyOn(Math, 'random').mockReturnValue(0.07);
  await pass(5000);
  dice.mockRestore();
  // Chats without messages are passed over, as one may exist before its text arrives.
  const chats = () => Object.values(wf.state.convos ?? {}).filter(({ msgs }) => msgs.length > 0);
  await until(() => chats().length > 0);
  expect(chats()).toMatchObject([{ msgs: [{ first: true }], unread: { [MINA]: true } }]);
});

describe('the engine alone', () => {
  /** No exchange runs: each start is only noted. */
  async function startEngine(settings: Settings = {}) {
    const host = await startHost({ state: {}, settings: { tourSeen: true, ...settings }, runMs: 6000 });
    host.sandbox.hush(false);
    // With the exchange stubbed, no outcome comes back by itself; a test that needs one calls
    // `proPicked`.
    const exchange = vi.spyOn(await import('../../exchange/start'), 'startExchange').mockReturnValue();
    const ties = await import('../../town/ties');
    vi.spyOn(ties, 'proTiesRead').mockReturnValue();
    // The reason is the fifth argument of the latest start.
    return { ...host, ...(await running()), exchange, ties, reason: () => exchange.mock.lastCall?.[4] };
  }

  // All but `cap` are game minutes: at the normal rate three hours between any two texts, and
  // twelve before the same Zoi writes again.
  it.each<[Rate, { gap: number; cap: number; person: number }]>([
    ['low', { gap: 360, cap: 1, person: 1440 }],
    ['normal', { gap: 180, cap: 3, person: 720 }],
    ['high', { gap: 90, cap: 6, person: 360 }],
  ])('thirty days at the rate %s break no limit', async (textFirstRate, { gap, cap, person }) => {
    const { session, ledger, exchange, ties, now, ...engine } = await startEngine({ textFirstRate });
    const { getConv } = await import('../../store/records');
    // Felix is blocked, so that a start by him shows up under `who` below.
    Object.assign(getConv(FELIX, true) ?? {}, { block: { by: FELIX } });
    const starts: { zoi: string; kind: string; at: number; real: number; reason: string }[] = [];
    const first = now();

    // The game runs now slowly, now fast, so that both kinds of gap come to bind.
    for (let at = first; at < first + 30 * DAY; at += Math.floor(at / DAY) % 2 ? 2 : 12) {
      Object.assign(session.clock, {
        dayNum: Math.floor(at / DAY),
        hour: Math.floor(at / 60) % 24,
        minute: at % 60,
      });
      // Each step is one real minute. On an even day it moves the game by 12, so a gap of 180
      // passes in 15 real minutes and the 30 real ones bind. On an odd day it moves the game by 2,
      // those 180 last 90 real minutes, and the game gap binds.
      vi.setSystemTime(Date.now() + MINUTE_MS);
      engine.proTick();
      // Taken off the list, so that a later roll without a start does not find this one again.
      const zoi = exchange.mock.calls.pop()?.[2];
      const contact = session.contacts.find(({ entity_id }) => String(entity_id) === zoi);
      if (!zoi || !contact) continue;
      // Reported at once, since the next roll must see this start as settled.
      engine.proPicked(zoi, 1, 'reply', MINA);
      starts.push({
        zoi,
        kind: ties.proKindOf(contact),
        at,
        real: Date.now(),
        reason: ledger.last[zoi] ?? '',
      });
      // Lets promises that are already settled run on before the clock moves again.
      await pass(0);
    }

    // Without enough starts the checks below would pass on next to nothing.
    expect(starts.length).toBeGreaterThan(15);
    const isNight = ({ at }: { at: number }) => at % DAY < 7 * 60;
    const asksOut = ({ reason }: { reason: string }) => reason === 'plans' || reason === 'date';
    for (const [i, start] of starts.entries()) {
      // Newest first, so that `earlier[0]`, `own[0]` and each `find` give the latest start of
      // their sort.
      const earlier = starts.slice(0, i).reverse();
      // With no earlier start the distance is infinite, which breaks no minimum.
      const since = (one: typeof start | undefined, clock: 'at' | 'real') =>
        start[clock] - (one?.[clock] ?? -Infinity);
      const own = earlier.filter(({ zoi }) => zoi === start.zoi);
      const today = earlier.filter((one) => Math.floor(one.at / DAY) === Math.floor(start.at / DAY));
      const realGap = textFirstRate === 'high' && start.kind === 'partner' ? 15 : 30;
      // Each entry is true when its rule is broken, and the names of the broken ones end up in the
      // failure message. With a cap of 3, a start is wrong once three daytime starts precede it
      // that day; those before seven o'clock do not count. Asking out needs 480 game minutes since
      // anybody did it, and 2880 since the same Zoi did.
      const broken = Object.entries({
        gap: since(earlier[0], 'at') < gap,
        realGap: since(earlier[0], 'real') < realGap * MINUTE_MS,
        person: since(own[0], 'at') < person || since(own[0], 'real') < 45 * MINUTE_MS,
        cap: today.filter((one) => !isNight(one)).length >= cap,
        night: isNight(start) && !['partner', 'best'].includes(start.kind),
        who: [LIO, FELIX].includes(start.zoi) || ['', 'stranger'].includes(start.kind),
        romance: ['date', 'love'].includes(start.reason) && start.zoi !== JUN,
        askingOut:
          asksOut(start) &&
          (since(earlier.find(asksOut), 'at') < 480 || since(own.find(asksOut), 'at') < 2880),
      }).filter(([, isBroken]) => isBroken);
      expect(broken, JSON.stringify(start)).toEqual([]);
    }
  });

  it('nobody starts while the player is on the phone, or in jail', async () => {
    const { sandbox, exchange, proTick } = await startEngine();
    // A draw of 0 would let the dice pass, so it is the call and the jail that hold the texts
    // back.
    vi.spyOn(Math, 'random').mockReturnValue(0);
    changeBrain({ HalcyraChat: { callBusy: () => true } });
    proTick();
    changeBrain({ HalcyraChat: { callBusy: () => false } });
    sandbox.jail(Number(MINA));
    // The answer about jail has to be in before the roll that should respect it.
    await settled((await import('../../town/deaths-jail')).isJailed(MINA));
    proTick();
    expect(exchange).not.toHaveBeenCalled();
    sandbox.jail(Number(MINA), false);
    // The sentence is asked about again behind the first roll after a minute.
    await pass(MINUTE_MS);
    proTick();
    // Gives the renewed answer time to arrive before the second roll.
    await pass(1000);
    proTick();
    expect(exchange).toHaveBeenCalledOnce();
  });

  it('news beats a skill, a skill a grievance, and a grievance the table', async () => {
    const { start, reason, proPicked } = await startEngine();
    const [told, lately] = [vi.fn(), vi.fn()];
    // Just "kiss" can be drawn: "test" is a probe, and "private" is not among the keys in `also`.
    const items = [{ key: 'test', probe: true }, { key: 'private' }, { key: 'kiss' }];
    vi.spyOn(await import('../../social/treat/texts'), 'treatReason').mockReturnValue({
      id: 'quiet',
      text: '{mine} went quiet, {mine}.',
    });
    changeBrain({
      HalcyraNewsAct: { current: () => ({ tick() {}, promptOpts: () => ({ also: { test: 1, kiss: 1 } }) }) },
      HalcyraNews: { list: () => items, sentenceOf: ({ key }) => `a ${key}` },
      HalcyraGossip: { told },
      HalcyraReactions: { hub: { use() {}, output() {}, latelySkill: () => 'chess', lately } },
    });
    const random = vi.spyOn(Math, 'random');
    function reasonAt(...draws: number[]) {
      // Any draw beyond the listed ones comes out high, so that no further chance succeeds by
      // accident.
      random.mockReturnValue(0.99);
      // The shortlist's three draws come first.
      for (const draw of [0, 0, 0, ...draws]) random.mockReturnValueOnce(draw);
      start(SORA);
      proPicked(SORA, null, 'reply', MINA);
      return reason();
    }
    // News needs a draw below 0.5. When it fails, the skill needs one below 0.4, and when that
    // fails too, the grievance is used before the shortlist.
    expect(reasonAt(0.49)).toBe('You have heard something that Mina should know: a kiss');
    expect(reasonAt(0.5, 0.39)).toMatch(/^You got really good at chess lately and feel like telling Mina/);
    expect(reasonAt(0.5, 0.4)).toBe('Mina went quiet, {mine}.');
    // News and skill are each marked as used once, by the run that told them, and not by the runs
    // that passed them over.
    expect([told.mock.calls, lately.mock.calls]).toEqual([[[SORA, MINA, 'kiss']], [[SORA, true]]]);
  });

  it('a partner is romantic only with an answer of this load in hand, and with romance on', async () => {
    const { sandbox } = await startEngine();
    const { mayBeRomantic } = await import('./romance');
    const { setNoRomance } = await import('../../../world/no-romance');
    const may = () => mayBeRomantic(MINA, JUN);
    // Asked before any answer is in hand, so the first result is false; one turn later the answer
    // is there.
    const seen = [may()];
    await pass(0);
    seen.push(may());
    setNoRomance(MINA, JUN, true);
    seen.push(may());
    // The answer from before the load no longer counts, so the last result is false again.
    sandbox.loadSave('park', {});
    await pass(3000);
    expect([...seen, may()]).toEqual([false, true, false, false]);
  });

  it('a late outcome undoes nothing of a newer start, and a mark ahead of the clock cools nothing', async () => {
    const { start, proPicked, ledger, now } = await startEngine();
    const { proPlanCooling } = await import('./ledger');
    start(SORA);
    start(JUN);
    // Sora's outcome comes after Jun's start. Being asleep would normally lift the gap and give
    // the count back, but both now belong to Jun, so only Sora's own real-time mark goes.
    proPicked(SORA, null, 'asleep', MINA);
    expect([ledger.at, ledger.today.n, ledger.realBy[SORA]]).toEqual([now(), 2, undefined]);

    Object.assign(ledger, { planAt: now(), planBy: { [JUN]: now() } });
    // One minute before the mark nothing cools. At 479 minutes the general wait of 480 still holds
    // for both; at 480 only Jun's own wait of 2880 is left, and at 2880 that is over as well.
    const cooling = (zoi: string) => [-1, 479, 480, 2880].map((later) => proPlanCooling(zoi, now() + later));
    expect([cooling(SORA), cooling(JUN)]).toEqual([
      [false, true, false, false],
      [false, true, true, false],
    ]);
  });

  it('tells a developer what it sees, and starts a text on demand', async () => {
    // Switched off on purpose: a forced text must start all the same.
    const { globals, exchange } = await startEngine({ textFirstRate: 'high', textFirst: false });
    const { proForce, proPlan } = globals.HalcyraPhone;
    expect(proForce?.('stranger')).toBe('No one in their phone fits "stranger".');
    expect(proForce?.('partner')).toMatch(/^Jun Park may text now \(see the log/);
    expect(exchange).toHaveBeenCalledOnce();
    // The 90 minutes are the gap at the high rate, just begun by the forced start. The stub
    // reports no outcome, so nothing counts as asked, and Jun is missing from the last line
    // because she has only just started.
    expect(proPlan?.().split('\n')).toEqual([
      'Switch: OFF, rate high (game time: a text at most every 1.5 h, 6 a game day, the same person every 6 h; real time: 30 min between any two, 15 for a partner, 45 for the same person).',
      'Today: 1 started; next allowed in 90 game min; hour 13 (from 7).',
      'AI set up: yes. Asked so far: 0, skipped 0, first on the list 0.',
      expect.stringMatching(/^Contacts: .*Jun Park \[\w+ -> partner\]/),
      expect.stringMatching(/^Could text now: (?!.*Jun).*Sora/),
    ]);
  });
});
