import { SAVES } from '../world/saves';
import type { Game } from './game';
import { FREE_SLOT, isOnScreen, isSliding, PHONE_AREA, placed } from './smartphone';

/** The mod's Lua script, played by the game. It meets the page only in the settings store. */
export const LUA_STEP_MS = 200;

/** Every start has a new session tag and counts taps from nothing. */
export function startLua(game: Game): void {
  game.lua = { ...game.lua, running: true, session: Math.random().toString(36).slice(2, 10), taps: 0 };
  game.settings.set('lua_out', 'session', game.lua.session);
  game.settings.set('lua_out', 'badge', 'ok');
}

/** Its last report stays behind, with a tick that no longer moves. */
export function stopLua(game: Game): void {
  game.lua.running = false;
  game.settings.set('lua_out', 'badge', 'off');
}

/** The icon that it puts into the phone's free slot. */
export function luaIcon({ lua, settings }: Game): { shown: boolean; loading: boolean; unread: boolean } {
  return {
    shown: lua.running && settings.get('lua_in', 'hide') !== '1',
    loading: settings.get('lua_in', 'ready') !== lua.session,
    unread: Number(settings.get('lua_in', 'unread')) > 0,
  };
}

function reportPhone({ lua, phone, settings }: Game): void {
  const open = isOnScreen(phone);
  const saidOpen = settings.get('lua_out', 'phone')?.startsWith('1');
  if (!open && !saidOpen) return;
  lua.tick += 1;
  const rects = [...placed(phone, FREE_SLOT), ...placed(phone, PHONE_AREA)];
  const report = [open, open && !phone.app, ...rects, open && !isSliding(phone), lua.taps, lua.tick];
  settings.set('lua_out', 'phone', report.map(Number).join(','));
}

const hex = (text: string): string =>
  Array.from(new TextEncoder().encode(text), (byte) => byte.toString(16).padStart(2, '0')).join('');

/** It only gets to this while somebody is played and time runs. */
function nameTheSave({ settings, world, paused }: Game): void {
  const tag = settings.get('lua_in', 'savefile');
  if (!tag || paused || world.played === null) return;
  settings.set('lua_out', 'savefile', `${tag}|${hex(SAVES[world.save].slot)}`);
}

export function stepLua(game: Game): void {
  if (!game.lua.running) return;
  reportPhone(game);
  nameTheSave(game);
}
