import { asText } from '../../../core/basics/text';
import { devOn, SHIPPING } from '../../../core/build';
import { call } from '../../../core/command';
import { device } from '../../../core/host-env';
import { log } from '../../../core/log';
import { session } from '../../../core/session';
import { lua } from '../lua/phone';
import { LUA_LINKED, OWN_MOD, readLua } from '../lua/store';
import type { WindowList } from '../window/windows';
import { appRunningMs, iconState, iconStatusText } from './icon-status';
import { mountedMods, ownModId } from './mod-list';

const LUA_SELF_MOUNT: boolean = false;
const SELF_WAIT_MS = 45_000;
/** From then on the self-mount no longer waits for the phone to have been out. */
const SELF_LATE_MS = 90_000;
const CHECK_AGAIN_MS = 15_000;

type Say = (text: string) => void;

let selfMountDone = false;

/** The signs of life of the Lua half, as they stand now. */
const luaMark = async () => ({ ticks: lua.changes, tag: await readLua('session', OWN_MOD) });

/** The one place that asks the game to remount Lua, and only ever this mod's own. */
async function remountOwn(tag: 'remount' | 'self-mount', say: Say): Promise<boolean> {
  const mountId = ownModId((await mountedMods()) ?? []);
  if (!mountId) {
    say("Could not find Nimbla's own mod id in the game's list, so nothing was done.");
    return false;
  }
  const before = await luaMark();
  const answer = asText(
    (await call('luamod.remount', { mod_id: mountId })) ?? 'no answer (the command failed; see the log)',
  );
  log.info('lua', `${tag} asked | ${answer.slice(0, 300)}`);
  say(`The game answered: ${answer.slice(0, 160)}. Checking again in 15 s.`);
  setTimeout(async () => {
    const after = await luaMark();
    const reported = after.ticks > before.ticks || (after.tag !== '' && after.tag !== before.tag);
    log.info('lua', `${tag} result | ${reported ? 'reported' : 'still not reporting'}`);
    say(`15 s later: the Lua half ${reported ? 'reported' : 'has not reported'} (${iconStatusText()}).`);
  }, CHECK_AGAIN_MS);
  return true;
}

/** The developer's row; `say` writes the developer page's note line. */
export const devRemount = async (say: Say): Promise<boolean> => devOn() && remountOwn('remount', say);

const selfMountOn = (): boolean => LUA_SELF_MOUNT || (!SHIPPING && device.get('hc_self_mount') === '1');

/** Remounts a Lua half that never reported: once in a run, whatever comes of it. */
export function selfMountCheck(list: WindowList): void {
  if (selfMountDone || !LUA_LINKED || !selfMountOn() || lua.changes > 0) return;
  const inPlay = session.ownerId !== null && !list.blocking?.blocked;
  const wait = iconState() === 'own' ? SELF_WAIT_MS : SELF_LATE_MS;
  if (!inPlay || appRunningMs() < wait) return;
  selfMountDone = true;
  void remountOwn('self-mount', () => {});
}
