import { msSince } from '../../../core/basics/numbers';
import type { Widget } from '../../../core/commands/ui';
import { log } from '../../../core/log';
import { sharedCfg } from '../../../core/settings';
import { noteTiming } from '../diagnostics/readouts';
import { visitFound } from '../diagnostics/visit';
import { isRect, near } from '../rect';
import { game, measured } from '../state';
import { findWidgets } from '../window/game-ui';
import { type Measurement, measure } from '../window/grid';
import { savedSpot, saveSpot } from '../window/spot';

/** An unchanged screen is measured again at most this often. */
const MEASURE_MS = 1000;

let appsRead: { sig: string; apps: Widget[] | null } | null = null;
const saidOnce = new Set<string>();

/** For what the log needs to hear once in a run. */
export function sayOnce(line: string, data?: unknown): void {
  if (!saidOnce.has(line)) log.info('icon', line, data);
  saidOnce.add(line);
}

export function forgetApps(): void {
  appsRead = null;
}

/** Every app on the home screen, other mods' too. Only their rectangles are used. */
async function readAllIcons(sig: string): Promise<Widget[] | null> {
  if (appsRead?.sig === sig) return appsRead.apps;
  const widgets = await findWidgets({ name: 'BW_WBP', window: game.win, limit: 160 });
  const apps = widgets.filter(({ rect }) => isRect(rect));
  appsRead = { sig, apps: apps.length > 0 ? apps : null };
  return appsRead.apps;
}

function saySlot(free: Measurement['free'], widgetsRead: number | undefined): void {
  if (!free) sayOnce('the icons on the phone could not be read; the own tile uses the measured place');
  else if (!free.chosen) {
    sayOnce('the phone grid looks full; the own tile uses the measured place', { widgets_read: widgetsRead });
  } else {
    sayOnce('the own tile goes in the first free slot of the phone', {
      row: free.chosen.row,
      col: free.chosen.col,
      free_cells: free.cells.length,
      widgets_read: widgetsRead,
    });
  }
}

/** The phone stands still when it is where it was last time, or where it always comes to rest. */
function judgeSettling(): void {
  game.steady = near(game.rect, game.seen, 1) || near(game.rect, savedSpot()?.rect, 1);
  game.seen = game.rect;
  if (game.steady) return saveSpot();
  measured.at = 0;
  // Their places were read while they moved along with the phone.
  forgetApps();
}

export const measureDue = (sig: string): boolean =>
  sig !== measured.lastSig || msSince(measured.at) >= MEASURE_MS;

/** Finds the phone's places from its buttons: the dear way, for when the Lua half does not say. */
export async function measurePhone(sig: string): Promise<void> {
  const askedAt = Date.now();
  const [buttons, apps] = await Promise.all([
    findWidgets({ name: 'BW_Button', window: game.win, limit: 80 }),
    readAllIcons(sig),
  ]);
  noteTiming('find', Date.now() - askedAt);
  const { found, free } = measure({ buttons, apps, sw: game.sw, iconShift: sharedCfg().iconShift });
  Object.assign(game, found);
  Object.assign(measured, { at: Date.now(), lastSig: sig, homeSig: found.home ? sig : null });
  visitFound('measure');
  if (!found.home) return;
  game.homeAt = Date.now();
  saySlot(free, apps?.length);
  judgeSettling();
}
