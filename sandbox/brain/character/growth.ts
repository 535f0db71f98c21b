import type { Growth, VoiceBrain } from '../../../src/core/brain/voice';
import { acquaintances, type Zoi } from '../../world/world';
import { town, zoiOf } from '../surroundings';

type Tie = ReturnType<typeof acquaintances>[number];

const CLOSE_FRIENDSHIP = 60;
const SOUR_FRIENDSHIP = -10;

/** A quirk, its cause, the tie that brings it on, and what it is like. */
const QUIRKS: [q: string, m: string, fits: (tie: Tie) => boolean, line: (other: Zoi) => string][] = [
  [
    'nostalgic',
    'Family_FamilyDeath',
    ({ zoi, tie }) => Boolean(zoi.dead) && tie.values.Family > 0,
    ({ first }) => `brings up ${first} at odd moments`,
  ],
  [
    'more_careful',
    'Life_FriendDeath',
    ({ zoi, tie }) => Boolean(zoi.dead) && tie.values.Family === 0,
    ({ first }) => `checks in on people more often, with ${first} gone`,
  ],
  [
    'on_guard',
    'Bond_Drop',
    ({ tie }) => tie.values.Friendship <= SOUR_FRIENDSHIP,
    ({ first }) => `changes the subject when ${first} comes up`,
  ],
  [
    'more_open',
    'Weak_High',
    ({ zoi, tie }) => !zoi.dead && tie.values.Family === 0 && tie.values.Friendship >= CLOSE_FRIENDSHIP,
    ({ first }) => `shares more than they used to, most of all with ${first}`,
  ],
];

/** It follows from the town as it stands, so a death or a quarrel shows on the card at once. */
function grown(id: string): (Growth & { line: string })[] {
  const ties = zoiOf(id) ? acquaintances(town(), Number(id)) : [];
  return QUIRKS.flatMap(([q, m, fits, line]) => {
    const other = ties.find(fits)?.zoi;
    return other ? [{ q, m, s: 1, line: `Lately: ${line(other)}.` }] : [];
  });
}

export const growth = {
  growthOf: grown,
  growthLines: (id) => grown(id).map(({ line }) => line),
} satisfies VoiceBrain;
