import { msSince } from '../../../core/basics/numbers';
import type { View } from '../../../core/view';
import type { LuaReport } from '../lua/report';
import { grown, holds, type Point, type Rect, scaled } from '../rect';
import type { Tracking } from '../state';

const COVER_RECENT_MS = 1500;
const HOME_RECENT_MS = 2500;
const OPENED_RECENT_MS = 3500;

// How far beside the icon a press may land: view pixels round the tile, screen pixels round the Lua icon.
const ON_ICON_PAD = 6;
const COMING_BACK_PAD = 14;
const EARLY_PAD = 10;

/** A press anywhere in the view, and how things stood. */
export interface Press extends Tracking {
  /** In view pixels, as `tile` is. */
  point: Point;
  mode: View['mode'];
  blocked: boolean;
  /** Where the tile is, or was last. */
  tile: Rect | null;
  report: LuaReport | null;
  /** The report is fresh and says that the phone is out. */
  reportUsable: boolean;
  tapWaiting: boolean;
  /** When a press last opened the panel past a covering window. */
  pastCoverAt: number;
}

const onTile = ({ tile, point }: Press, pad: number): boolean =>
  tile !== null && holds(grown(tile, pad), point);

const onLuaIcon = ({ report, point, game }: Press, pad: number): boolean =>
  report !== null && report.icon[2] > 0 && holds(scaled(grown(report.icon, pad), game.scale), point);

export const onIcon = (press: Press): boolean => onTile(press, ON_ICON_PAD) || onLuaIcon(press, ON_ICON_PAD);

const luaShowsIcon = ({ reportUsable, report, alone }: Press): boolean =>
  reportUsable && report?.home === true && !alone.state;

function pastCover(press: Press): boolean {
  const { now, game, pastCoverAt } = press;
  const covered =
    msSince(game.coveredAt, now) < COVER_RECENT_MS && msSince(pastCoverAt, now) > COVER_RECENT_MS;
  return covered && luaShowsIcon(press) && onLuaIcon(press, ON_ICON_PAD);
}

function iconComingBack(press: Press): boolean {
  const { now, game, mode } = press;
  const homeNear =
    game.home || msSince(game.homeAt, now) < HOME_RECENT_MS || msSince(game.openedAt, now) < OPENED_RECENT_MS;
  return mode === 'none' && game.open && homeNear && onTile(press, COMING_BACK_PAD);
}

const aheadOfTheApp = (press: Press): boolean =>
  press.mode === 'none' && !press.tapWaiting && luaShowsIcon(press) && onLuaIcon(press, EARLY_PAD);

const RESCUES = [
  ['open past the cover', pastCover],
  ['wait for the icon', iconComingBack],
  ['look now', aheadOfTheApp],
] as const;

export type Rescue = (typeof RESCUES)[number][0];

/** What to do about a press that was meant for the icon while no tile is there to take it. */
export function rescueFor(press: Press): Rescue | null {
  if (press.panelOpen || press.blocked) return null;
  return RESCUES.find(([, applies]) => applies(press))?.[0] ?? null;
}
