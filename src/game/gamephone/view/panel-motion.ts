import { motion, ZOOM_MS } from '../../../chrome/tween';
import { alone, game, panelRect } from '../state';
import { layout, posePanel } from './place';

/** As long as the game's own phone takes, so reduced motion does not shorten it. */
const SLIDE_PANEL_MS = 420;
const ZOOM_DEPTH = 0.1;

const panelMotion = motion();

/** Puts the panel at rest. The end step of the animation that ran is not called. */
export function stopPanelMotion(): void {
  panelMotion.stop();
  alone.sliding = false;
  posePanel({});
}

/** In from, or out to, the right edge of the screen; on the way out it fades. */
export function slidePanel(way: 'in' | 'out', done?: () => void): void {
  stopPanelMotion();
  alone.sliding = true;
  layout();
  const left = (panelRect() ?? game.rect)?.[0] ?? game.sw;
  const travel = Math.max(0, game.sw - left) * game.scale;
  const step = (progress: number) =>
    posePanel(
      way === 'in'
        ? { slideX: travel * (1 - progress) }
        : { slideX: travel * progress, opacity: 1 - progress },
    );
  panelMotion.start(SLIDE_PANEL_MS, step, () => {
    stopPanelMotion();
    layout();
    done?.();
  });
}

export function zoomPanelOut(done: () => void): void {
  stopPanelMotion();
  const step = (progress: number) => posePanel({ zoom: 1 - ZOOM_DEPTH * progress, opacity: 1 - progress });
  panelMotion.start(ZOOM_MS, step, () => {
    stopPanelMotion();
    done();
  });
}
