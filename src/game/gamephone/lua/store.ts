import { call } from '../../../core/command';
import type { Answer } from '../../../core/commands';
import { host, IN_GAME } from '../../../core/host-env';
import { unlessFailed } from '../answers';

export const OWN_MOD = 'Halcyra_5C2E91A4';

/** Only in the game is there a Lua half. It and the page meet nowhere but in the mod's settings store. */
export const LUA_LINKED = IN_GAME;

type OutKey = 'phone' | 'session' | 'badge';

export const modId = (): string => host.wf?.MOD_ID || OWN_MOD;

/** Null when the read failed. */
export const askLua = async (key: OutKey, mod = modId()): Promise<Answer<'uimod.cfg_load'>> =>
  unlessFailed(await call('uimod.cfg_load', { mod_id: mod, section: 'lua_out', key }));

/** Empty when the read failed. */
export const readLua = async (key: OutKey, mod?: string): Promise<string> =>
  String((await askLua(key, mod))?.value ?? '');

/** Nobody waits for the write, and a lost one is not repeated. */
export function tellLua(key: 'ready' | 'unread' | 'hide', value: string): void {
  if (LUA_LINKED) void call('uimod.cfg_save', { mod_id: modId(), section: 'lua_in', key, value });
}
