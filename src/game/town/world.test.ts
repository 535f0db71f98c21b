import { expect, it, vi } from 'vitest';
import { gameAlone, slowly } from '../../../tests/support/node';
import type { Character } from '../../core/commands/people';

const mina = { entity_id: 1, first_name: 'Mina', last_name: 'Park', age_group: 'Adult', household_id: 7 };
const bo = { entity_id: 2, first_name: 'Bo', age_group: 'Child', household_id: 7 };
const others = [{ entity_id: 3 }, { entity_id: 4, group_type: 'StaticNpc' }];

async function town(living: Character[]) {
  const lists = { living, ms: 0 };
  // `others` joins only the full list, so id 3 counts as dead and id 4, a `StaticNpc`, as alive.
  const game = gameAlone({
    'world.list_characters': ({ alive_only }) =>
      slowly(lists.ms, { characters: alive_only === false ? [...lists.living, ...others] : lists.living }),
  });
  const module = await import('./world');
  // Asks first and then moves the clock, because the answer lands on a timer. The two minutes also
  // age the tables, so the next `read` asks the game again.
  const read = async () => {
    const gone = module.goneSet();
    await vi.advanceTimersByTimeAsync(120_000);
    return gone;
  };
  return { ...module, game, lists, read };
}

it('takes whoever is missing from the living for dead, except the fixed townspeople', async () => {
  const { read, world, tooYoung, housemates } = await town([mina, bo]);
  // With no stage read yet the answer is false, even for a child.
  expect(tooYoung('2')).toBe(false);
  expect(await read()).toEqual({ 3: 'Someone' });
  expect(Object.keys(world.aliveIds ?? {})).toEqual(['1', '2', '4']);
  expect([tooYoung('2'), housemates('1')]).toEqual([true, ['2']]);
});

it('takes nobody for dead on a failed read', async () => {
  const { read, lists } = await town([mina, bo]);
  await read();
  // An empty living list counts as a failed read, so the earlier dead are given again.
  lists.living = [];
  expect(await read()).toEqual({ 3: 'Someone' });
});

it('drops a spouse at a divorce, keeps a job that the answer does not settle, and notices growing up', async () => {
  const { read, lists, world } = await town([{ ...mina, spouse_id: 9, job_name: 'Chef' }, bo]);
  const retakePortrait = vi.spyOn(await import('../portraits/sync'), 'retakePortrait').mockReturnValue();
  await read();
  // Spouses are rebuilt from each answer, while an unsettled job is carried over. Only Bo's stage
  // differs, so only '2' gets a new picture.
  lists.living = [mina, { ...bo, age_group: 'LowTeen' }];
  await read();
  expect([world.spouseIds, world.jobIds]).toEqual([{}, { 1: { name: 'Chef', rank: '' } }]);
  expect(retakePortrait.mock.calls).toEqual([['2']]);
});

it('never lets the player wait on a background read, whose older answer is not kept', async () => {
  const { goneSet, lists, world, game } = await town([mina, bo]);
  lists.ms = 5000;
  const background = goneSet(true);
  Object.assign(lists, { living: [mina], ms: 10 });
  // The foreground ask starts its own read and the last ask joins it. Two reads of two lists make
  // four requests, and the slow one hands on the newer result, hence a single object.
  const results = Promise.all([background, goneSet(), goneSet(true)]);
  await vi.advanceTimersByTimeAsync(6000);
  expect(new Set(await results).size).toBe(1);
  expect([game.sent('world.list_characters').length, world.aliveIds?.[2]]).toEqual([4, undefined]);
});

it('keeps nothing of a read that was asked before a save load', async () => {
  const { read, worldReset, world } = await town([mina]);
  const late = read();
  // The reset raises `gen`, so the late answer gives {} and fills no table.
  worldReset();
  expect([await late, world.landed, world.ageById]).toEqual([{}, false, {}]);
});

it.each([
  ['Adult', 'Elderly', true],
  ['HighTeen', 'HighTeen', true],
  ['HighTeen', 'Youth', false],
  ['LowTeen', 'HighTeen', false],
  ['Adult', undefined, false],
])('romance between %s and %s: %s', async (a, b, open) => {
  const { read, romanceAgesOk } = await town([
    { ...mina, age_group: a },
    { ...bo, age_group: b },
  ]);
  await read();
  expect(romanceAgesOk('1', '2')).toBe(open);
});
