/*
 * Checks the timing and put-away rules as pure functions of one Tracking snapshot, with a fixed
 * clock in place of the real one. The first table puts each situation through three rules at once,
 * so that the move, the following and the poll delay are seen to agree. The second covers a tap
 * that waits for the phone to be found.
 */
import { expect, it } from 'vitest';
import { type Alone, alone, type GamePhone, game, type Tracking } from '../state';
import { pollDelay, putAwayMove, waitingTapMove, worthFollowing } from './look-rules';

const NOW = 100_000;
const OUT: Partial<GamePhone> = { open: true, home: true, rect: [1464, 158, 352, 760] };
const AWAY: Partial<GamePhone> = {};

/**
 * Spreads copies over the shared game and alone objects, so no case alters the state that the next
 * one starts from. An empty panel object means open with nothing under way, unlike 'closed'.
 */
const when = (phone: Partial<GamePhone>, panel: Partial<Alone> | 'closed'): Tracking => ({
  game: { ...game, ...phone },
  alone: panel === 'closed' ? alone : { ...alone, ...panel },
  panelOpen: panel !== 'closed',
  now: NOW,
});

const closing = (pressedAgo: number, presses: number) =>
  ({ state: 'closing', pressAt: NOW - pressedAgo, presses }) as const;

// The limits are tested on both sides: a press is repeated after 1501 ms but not after 1500, and
// never after the fourth. A start time in the future must not pass for a recent one, or the phone
// would be put away again.
it.each<[string, Tracking, ReturnType<typeof putAwayMove>, boolean, number]>([
  ['nothing out', when(AWAY, 'closed'), null, false, 700],
  ['the phone out', when(OUT, 'closed'), null, true, 120],
  ['the panel over the phone', when(OUT, {}), null, false, 600],
  ['the phone gone from under the panel', when(AWAY, {}), 'close at once', false, 700],
  ['the phone on its way', when(OUT, closing(1500, 1)), null, false, 120],
  ['a close press lost', when(OUT, closing(1501, 3)), 'press again', false, 120],
  ['four presses lost', when(OUT, closing(9000, 4)), null, false, 120],
  ['the phone put away', when(AWAY, closing(400, 1)), 'stand alone', false, 120],
  ['the panel alone', when(AWAY, { state: 'alone' }), null, false, 600],
  ['the phone straight back', when(OUT, { state: 'alone', since: NOW - 1499 }), 'put away again', true, 600],
  ['the phone taken out', when(OUT, { state: 'alone', since: NOW - 1500 }), 'give way', true, 600],
  [
    'the phone taken out, and the clock set back',
    when(OUT, { state: 'alone', since: NOW + 9 }),
    'give way',
    true,
    600,
  ],
  ['the phone back as the panel leaves', when(OUT, { state: 'leaving' }), null, true, 600],
])('with %s', (_, tracking, move, follow, delay) => {
  expect([putAwayMove(tracking), worthFollowing(tracking), pollDelay(tracking)]).toEqual([
    move,
    follow,
    delay,
  ]);
});

const STEADY = when({ ...OUT, steady: true }, 'closed');
const MOVING = when(OUT, 'closed');

// The 4000 ms limit applies to a steady phone only. On a moving one, a tap counted by the Lua half
// opens after more than 800 ms, even at 60,000, provided that this look came from Lua and shows
// the home screen.
it.each<[number, boolean, Tracking, boolean, ReturnType<typeof waitingTapMove>]>([
  [3999, false, STEADY, false, 'open'],
  [4000, false, STEADY, false, 'drop'],
  [100, false, when({ ...OUT, steady: true }, { state: 'leaving' }), true, null],
  [900, false, MOVING, true, null],
  [800, true, MOVING, true, null],
  [801, true, MOVING, true, 'open unsettled'],
  [60_000, true, MOVING, true, 'open unsettled'],
  [900, true, MOVING, false, null],
  [900, true, when({ ...OUT, home: false }, 'closed'), true, null],
])(
  'a tap that waited %i ms, counted by the Lua half: %s (case %#)',
  (waited, counted, tracking, byLua, move) => {
    expect(waitingTapMove({ at: NOW - waited, counted }, tracking, byLua)).toBe(move);
  },
);
