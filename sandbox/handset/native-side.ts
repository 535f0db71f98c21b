/** Runs in the companion app's page before the app does, as the native side of a real phone would. */
import { carryMakerHosts } from '../maker/hosts';
import { relayAt } from '../relay/frames';
import type { Handset } from './handset';
import { ownStorage } from './storage';

function followFront({ state, changed }: Handset): void {
  let hidden = false;
  Object.defineProperties(document, {
    hidden: { get: () => state.app !== 'front' },
    visibilityState: { get: () => (state.app === 'front' ? 'visible' : 'hidden') },
  });
  changed.on(() => {
    const killed = state.app === 'closed' || !document.defaultView;
    if (killed || hidden === (state.app !== 'front')) return;
    hidden = !hidden;
    document.dispatchEvent(new Event('visibilitychange'));
  });
}

Object.defineProperty(window, 'localStorage', { value: ownStorage(localStorage) });
Object.assign(window, { HalcyraRelayConfig: { url: relayAt(location.origin) } });
carryMakerHosts();

// Opened by itself, outside a handset, the app is in a desktop browser: it has no plugins.
const around = (window.parent as Window & { handset?: Handset }).handset;
if (around) {
  Object.assign(window, { NativeBridge: around.nativeBridge() });
  followFront(around);
}
