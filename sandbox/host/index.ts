import type { Host } from '../../src/core/host-env';
import type { Game } from '../game/game';
import { carryMakerHosts } from '../maker/hosts';
import { installFocusScript } from './focus-script';
import { gamePage } from './game-page';
import { installModHost } from './mod-host';

const LULL_MS = 100;
const LULL_LOOKS = 20;

/** A load throws out the commands that are waiting, so the save's data arrives in the first lull of the start. */
async function lull({ sent }: Game): Promise<void> {
  for (let look = 0; look < LULL_LOOKS; look++) {
    const before = sent.length;
    await new Promise((passed) => setTimeout(passed, LULL_MS));
    if (sent.length === before) return;
  }
}

const element = (id: string): HTMLElement => document.getElementById(id) ?? document.body;

// Opened by itself, outside the game's page, the app is a plain preview.
if (gamePage()) {
  const scope = globalThis as Host;
  const { game, execute } = gamePage();
  const elements = { root: element('app-root'), content: element('content') };
  const deliverState = installModHost(scope, game, execute, elements);
  installFocusScript(scope);
  carryMakerHosts();
  document.addEventListener('DOMContentLoaded', () => lull(game).then(deliverState));
}
