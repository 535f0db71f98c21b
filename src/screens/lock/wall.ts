import { LOCK_FADE_MS } from '../../chrome/sheet';
import { paintStrips, paintWall, randomWallpaper, type Wallpaper } from '../../chrome/theme/wallpaper';
import { motion } from '../../chrome/tween';
import { $ } from '../../core/basics/dom';

const CROSS_FADE_MS = 2 * LOCK_FADE_MS;

const crossFading = motion();
let current: Wallpaper | undefined;

function fadeLayer(k: number): void {
  $('lock-wall').style.opacity = String(k);
}

function paintLock(): void {
  crossFading.stop();
  if (current !== undefined) paintWall($('lock'), current);
  fadeLayer(0);
}

/** Every Zoi's phone has another wallpaper than the one before. On a lock that is up it fades in. */
export function pickWallpaper(crossFade: boolean): void {
  if (crossFading.running()) paintLock();
  current = randomWallpaper(current);
  void paintStrips(current, crossFade ? CROSS_FADE_MS : LOCK_FADE_MS);
  if (crossFade) {
    paintWall($('lock-wall'), current);
    crossFading.start(CROSS_FADE_MS, fadeLayer, paintLock);
  } else paintLock();
}
