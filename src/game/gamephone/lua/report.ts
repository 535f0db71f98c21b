import { msSince } from '../../../core/basics/numbers';
import { type Rect, rightOf } from '../rect';
import { slotInBox, usualCloseButton } from '../window/grid';

/** The Lua half paces its reports by frames, so on a slow game they come seconds apart. */
export const LUA_FRESH_MS = 4000;
/** A phone that reaches further past the window's edge is given in other units. */
const EDGE_SLACK = 1.05;
const FIELDS = 13;

/** What the mod's Lua half says of the game's phone. */
export interface LuaReport {
  /** When this tick was first seen: a report that stops moving ages although it is still read. */
  at: number;
  tick: number;
  open: boolean;
  home: boolean;
  steady: boolean;
  icon: Rect;
  screen: Rect;
  /** Taps on its icon since the Lua half started. */
  taps: number;
}

/** Reads "open,home,icon ×4,screen ×4,steady,taps,tick"; null for anything else. */
export function parseReport(line: string, now: number): LuaReport | null {
  const numbers = line.split(',').map(Number);
  if (numbers.length < FIELDS || !numbers.every(Number.isFinite)) return null;
  const field = (i: number) => numbers[i] ?? 0;
  const rect = (i: number): Rect => [field(i), field(i + 1), field(i + 2), field(i + 3)];
  return {
    at: now,
    open: field(0) === 1,
    home: field(1) === 1,
    icon: rect(2),
    screen: rect(6),
    steady: field(10) === 1,
    taps: field(11),
    tick: field(12),
  };
}

function flawOf({ icon, screen }: LuaReport, sw: number): string {
  if (icon[2] <= 0) return 'the icon has no size';
  if (screen[2] <= 0) return 'the phone screen has no size';
  const right = rightOf(screen);
  return right > EDGE_SLACK * sw ? `the phone runs past the window edge (${right} > ${sw})` : '';
}

export const isFresh = (report: LuaReport, sw: number, now: number): boolean =>
  msSince(report.at, now) < LUA_FRESH_MS && !flawOf(report, sw);

/** Why the phone cannot be followed by this report; empty when it can. */
export function whyUnused(report: LuaReport | null, sw: number, now: number): string {
  if (!report) return 'no report from the Lua half yet';
  const age = msSince(report.at, now);
  if (age >= LUA_FRESH_MS) return `the Lua report is ${Math.round(age / 1000)} s old`;
  // Asked before the sizes: a phone that slides away is past the edge too, which says less.
  return report.open ? flawOf(report, sw) : 'the Lua half says the phone is put away';
}

/** The same places that measuring the phone would give. */
export function placesIn({ icon, screen }: LuaReport) {
  const size = icon[3];
  return {
    native: icon,
    size,
    slot: slotInBox(icon, size),
    rect: screen,
    xRect: usualCloseButton(screen, size),
  };
}
