/*
 * Checks which rescue, if any, rescueFor picks for a press. Each base press is spread from the one
 * before it, and a table row overrides at most one field, so a changed answer points to a single
 * condition.
 */
import { expect, it } from 'vitest';
import { parseReport } from '../lua/report';
import { alone, game } from '../state';
import { type Press, type Rescue, rescueFor } from './press-rules';

const NOW = 100_000;

const onTile: Press = {
  game: { ...game, open: true, openedAt: NOW - 200 },
  alone,
  panelOpen: false,
  now: NOW,
  point: [1740, 540],
  mode: 'none',
  blocked: false,
  tile: [1732, 528, 56, 81],
  report: null,
  reportUsable: false,
  tapWaiting: false,
  pastCoverAt: 0,
};

/**
 * At scale 0.5 the report's 3464, 1056 comes to 1732, 528, the corner the tile had, so the same
 * point still hits.
 */
const onLuaIcon: Press = {
  ...onTile,
  game: { ...game, scale: 0.5 },
  tile: null,
  report: parseReport('1,1,3464,1056,128,112,2928,316,704,1520,1,0,7', NOW),
  reportUsable: true,
};
/**
 * The waiting tap rules out 'look now', so the answer is null whenever the cover rule declines.
 */
const underCover: Press = {
  ...onLuaIcon,
  game: { ...onLuaIcon.game, coveredAt: NOW - 100 },
  tapWaiting: true,
};

// A pad of 14 moves the tile's left edge from 1732 to 1718, which still hits; 1717 misses. An
// opening past the cover exactly 1500 ms ago is still too recent.
it.each<[string, Press, Rescue | null]>([
  ['14 px beside the tile to come', { ...onTile, point: [1718, 540] }, 'wait for the icon'],
  ['15 px beside it', { ...onTile, point: [1717, 540] }, null],
  ['on the tile that shows', { ...onTile, mode: 'tile' }, null],
  ['there long after the phone came out', { ...onTile, game: { ...game, open: true } }, null],
  ['there under a blocking screen', { ...onTile, blocked: true }, null],
  ['on the Lua icon before the app has seen the phone', onLuaIcon, 'look now'],
  ['on the icon of a stale report', { ...onLuaIcon, reportUsable: false }, null],
  ['on the Lua icon under a window', underCover, 'open past the cover'],
  ['there again at once', { ...underCover, pastCoverAt: NOW - 1500 }, null],
  ['elsewhere on that window', { ...underCover, point: [1600, 540] }, null],
])('a press %s', (_, press, rescue) => {
  expect(rescueFor(press)).toBe(rescue);
});
