import { type Game, worldChanged } from './game';
import { LUA_STEP_MS, startLua, stepLua } from './lua-half';
import { promoteWhenDue } from './promotion';

/** Slow enough that a first visit ends before the town goes to bed. */
const GAME_MINUTE_MS = 4000;

function passMinute(game: Game): void {
  if (game.paused || game.clockHeld || game.screen) return;
  game.world.minute += 1;
  worldChanged(game);
  promoteWhenDue(game);
}

/** Sets going what happens by itself: the clock and the Lua half. */
export function runGame(game: Game): void {
  startLua(game);
  setInterval(() => passMinute(game), GAME_MINUTE_MS);
  setInterval(() => stepLua(game), LUA_STEP_MS);
}
