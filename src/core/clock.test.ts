/*
 * Checks the game clock against a simulated game. `gameAt` sets up the game's answers before it
 * imports the clock modules, and adds a spy on the gate's background entry. The tests then call
 * `refreshClock` and compare the clock's fields with the commands sent.
 */
import { expect, it, vi } from 'vitest';
import { gameAlone } from '../../tests/support/node';

const morning = { hour: 7, minute: 5, day: 12, day_of_week: 'Wednesday', season_length: 7 };

async function gameAt(state: object) {
  const game = gameAlone({
    'environment.get_state': () => state,
    'environment.get_time': () => ({ time_scale: 0 }),
  });
  const { gate } = await import('./gate');
  const background = vi.spyOn(gate, 'asBg');
  return {
    ...(await import('./clock')),
    ...(await import('./session')),
    ...(await import('./view')),
    game,
    background,
  };
}

it('keeps what an answer leaves out, and all of it when the answer has no hour', async () => {
  const { refreshClock, dayLabel, clock, game } = await gameAt(morning);
  await refreshClock();
  // The first answer has no day and a season of 0, so 12 and 7 stay. The second has no hour, so
  // 08:00 stays too.
  for (const state of [{ hour: 8, season_length: 0, day_of_week: 'Wednesday' }, { success: false }]) {
    game.answer({ 'environment.get_state': () => state });
    await refreshClock();
    expect([dayLabel(), clock.dayNum, clock.seasonLen]).toEqual(['Wednesday 08:00', 12, 7]);
  }
});

it('asks separately whether the game is paused, at most every five seconds', async () => {
  const { refreshClock, clock, game } = await gameAt(morning);
  // The reads fall at seconds 0 to 5. The pause question goes out at 0 and again at 5, when the
  // gap is no longer under 5000 ms.
  for (let second = 0; second < 6; second++) {
    await refreshClock();
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect([game.sent('environment.get_time').length, clock.paused]).toEqual([2, true]);
});

it('reads in the background, one read at a time, unless the shown clock has gone stale', async () => {
  // Without `paused` here, the separate pause question would add a background call to the count.
  const { refreshClock, view, game, background } = await gameAt({ ...morning, paused: false });
  await refreshClock();
  await Promise.all([refreshClock(), refreshClock()]);
  expect([game.sent('environment.get_state').length, background.mock.calls.length]).toEqual([2, 1]);
  view.panelOpen = true;
  await vi.advanceTimersByTimeAsync(21_000);
  await refreshClock();
  expect(background).toHaveBeenCalledTimes(1);
});
