/*
 * Checks the bond arithmetic against tables of inputs and results, then sends whole changes
 * through a simulated town. The town tests start a fresh page, queue changes through `nudgeBond`,
 * and compare the relationship, the saved notes or the commands that went out.
 */
import { expect, it, vi } from 'vitest';
import { brain, FELIX, LIO, MINA, NOBODY, pass } from '../../../../tests/support/node';
import { saveWith, startTexting } from '../../../../tests/support/texting';
import type { BondChange } from '../../../core/records/conversation';
import { changeFor, moveOf, stepFor, wasAccepted } from './rules';

// In the second row 0.5 rounds to 1 and doubles to 2, while the zero Friendship is dropped, so the
// kind tone adds its 1 after Romance. In the first, the hostile tone adds nothing because
// Friendship was asked for.
it.each<[BondChange | null, string, BondChange | null]>([
  [{ Friendship: 3, Romance: -3 }, 'hostile', { Friendship: 6, Romance: -6 }],
  [{ Friendship: 0, Romance: 0.5 }, 'kind', { Romance: 2, Friendship: 1 }],
  [null, 'hostile', { Friendship: -1 }],
  [{ Friendship: 0 }, 'plain', null],
])('the ask %j in a %s tone', (asked, tone, change) => {
  // The order of the kinds is the order of the note in the chat.
  expect(JSON.stringify(changeFor(asked, tone))).toBe(JSON.stringify(change));
});

// With 8 of the day's 10 used, an ask of 6 shrinks to 2. A used-up rise still leaves room to fall.
// Sides 30 apart are averaged, and 35 apart are refused. From an average of -97.5 the end of the
// scale is 2.5 away, which is reported as -2.
it.each([
  { asked: 6, used: 8, sides: [40, 40], gives: { target: 42, d: 2 } },
  { asked: 1, used: 10, sides: [40, 40], gives: 'capped' },
  { asked: -3, used: 10, sides: [40, 40], gives: { target: 37, d: -3 } },
  { asked: 2, used: 0, sides: [40, 70], gives: { target: 57, d: 2 } },
  { asked: 2, used: 0, sides: [40, 75], gives: 'far apart' },
  { asked: 2, used: 0, sides: [40, undefined], gives: 'unread' },
  { asked: 6, used: 0, sides: [99, 99], gives: { target: 100, d: 1 } },
  { asked: -6, used: 0, sides: [-97, -98], gives: { target: -100, d: -2 } },
])('$asked on $sides with $used moved today', ({ asked, used, sides, gives }) => {
  const step = stepFor('Friendship', asked, used, sides);
  expect(typeof step === 'string' ? step : { target: step.target, d: moveOf(step).d }).toEqual(gives);
});

it("reads the game's three ways of saying yes", () => {
  const answers = [
    { stats_set: 1 },
    'Set 2 stats',
    { success: true, message: 'Set 1 stat(s)' },
    { stats_set: 0 },
    'Set 0 stats',
    { success: true, message: 'Set 0 stat(s)' },
    { success: false },
    null,
  ];
  // Only a count above zero is a yes, so a success that set 0 stats is a no. An answer without any
  // count turns into NaN, which fails the comparison too.
  expect(answers.map(wasAccepted)).toEqual([true, true, true, false, false, false, false, false]);
});

async function town() {
  const page = await startTexting(saveWith([]));
  const { nudgeBond } = await import('./nudge');
  async function nudge(other: string, ...changes: BondChange[]) {
    // Not awaited, so that several changes are under way together and the queue has to put them in
    // order.
    for (const change of changes) void nudgeBond(page.conv(), MINA, other, change);
    await pass(1000);
  }
  return { ...page, nudge };
}

it("applies changes one after the other, within the day's cap, and says what moved", async () => {
  const { nudge, bond, setClock, savedLines, sandbox } = await town();
  vi.stubGlobal('HalcyraVoice', {
    closeness: (stats: { Friendship: { value: number } }) =>
      stats.Friendship.value < 50 ? 'friend' : 'close',
  });
  sandbox.refuse('relationships.set_value_between');
  await nudge(FELIX, { Friendship: 6 });
  // The refused write before these used none of the day's cap, so they move 6, then the 4 that are
  // left, then nothing. Friendship goes from 40 to 46 to 50, where the stub's closeness changes.
  await nudge(FELIX, { Friendship: 6 }, { Friendship: 6 }, { Friendship: 6 });
  await setClock(19, 0, 1003);
  await nudge(FELIX, { Friendship: 2, Romance: -2 });
  expect(bond()).toMatchObject({ Friendship: 52, Romance: -2 });
  expect(savedLines()).toEqual([
    'note: Friendship +6',
    'note: Friendship +4 · now close friends',
    'note: Friendship +2 · Romance −2',
  ]);
});

// A child stops the whole change, Friendship included. An unread age, a family tie or a failed
// lookup takes out Romance alone.
it.each([
  { who: 'a child', other: LIO, state: () => 'none', moved: [] },
  { who: 'somebody of unread age', other: NOBODY, state: () => 'none', moved: ['Friendship'] },
  { who: 'family', other: FELIX, state: () => 'kin', moved: ['Friendship'] },
  {
    who: 'somebody whose tie cannot be read',
    other: FELIX,
    state: () => Promise.reject(),
    moved: ['Friendship'],
  },
])('moves nothing romantic with $who', async ({ other, state, moved }) => {
  const { nudge, sent, answer } = await town();
  Object.assign(brain.HalcyraChat, { romanceState: state });
  answer({
    'relationships.get_value_between': { stats: { Friendship: { value: 40 }, Romance: { value: 0 } } },
  });
  await nudge(other, { Friendship: 2, Romance: 2 });
  expect(sent('relationships.set_value_between').map(({ relationship_id }) => relationship_id)).toEqual(
    moved,
  );
});
