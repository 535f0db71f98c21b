import { render } from '../../chrome/screens';
import { services } from '../../core/services';
import { lockPortrait } from '../../screens/lock';
import { reloadCard } from '../../screens/open-profile';

const PORTRAIT_DIR = 'pics/p2/portraits/';

// The view remembers an image that failed to load, so every copy of the portraits gets new addresses.
const stamps = { copied: 0, grownUp: {} as Record<string, number> };

/** When the game's portraits were last copied into the app's folder; 0 when never. */
export const portraitStamp = (): number => stamps.copied;

export function portraitsCopied(): void {
  stamps.copied = Date.now();
  render();
  reloadCard();
  lockPortrait();
  services.HalcyraChat?.refreshHead?.();
}

export function outdatePortrait(id: string): void {
  stamps.copied = Date.now();
  stamps.grownUp[id] = stamps.copied;
}

export function portraitAddresses(id: string): string[] {
  if (!stamps.copied) return [];
  const version = [stamps.copied, stamps.grownUp[id]].filter(Boolean).join('-');
  return [`${PORTRAIT_DIR}${id}.png?v=${version}`];
}
