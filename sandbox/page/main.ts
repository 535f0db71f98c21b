import { openDisk } from '../game/disk';
import { execute } from '../game/execute';
import { createGame, showToast } from '../game/game';
import { createLevers } from '../game/levers';
import { runGame } from '../game/run';
import type { Sandbox } from '../globals';
import { makerLevers, servedAt } from '../maker/hosts';
import { installCompanion } from './companion';
import { addSection, installDrawer } from './drawer/drawer';
import { installEscape } from './escape';
import { installHud } from './hud';
import { installOverlays } from './overlays';
import { installPhone } from './phone/phone';
import { servePortraits } from './portraits';
import { installStage, loadApp } from './stage';
import { installPersonCard } from './town/person-card';
import { installTown } from './town/town';
import { installWelcome } from './welcome';

const PARTS = [
  installStage,
  installTown,
  installPersonCard,
  installHud,
  installPhone,
  installOverlays,
  installDrawer,
  installCompanion,
  installWelcome,
  installEscape,
];

function reset(): void {
  // The apps go first, or they would write their last words into the emptied storage.
  for (const frame of document.querySelectorAll('iframe')) frame.remove();
  localStorage.clear();
  makerLevers(location.origin)
    .reset()
    .finally(() => location.reload());
}

function sayStorageIsFull(): void {
  const message =
    "This browser's storage is full. Until it has room, a reload loses what happens from now on.";
  showToast(game, { message, lifetime: 15 });
}

const game = createGame(openDisk(localStorage, sayStorageIsFull));
// The brain adds its own levers once the app's frame has loaded.
globalThis.sandbox = { ...createLevers(game), reset } as Sandbox;
globalThis.gamePage = { game, execute: (command, params) => execute(game, command, params), addSection };

// Without pictures the app shows its shapes, and without the real clipboard the game's own still has the text.
const showPortraits = (): void => void servePortraits(game.world.save).catch(() => {});
game.signals.stateLoaded.on(showPortraits);
// A copied page of the maker's is pasted as the address at which the sandbox serves it.
game.signals.copied.on(
  (text) => void navigator.clipboard?.writeText(servedAt(text, location.origin)).catch(() => {}),
);

for (const install of PARTS) install(game);
runGame(game);
showPortraits();
game.signals.changed.emit();
globalThis.beforeApp?.(sandbox);
loadApp();
