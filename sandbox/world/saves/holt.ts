/*
 * Plain data for one playthrough that a world can start from. `newWorld` reads the start time, the
 * played person, the people and the pairs once, while the homes are looked up in here whenever
 * sites are asked for. In `pairs` the first number of each two runs from the first person to the
 * second: 101 feels 72 of friendship for 102, who feels 77 back.
 */
import { HOLT_PEOPLE } from './holt-people';
import type { Save } from './save';

export const HOLT_SAVE: Save = {
  title: 'The Holts',
  folder: 'Holt_01',
  slot: 'Holt_slot_3',
  savedTime: '2025-01-02 10:00:00',
  start: { day: 1019, hour: 17, minute: 40 },
  played: 101,
  people: HOLT_PEOPLE,
  homes: {
    1: 'Holt House',
    2: 'Castell House',
    3: 'The Attic',
    4: 'Villa Dubois',
    5: 'The Schoolhouse',
    6: 'Novak House',
  },
  pairs: [
    [101, 102, 'Spouse', { Friendship: [72, 77], Romance: [84, 79], Family: [81, 83] }],
    [101, 103, 'Best Friend', { Friendship: [75, 91] }],
    [101, 104, 'Sister/Brother', { Friendship: [54, 60], Family: [76, 73] }],
    [101, 105, 'Daughter/Father', { Friendship: [74, 82], Family: [95, 92] }],
    [101, 106, 'Client/Carpenter', { Friendship: [14, 27], Business: [40, 48] }],
    [101, 107, 'Friend', { Friendship: [22, 35] }],
    [101, 9, 'Acquaintance', { Friendship: [11, 8] }],
    [101, 10, 'Neighbour', { Friendship: [-6, -19] }],
    [102, 105, 'Daughter/Mother', { Friendship: [71, 78], Family: [94, 93] }],
    [102, 106, 'Friend', { Friendship: [49, 42] }],
    [102, 10, 'Rival', { Friendship: [9, -12], Business: [33, 15] }],
    [103, 107, 'Friend', { Friendship: [45, 40] }],
  ],
  // Gives a new empty record on each call, so a caller may fill it without changing what the next
  // one gets.
  chats: () => ({}),
};
