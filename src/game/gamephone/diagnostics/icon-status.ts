import { msSince } from '../../../core/basics/numbers';
import { log } from '../../../core/log';
import { session } from '../../../core/session';
import { lua } from '../lua/phone';
import { LUA_FRESH_MS } from '../lua/report';
import { LUA_LINKED } from '../lua/store';
import { game } from '../state';
import { mountedMods, ownModId } from './mod-list';

const APP_START = Date.now();

/** How long after the phone first came out a silent Lua half counts as missing, and is logged as such. */
const SILENT_MS = 5000;
const NEVER_MS = 20_000;

const STATUS_TEXT = {
  native: 'Native (Lua running)',
  own: "Nimbla's own tile (Lua not reporting)",
  unknown: 'Not checked yet',
};

let neverSaid = false;

export const appRunningMs = (): number => Date.now() - APP_START;
const appSeconds = (): number => Math.round(appRunningMs() / 1000);
const sincePhoneFirstOut = (): number => (game.firstOpenedAt ? Date.now() - game.firstOpenedAt : 0);

/** Which icon the player has: the Lua half's, or the page's own tile. */
export function iconState(): keyof typeof STATUS_TEXT {
  if (lua.changes > 0 && lua.report) {
    // The Lua half writes only while the phone is out.
    return !game.open || msSince(lua.report.at) < LUA_FRESH_MS ? 'native' : 'own';
  }
  return sincePhoneFirstOut() > SILENT_MS ? 'own' : 'unknown';
}

/** For Troubleshooting. */
export const iconStatusText = (): string => STATUS_TEXT[iconState()];

/** The first line of a copied log. */
export function iconStatusLine(): string {
  const silence = lua.changes > 0 ? 'stopped reporting' : 'has not reported since the game started';
  const words = {
    native: 'native (Lua running)',
    own: `Nimbla's own tile; the Lua half ${silence}`,
    unknown: 'not checked yet (the phone has not been opened this session)',
  };
  return `Phone icon: ${words[iconState()]} (app running ${appSeconds()} s)`;
}

/** Says once, with what might explain it, that the Lua half has never been heard from. */
export async function neverReportedCheck(): Promise<void> {
  if (neverSaid || !LUA_LINKED || lua.changes > 0 || sincePhoneFirstOut() < NEVER_MS) return;
  neverSaid = true;
  const mods = await mountedMods();
  log.info('icon', 'the Lua half never reported', {
    app_secs: appSeconds(),
    phone_opened: true,
    zoi_switches: session.zoiSwitches,
    mounted_ui_mods: mods?.length ?? 'not available (the game did not list them)',
    own_mount: mods ? ownModId(mods) || 'not in the list' : 'unknown',
  });
}
