/*
 * Checks how treatment is counted, stated and paid for, mostly through whole exchanges on a
 * simulated host: a save is set up, texts are sent, then the prompts, the saved bag and the
 * Friendship bar are read. Calls, Talk and the self-check are driven through their own entry
 * points. Friendship stands at 40 at the start, so 39 means that one point was taken.
 */
import { expect, it, vi } from 'vitest';
import { brain, CAST, FELIX, JUN, LIO, MINA, pass, SORA, startHost } from '../../../../tests/support/node';
import {
  exchange,
  FAILS,
  PAIR,
  replies,
  saveWith,
  startTexting,
  text,
} from '../../../../tests/support/texting';

const TODAY = 1002;
const at = (time: string) => ({ day: TODAY, time, rc: 'read' as const });

/**
 * Three texts from Mina at 18:00, 18:10 and 18:20. The tests add the next one themselves.
 */
const BADGERING = ['are you there', 'hello', 'answer me'].map((t, i) => text(MINA, t, at(`18:${i}0`)));

it('states badgering once, at a cost of one point, and a test prompt uses none of it up', async () => {
  const page = await startTexting(saveWith(BADGERING));
  page.conv().msgs.push(text(MINA, 'well?', at('18:50')));
  const { buildContext } = await import('../../prompt/gather/context');
  const probed = buildContext(page.conv(), FELIX, MINA, null, {}, '', null, { treat: true });
  await pass(2000);
  // The test prompt carries the fact, yet no bag was made in the save and the bar stands where it
  // was.
  expect([(await probed).treatFact?.kind, page.wf.state.hcTreat, page.bond().Friendship]).toEqual([
    'burst',
    undefined,
    40,
  ]);

  await exchange(page, 'please', replies({ status: 'read', texts: [] }));
  await exchange(page, 'come on');
  // The first prompt states the fact and uses it up, so the second is without it.
  expect(page.prompts().map((prompt) => prompt.includes('text after text'))).toEqual([true, false]);
  expect(page.bond().Friendship).toBe(39);
  // One record holds both directions: her burst, and his reading without an answer, which came
  // from the empty reply to "please".
  expect(page.wf.state.hcTreat?.[PAIR]).toMatchObject({ burst: { by: MINA }, leftRead: { by: FELIX } });
});

it('reads nothing in the sleep of a Zoi, and states a fact that a failed reply has not used', async () => {
  const page = await startTexting(saveWith(BADGERING));
  page.sandbox.sleep(CAST.ten, true);
  await exchange(page, 'please');
  expect([page.wf.state.hcTreat, page.bond().Friendship]).toEqual([undefined, 40]);
  page.sandbox.sleep(CAST.ten, false);
  await exchange(page, 'up yet?', FAILS);
  await exchange(page, 'well?');
  // Three exchanges but two prompts: none was built while he slept. The fact is in both, because
  // the first reply failed, while the point was still taken just once.
  expect(page.prompts().map((prompt) => prompt.includes('text after text'))).toEqual([true, true]);
  expect(page.bond().Friendship).toBe(39);
});

it('does not take a friendship that could not be read for 0', async () => {
  const page = await startTexting(saveWith(BADGERING));
  // The spy lets the real rule run. Its second argument holds the friendship that was passed in.
  const fact = vi.spyOn(brain.HalcyraTreat, 'fact');
  await exchange(page, 'well?', replies({ status: 'read', texts: [] }));
  const known = fact.mock.lastCall?.[1].friendship;
  page.sandbox.refuse('relationships.get_value_between', 'answer', { times: 'always' });
  await exchange(page, 'please');
  expect([known, fact.mock.lastCall?.[1].friendship]).toEqual([40, undefined]);
});

it('excuses the silence of a housemate, and of the played Zoi from before the take-over, even across a load', async () => {
  const page = await startTexting();
  const { excused, markOwner } = await import('./excuses');
  const { gameMinute } = await import('../../../core/clock');
  await page.play(JUN);
  const takeOver = gameMinute() ?? 0;
  await page.setClock(22);
  expect([MINA, SORA].map((id) => excused(id, takeOver + 60))).toEqual([true, false]);
  // The take-over minute is the border: a silence that began one minute earlier is excused, one
  // that began in that minute is not.
  expect([takeOver - 1, takeOver].map((since) => excused(JUN, since))).toEqual([true, false]);

  await page.setClock(9);
  expect(excused(JUN, (gameMinute() ?? 0) + 1)).toBe(false);

  // Taken over before the clock was read: that counts from the first read, not from the first missed ring.
  (await import('../../../core/session')).session.clock.hour = null;
  markOwner(JUN);
  await page.setClock(10);
  await page.setClock(11);
  // The first read after the take-over is at 10:00, the second at 11:00. A silence since 10:30
  // lies after the first, so it counts; dated from the second read, the take-over would wrongly
  // excuse it.
  expect(excused(JUN, (gameMinute() ?? 0) - 30)).toBe(false);
});

it.each([
  ['went quiet', [], true],
  ['wrote into his block', [text(MINA, 'sorry', { day: TODAY + 2, rc: 'blocked' })], false],
  ['was blocked until now', [text(FELIX, 'Felix unblocked Mina', { k: 'note' })], false],
])('takes days of silence for what they were: she %s', async (_, since, reproached) => {
  // Felix wrote last, eight days before the clock's new time. The rows differ in what follows his
  // text: nothing, a text of hers that was blocked, or a note about the unblocking. The note is no
  // text, so it does not move the start of the silence.
  const last = text(FELIX, 'bye', { day: TODAY + 1, time: '19:00', ai: true });
  const page = await startTexting(saveWith([last, ...since]));
  await page.setClock(19, 0, TODAY + 9);
  await exchange(page, 'hello');
  expect(page.prompts()[0]?.includes('went quiet on you')).toBe(reproached);
});

// Without `other` the call is with the player, who stands in the record as "talk"; such a call
// costs no Friendship. The last row is a call with a child, which leaves no record at all.
it.each([
  [FELIX, 'me', MINA, 39],
  [FELIX, 'zoi', FELIX, 39],
  [undefined, 'me', 'talk', 40],
  [undefined, 'zoi', MINA, 40],
  [LIO, 'me', undefined, 40],
])('a call with %s ended early by "%s" is a hang-up by %s', async (other, hungBy, by, friendship) => {
  const page = await startTexting();
  const call = { id: 'c1', other, lines: ['hello?'], secs: 5, hungBy };
  page.globals.HalcyraPhone.callEnded?.(CAST.played, call);
  await pass(1000);
  const [record] = Object.values(page.wf.state.hcTreat ?? {});
  expect([record?.hungUp, page.bond().Friendship]).toEqual([
    by && expect.objectContaining({ by }),
    friendship,
  ]);
});

it('in Talk counts and states the same way, shortens a cold reply and moves no bar', async () => {
  const host = await startHost();
  const phone = host.globals.HalcyraPhone;
  vi.spyOn(Math, 'random').mockReturnValue(0);
  const history = [0, 1, 2, 3].map((i) => ({
    role: 'user',
    content: `text ${'abcd'[i]}`,
    ...at(`12:${i}0`),
  }));
  // Both objects are changed in place: `read` gains the block term, and `maxTexts` falls from 3 to
  // the cap of 1 for a cold stance.
  const [read, turn] = [{}, { maxTexts: 3 }];
  expect(phone.treatTalk?.(MINA, history, { first: true })).toBe('');
  expect(phone.treatTalk?.(MINA, history, { other: 'Alex', read, turn })).toMatch(/^Alex .* short with them/);
  expect([read, turn, phone.treatFact?.()?.stance]).toEqual([{ extra: 1 }, { maxTexts: 1 }, 'cold']);
  await pass(1000);
  expect(host.sent('relationships.set_value_between')).toEqual([]);
});

it("the self-check passes on the sandbox's rules, notices broken ones and leaves nothing behind", async () => {
  const host = await startHost();
  const { treatRunChecks } = await import('./self-check');
  const failing = (b: string) =>
    treatRunChecks({ a: MINA, b }).checks.flatMap(({ name, ok }) => (ok ? [] : name));
  // Six checks on the missed ring, five on badgering and two on what must stay untouched make 13.
  expect(treatRunChecks({ a: MINA, b: FELIX })).toMatchObject({ passed: 13, failed: 0 });
  expect([failing(MINA), failing(LIO)]).toEqual([['two Ruza and a clock'], ['teens and up']]);
  // With `tell` doing nothing the fact comes up a second time. The later check on age still
  // passes, since it removes the `told` mark itself.
  brain.HalcyraTreat.tell = () => {};
  expect(failing(FELIX)).toEqual(['told once, not twice']);
  await pass(1000);
  expect([host.wf.state.hcTreatProbe, host.sent('relationships.set_value_between')]).toEqual([undefined, []]);
});
