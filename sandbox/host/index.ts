import type { Host } from '../../src/core/host-env';
import { installFocusScript } from './focus-script';
import { gamePage } from './game-page';
import { installModHost } from './mod-host';

const STATE_ARRIVES_MS = 100;

const element = (id: string): HTMLElement => document.getElementById(id) ?? document.body;

// Opened by itself, outside the game's page, the app is a plain preview.
if (gamePage()) {
  const scope = globalThis as Host;
  const { game, execute } = gamePage();
  const elements = { root: element('app-root'), content: element('content') };
  const deliverState = installModHost(scope, game, execute, elements);
  installFocusScript(scope);
  document.addEventListener('DOMContentLoaded', () => setTimeout(deliverState, STATE_ARRIVES_MS));
}
