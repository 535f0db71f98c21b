import { expect, it, vi } from 'vitest';
import { KID, LEO, MIA, pass, saveWith, startPage } from '../../../../tests/support/texting';
import type { BondChange } from '../../../core/conversation';
import { changeFor, moveOf, stepFor, wasAccepted } from './rules';

it.each<[BondChange | null, string, BondChange | null]>([
  [{ Friendship: 3, Romance: -3 }, 'hostile', { Friendship: 6, Romance: -6 }],
  [{ Friendship: 0, Romance: 0.5 }, 'kind', { Romance: 2, Friendship: 1 }],
  [null, 'hostile', { Friendship: -1 }],
  [{ Friendship: 0 }, 'plain', null],
])('the ask %j in a %s tone', (asked, tone, change) => {
  // The order of the kinds is the order of the note in the chat.
  expect(JSON.stringify(changeFor(asked, tone))).toBe(JSON.stringify(change));
});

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

it("reads the game's two ways of saying yes", () => {
  const answers = [
    { stats_set: 1 },
    'Set 2 stats',
    { stats_set: 0 },
    'Set 0 stats',
    { success: false },
    null,
  ];
  expect(answers.map(wasAccepted)).toEqual([true, true, false, false, false, false]);
});

async function town() {
  const page = await startPage(saveWith([]));
  const { nudgeBond } = await import('./nudge');
  async function nudge(other: string, ...changes: BondChange[]) {
    for (const change of changes) void nudgeBond(page.conv(), MIA, other, change);
    await pass(1);
  }
  return { ...page, nudge };
}

it("applies changes one after the other, within the day's cap, and says what moved", async () => {
  const { nudge, game, setTime, savedLines } = await town();
  vi.stubGlobal('HalcyraVoice', {
    closeness: (stats: { Friendship: { value: number } }) =>
      stats.Friendship.value < 50 ? 'friend' : 'close',
  });
  await nudge(LEO, { Friendship: 6 }, { Friendship: 6 }, { Friendship: 6 });
  await setTime({ day: 1003 });
  await nudge(LEO, { Friendship: 2, Romance: -2 });
  expect(game.bond).toEqual({ Friendship: 52, Romance: -2 });
  expect(savedLines()).toEqual([
    'note: Friendship +6',
    'note: Friendship +4 · now close friends',
    'note: Friendship +2 · Romance −2',
  ]);
});

it.each([
  { who: 'a child', other: KID, state: () => 'none', friendship: 40 },
  { who: 'somebody of unread age', other: '404', state: () => 'none', friendship: 42 },
  { who: 'family', other: LEO, state: () => 'kin', friendship: 42 },
  { who: 'somebody whose tie cannot be read', other: LEO, state: () => Promise.reject(), friendship: 42 },
])('moves nothing romantic with $who', async ({ other, state, friendship }) => {
  const { nudge, game, brain } = await town();
  Object.assign(brain.talk, { romanceState: state });
  await nudge(other, { Friendship: 2, Romance: 2 });
  expect(game.bond).toEqual({ Friendship: friendship, Romance: 0 });
});
