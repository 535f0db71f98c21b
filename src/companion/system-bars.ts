/** Keeps the page clear of the status bar and the navigation bar, and paints the strips behind them. */
import { DARK_SKY, darkOn } from '../chrome/theme/wallpaper';
import { $, isHidden } from '../core/basics/dom';
import { publish } from '../core/services';
import { appBridge, onAppEvent, quietly, speech } from './native';

const MEASURE_AGAIN_MS = 300;
/** The native window settles some time after the start, and after a resume. */
const INSETS_AGAIN_MS = [400, 1500, 4000];
const INSETS_AFTER_RESUME_MS = 150;

declare module '../core/services' {
  interface Services {
    HalcyraFixBars: typeof fixBars;
    HalcyraSyncBars: typeof syncBars;
  }
}

const bars = {
  tallest: 0,
  /** The theme that was last painted on them; null makes the next paint happen. */
  dark: null as boolean | null,
};

function setPixels(variable: string, pixels: number): void {
  document.documentElement.style.setProperty(variable, `${Math.round(Math.max(0, pixels))}px`);
}

/** It only grows, so that a keyboard cuts the backgrounds off and does not squeeze them. */
function measureHeight(): void {
  bars.tallest = Math.max(bars.tallest, innerHeight);
  setPixels('--hc-h', bars.tallest);
}

/** The page leaves only the room that the native window has not left already. */
async function fixBars(): Promise<void> {
  const insets = await quietly(() => speech('getInsets')?.getInsets());
  if (typeof insets?.barTop !== 'number') return;
  setPixels('--hc-top', insets.barTop - (insets.top || 0));
  setPixels('--hc-bottom', (insets.barBottom || 0) - Math.max(0, insets.gapBottom || 0));
}

export function followInsets(): void {
  measureHeight();
  addEventListener('resize', measureHeight);
  setTimeout(measureHeight, MEASURE_AGAIN_MS);

  publish('HalcyraFixBars', fixBars);
  void fixBars();
  for (const ms of INSETS_AGAIN_MS) setTimeout(fixBars, ms);
  addEventListener('resize', fixBars);
  window.visualViewport?.addEventListener('resize', fixBars);
  onAppEvent('resume', () => setTimeout(fixBars, INSETS_AFTER_RESUME_MS));
}

/** The lock screen paints the strips with its own wallpaper for as long as it shows. */
async function syncBars(force: boolean): Promise<void> {
  const dark = darkOn();
  if (!isHidden($('lock')) || (!force && dark === bars.dark)) return;
  bars.dark = dark;
  const platform = appBridge('setBarStyle');
  if (platform) await quietly(() => platform.setBarStyle({ style: dark ? 'DARK' : 'LIGHT' }));
  await quietly(() => speech('setBackdrop')?.setBackdrop({ colors: dark ? DARK_SKY : [], ms: 0 }));
}

function onClassChange(element: Element, changed: () => unknown): void {
  new MutationObserver(changed).observe(element, { attributes: true, attributeFilter: ['class'] });
}

export function followTheme(): void {
  publish('HalcyraSyncBars', syncBars);
  onClassChange(document.documentElement, () => syncBars(false));
  onClassChange($('lock'), () => {
    bars.dark = null;
    void syncBars(true);
  });
  void syncBars(true);
  onAppEvent('resume', () => syncBars(true));
}
