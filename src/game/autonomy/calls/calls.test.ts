/*
 * Plays whole calls through a started game with a linked phone: how a ring ends, why a call is
 * refused, and when the roll of each minute makes somebody ring. withPhone sets the scene that the
 * tests share, and time is moved on by hand with pass or by writing to the session clock. The
 * tests of single rolls go through rollForFelix, which returns while the roll is still under way,
 * so that something can happen in between.
 */
import { describe, expect, it, vi } from 'vitest';
import {
  brain,
  CAST,
  changeBrain,
  FELIX,
  GRACE,
  JUN,
  LIO,
  MINA,
  pass,
  SORA,
  settled,
  until,
} from '../../../../tests/support/node';
import {
  exchange,
  PAIR,
  type Page,
  replies,
  saveWith,
  startTexting,
  text,
} from '../../../../tests/support/texting';
import type { SaveState } from '../../../core/host-env';
import type { Conversation, Message } from '../../../core/records/conversation';
import { CALL_RATES } from '../../social/rings/limits';
import { PRO_REASONS } from '../reasons';

const DAY = 1440;
/** From a newer copy of the save, in which they had died. */
const ALIVE_AGAIN = { gone: 'This number has been disconnected.' };
const LINKED = { on: true, url: '', secret: 'paired' };

/**
 * Links the phone before anything rings, and gives back the page with what the tests need to ring,
 * roll and look. ring reads the snapshot anew each time, as the phone app would.
 */
async function withPhone(saved?: SaveState) {
  const page = await startTexting(saved);
  brain.HalcyraChat.update({ phoneLink: LINKED });
  const phone = page.globals.HalcyraPhone as Required<typeof page.globals.HalcyraPhone>;
  const { session } = await import('../../../core/session');
  const { callAutoTick } = await import('./roll');
  // A caller whose tie has not been read is turned down, so no roll may start before the ties are
  // there.
  await until((await import('../../town/ties')).proTies);
  // A ring in the very minute in which the player took the Zoi over is excused.
  (await import('../../social/treat/excuses')).markOwner(MINA);
  // Half past seven in the evening lies outside the night hours in which nobody may ring.
  await page.setClock(19, 30);
  return { ...page, phone, session, callAutoTick, ring: () => phone.phoneSnapshot().session.incoming };
}

/**
 * The ring comes from Felix's own reply to a text, not from the roll of the minute.
 */
const felixRings = (page: Page) => exchange(page, 'call me', replies({ texts: ['ok'], call: true }));

describe('a ring that a reply asked for', () => {
  type Scene = Awaited<ReturnType<typeof withPhone>>;
  const switchOff = ({ phone }: Scene) => {
    // The setting is changed first, so callSettingsChanged finds calls already off.
    brain.HalcyraChat.update({ zoiCalls: false });
    phone.callSettingsChanged();
  };

  // Each row holds a name, the way the ring ends, the notes it leaves in the chat, and the kinds
  // of ring counted for the pair. Only ringing out and declining are counted; a swap leaves a note
  // but no count, and the last three leave nothing.
  it.each<[string, (scene: Scene) => unknown, string[], string[]]>([
    ['rings out', () => pass(45_000), ['Missed call'], ['ringMissed']],
    [
      'is declined',
      ({ phone, ring }) => phone.declineCall(ring()?.id ?? ''),
      ['Call declined'],
      ['ringDeclined'],
    ],
    ['is lost to a swap', ({ play }) => play(JUN), ['Missed call'], []],
    [
      'is lost to a switch of household',
      ({ sandbox }) => {
        sandbox.switchHousehold(CAST.bestFriend);
        return pass(5000);
      },
      ['Missed call'],
      [],
    ],
    ['is switched off', switchOff, [], []],
    ['meets a load', ({ load, saved }) => load(JSON.parse(saved())), [], []],
    ["ends with the caller's life", ({ sandbox }) => sandbox.kill(CAST.ten), [], []],
  ])('%s', async (_, end, notes, counted) => {
    const scene = await withPhone();
    await felixRings(scene);
    // The id differs from ring to ring, so it is split off for the later decline and the rest is
    // compared.
    const { id = '', ...ring } = scene.ring() ?? {};
    expect(ring).toMatchObject({ from: FELIX, name: 'Felix Brandt', ms: 45_000 });
    expect(scene.sandbox.toasts()).toContain('Felix is calling. Pick up in the Nimbla phone app.');
    // With the chat read beforehand, an unread mark found later can only come from the way the
    // ring ended.
    scene.threads.markRead(FELIX);
    scene.wf.save();

    await end(scene);
    // Declining with the old id must fail now, even where the ring ended by being declined.
    expect([scene.ring(), scene.phone.declineCall(id)]).toEqual([null, { ok: false }]);
    // One second longer than a ring lasts, so a timer left running would show itself as a second
    // note.
    await pass(46_000);
    const { msgs, unread } = scene.conv();
    // Keeps "Missed call" and "Call declined" but passes over the player's own "call me".
    expect(msgs.flatMap(({ t }) => (/call(?! me)/i.test(t) ? t : []))).toEqual(notes);
    // A missed call marks the chat as unread, while a declined one does not.
    expect(unread[MINA]).toBe(notes[0] === 'Missed call');
    expect(Object.keys(scene.wf.state.hcTreat?.[PAIR] ?? {}).filter((kind) => /^ring/.test(kind))).toEqual(
      counted,
    );
    // The caller remembers one thing for each note, and nothing where the ring ended without one.
    expect(brain.HalcyraMemory.mem(FELIX, MINA, false)?.items ?? []).toHaveLength(notes.length);
  });

  it('ends when the caller blocks whom they ring', async () => {
    const scene = await withPhone();
    await felixRings(scene);
    await exchange(scene, 'I hate you', replies({ texts: ['Bye.'], block: true }));
    expect(scene.ring()).toBeNull();
    await pass(46_000);
    // The block note is still the last line after the ring's full time, so no missed call was
    // added behind it.
    expect(scene.lines().pop()).toBe('note: Felix blocked Mina');
  });

  it('is answered once, counts for the limits, and its lines are built for whoever picked up', async () => {
    const scene = await withPhone();
    const callStart = vi.fn(async () => ({ ok: true }));
    changeBrain({ HalcyraChat: { callStart } });
    await felixRings(scene);
    const id = scene.ring()?.id ?? '';
    // The two answers run one after the other, and the second finds the ring already taken.
    expect([await scene.phone.answerCall(id), await scene.phone.answerCall(id)]).toEqual([
      { ok: true },
      { ok: false, error: 'They hung up.' },
    ]);
    // Two answers, yet the call itself was started once.
    expect(callStart.mock.calls).toEqual([[FELIX, 'in', undefined]]);
    await felixRings(scene);
    // The call just answered counts for the limits, so asking again at once brings no ring.
    expect(scene.ring()).toBeNull();

    await scene.play(JUN);
    // Jun is played by now, yet the line is asked for in Mina's name and must speak of her. The
    // promise is kept and awaited only after time has been moved on.
    const line = scene.phone.callBuildDm(MINA, FELIX, [], 'in', '', 'missed you');
    await pass(2000);
    expect((await line).messages[0]?.content).toMatch(/callOut Felix Brandt,Mina Park>.*missed you/s);
  });
});

it('says why the player cannot ring somebody', async () => {
  const { phone, sandbox } = await withPhone(saveWith([], { block: { by: FELIX } }));
  const { getConv } = await import('../../store/records');
  // The note that Sora is gone must not stop a call: she is the one in the list whose answer is a
  // name and not a refusal.
  Object.assign(getConv(SORA, true) ?? {}, ALIVE_AGAIN);
  sandbox.kill(CAST.nine);
  sandbox.jail(CAST.mother);
  sandbox.sleep(CAST.spouse);
  const answers = Promise.all([LIO, FELIX, CAST.nine, GRACE, JUN, SORA].map(phone.callCheck));
  await pass(2000);
  // Each answer holds a single value, either the refusal or the name, so flattening gives one
  // sentence per person in the order asked.
  expect((await answers).flatMap(Object.values)).toEqual([
    'They are too young for a phone.',
    'This chat is blocked.',
    'That number is no longer in service.',
    'Grace is in jail right now.',
    'Jun is asleep right now.',
    'Sora',
  ]);
});

describe('the roll of each minute', () => {
  // Rolls every ten minutes for thirty days, 4320 times, and then looks for rings that break a
  // rule.
  it.each(['low', 'normal', 'high'] as const)(
    'keeps every limit for thirty days at the rate "%s"',
    async (callRate) => {
      const { phone, ring, sandbox, session, callAutoTick } = await withPhone(
        saveWith([], { block: { by: FELIX } }),
      );
      brain.HalcyraChat.update({ callRate });
      changeBrain({ HalcyraChat: { context: (id, done) => done({ asleep: id === CAST.spouse }) } });
      sandbox.kill(CAST.mother);
      sandbox.jail(CAST.bestFriend);
      const { isJailed } = await import('../../town/deaths-jail');
      // The answers are kept for as long as no real time passes.
      const ids = session.contacts.map(({ entity_id }) => String(entity_id));
      await settled(Promise.all([MINA, ...ids].map((id) => isJailed(id))));

      const { incoming } = await import('../../social/rings/ring');
      const rings: { from: string; at: number; reason?: string }[] = [];
      for (let at = 1003 * DAY; at < 1033 * DAY; at += 10) {
        // The clock is written directly, so no real time passes. Minute 450 of day 1003, for
        // instance, becomes 7:30 on that day.
        Object.assign(session.clock, {
          dayNum: Math.floor(at / DAY),
          hour: Math.floor(at / 60) % 24,
          minute: at % 60,
        });
        await callAutoTick();
        const { id, from, reason } = incoming() ?? {};
        if (from) rings.push({ from, at, reason });
        // The ring is declined at once, so that it does not stand in the way of the next roll.
        if (id) phone.declineCall(id);
      }

      const { gap, person, day } = CALL_RATES[callRate];
      const broken = rings.filter(({ from, at, reason }, i) => {
        const earlier = rings.slice(0, i);
        // A ring breaks the daily limit if as many earlier ones as the limit allows fall on its
        // own day.
        const sameDay = earlier.filter((ring) => Math.floor(ring.at / DAY) === Math.floor(at / DAY));
        // The same caller must wait for the person's time, and a different one only for the
        // general gap.
        const tooSoon = earlier.some((ring) => at - ring.at < (ring.from === from ? person : gap));
        const atNight = at % DAY < 7 * 60 || at % DAY >= 23 * 60;
        const barred = [FELIX, GRACE, SORA, JUN, LIO, String(CAST.boss)].includes(from);
        return (
          sameDay.length >= day ||
          tooSoon ||
          atNight ||
          barred ||
          !/^You (?!love|want a date).*Mina/.test(reason ?? '')
        );
      });
      // The count guards against passing by silence: there must be more than twenty times the
      // daily limit over the thirty days.
      expect([broken, rings.length > 20 * day, ring()]).toEqual([[], true, null]);
    },
  );

  /** Felix is the only contact, the dice say yes, and it takes a second to learn whether somebody sleeps. */
  async function rollForFelix(
    msgs: Message[],
    more?: Partial<Conversation>,
    prepare?: (sandbox: Page['sandbox']) => void,
  ) {
    const scene = await withPhone(saveWith(msgs, more));
    prepare?.(scene.sandbox);
    scene.session.contacts = scene.session.contacts.filter(({ entity_id }) => entity_id === CAST.ten);
    changeBrain({ HalcyraChat: { context: (_, done) => void setTimeout(done, 1000, { asleep: false }) } });
    vi.spyOn(Math, 'random').mockReturnValue(0);
    // Not awaited, so the caller gets the scene while the roll still waits for the answer about
    // sleep.
    void scene.callAutoTick();
    return scene;
  }

  // In the row with the threat her newest text is harmless, which shows that older texts are read
  // too.
  it.each<[string, Message[], Partial<Conversation>, boolean]>([
    ['a quiet chat', [text(MINA, 'see you')], {}, true],
    ['he is alive again in an older copy', [], ALIVE_AGAIN, true],
    ['his text is the newest', [text(FELIX, 'well?')], {}, false],
    ['something is unread', [], { unread: { [MINA]: true } }, false],
    ['she threatened him', [text(MINA, 'watch your back'), text(MINA, 'anyway')], {}, false],
    ['he told her to stop', [text(FELIX, 'stop texting me'), text(MINA, 'but why')], {}, false],
  ])('rings or not when %s', async (_, msgs, more, rings) => {
    const { ring } = await rollForFelix(msgs, more);
    await pass(3000);
    expect(Boolean(ring())).toBe(rings);
  });

  it.each<[string, (scene: Awaited<ReturnType<typeof withPhone>>) => unknown]>([
    ['a new message', ({ conv }) => conv().msgs.push(text(MINA, 'hi'))],
    ['a swap', ({ play }) => play(JUN)],
    ['a load', ({ load }) => load(saveWith([]))],
    ['a call', () => changeBrain({ HalcyraChat: { callBusy: () => true } })],
  ])('is stopped on its way by %s', async (_, interrupt) => {
    const scene = await rollForFelix([]);
    // The mark that Felix was tried shows that the roll has got as far as him, so the interruption
    // falls in its middle.
    await until(() => scene.wf.state.hcCallAutonomy?.[MINA]?.tried[FELIX]);
    await interrupt(scene);
    await pass(3000);
    expect(scene.ring()).toBeNull();
  });

  it.each([
    ['the player', CAST.played],
    ['the caller', CAST.ten],
  ])('does not ring while %s is in jail, however late the game says so', async (_, jailed) => {
    const { ring } = await rollForFelix([], {}, (sandbox) => {
      sandbox.jail(jailed);
      // The answer about jail comes a second late, so a roll that did not wait for it would ring.
      sandbox.delay('crime.get_status', 1000, { times: 'always' });
    });
    await pass(3000);
    expect(ring()).toBeNull();
  });

  it('can leave the choice to the AI', async () => {
    const { ai, conv } = await withPhone(saveWith([]));
    const { decideByAi } = await import('./decide');
    // The first answer is wrapped in a code fence and picks the second reason. The others must
    // give no call, one because its number is 0 and one because it says no.
    const answers = [
      '```json\n{"call":true,"reason":2}\n```',
      '{"call":true,"reason":0}',
      '{"call":false,"reason":1}',
    ];
    const plans = [];
    for (const raw of answers) {
      ai.next({ kind: 'decision', raw });
      // Called directly, because callDecide takes the code's way while CODE_CALL is on. The
      // promise is kept, and time is moved on before it is read.
      plans.push(decideByAi({ conv: conv(), me: MINA, caller: FELIX, reasons: PRO_REASONS.slice(0, 2) }));
      await pass(3000);
    }
    const reason = 'You are thinking of Mina Park and wonder how they are doing.';
    expect(await Promise.all(plans)).toEqual([{ reasonId: 'checkin', reason }, null, null]);
  });
});
