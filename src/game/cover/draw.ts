import { fillLockTop } from '../../chrome/sheet/clock-line';
import { darkOn } from '../../chrome/theme/wallpaper';
import { keepMoving } from '../../chrome/tween';
import { $, setText } from '../../core/basics/dom';
import { errorText } from '../../core/basics/text';
import type { BootBrain } from '../../core/brain/mod/boot';
import { log } from '../../core/log';
import { knownOwnerName, session } from '../../core/session';
import { monogram, ownerPortrait, showPortrait } from '../../world/portraits/face';

const TURN_MS = 1800;

/** The portrait on the face; null when it must be put on anew, whatever it is. */
let portrait: string | null = null;

export function forgetPortrait(): void {
  portrait = null;
}

function drawOwner(): void {
  const name = session.ownerId ? knownOwnerName() : '';
  setText($('boot-name'), name || 'NIMBLA');
  $('boot-name').classList.toggle('boot-brand', !name);
  setText($('boot-mono'), monogram(name));
  const address = name && ownerPortrait();
  if (address === portrait) return;
  portrait = address;
  showPortrait($<HTMLImageElement>('boot-photo'), address);
}

/** Never throws: a cover that could not be drawn stays up. */
export function drawCover(registry: BootBrain, long: boolean): void {
  try {
    fillLockTop();
    drawOwner();
    registry.draw($('boot-notes'), { long, dark: darkOn() });
    for (const mark of $('boot-notes').querySelectorAll<HTMLElement>('.boot-row.going .boot-mark img'))
      keepMoving(mark, TURN_MS, (style, k) => {
        // The brain may keep the picture when the step has ended.
        style.transform = mark.closest('.going') ? `rotate(${360 * k}deg)` : '';
      });
    $('boot-hint').classList.toggle('unlit', !long);
  } catch (error) {
    log.warn('start', 'the start-up cover could not be drawn', { error: errorText(error) });
  }
}
