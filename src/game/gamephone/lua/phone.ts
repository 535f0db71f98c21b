import { askFeed } from '../../live-feed';
import { near } from '../rect';
import { game, leaveHome } from '../state';
import { saveSpot } from '../window/spot';
import { isFresh, type LuaReport, parseReport, placesIn, whyUnused } from './report';
import { LUA_LINKED, readLua } from './store';

const SAME_PLACE_PX = 2;

export const lua = {
  report: null as LuaReport | null,
  /** New ticks seen. Only a moving tick proves that the Lua half runs: a file of an earlier game never changes. */
  changes: 0,
};

const reading = { asking: false, previous: null as LuaReport | null, stayedPut: false };

function takeLine(line: string): void {
  const report = parseReport(line, Date.now());
  if (!report || report.tick === lua.report?.tick) return;
  if (lua.report) lua.changes++;
  lua.report = report;
}

const reportLine = async (): Promise<string> => (await askFeed((feed) => feed.phone())) ?? readLua('phone');

/** Never rejects: after a failed read the last report simply ages. */
export async function readLuaPhone(): Promise<void> {
  if (!LUA_LINKED || reading.asking) return;
  reading.asking = true;
  const line = await reportLine().catch(() => '');
  reading.asking = false;
  takeLine(line);
}

export const luaFresh = (): boolean => lua.report !== null && isFresh(lua.report, game.sw, Date.now());

/** Why the Lua half's numbers are not used now; empty while they are. */
export const luaWhy = (): string => whyUnused(lua.report, game.sw, Date.now());

/** The report, while it is fresh and says that the phone is out. */
export const usableReport = (): LuaReport | null => (luaWhy() ? null : lua.report);

/** The report as log data. */
export function luaBrief() {
  if (!lua.report) return 'none';
  const { open, home, steady, icon, screen, taps, at } = lua.report;
  return { open, home, steady, icon: icon.join(), screen: screen.join(), taps, age_ms: Date.now() - at };
}

/** A phone on a half pixel rounds differently in every report, and the Lua half would never call it settled. */
function stayedPut(report: LuaReport): boolean {
  const { previous } = reading;
  if (previous?.tick !== report.tick) {
    reading.stayedPut =
      near(previous?.icon, report.icon, SAME_PLACE_PX) &&
      near(previous?.screen, report.screen, SAME_PLACE_PX);
    reading.previous = report;
  }
  return reading.stayedPut;
}

/** Takes the phone's places from the report instead of measuring them. */
export function useLuaPhone(report: LuaReport): void {
  if (!report.home) {
    leaveHome();
    return;
  }
  const steady = stayedPut(report) || report.steady;
  Object.assign(game, placesIn(report), { home: true, homeAt: Date.now(), steady, seen: report.screen });
  if (steady) saveSpot();
}
