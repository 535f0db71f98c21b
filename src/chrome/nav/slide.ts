import { setHidden } from '../../core/basics/dom';
import { route, screens, sectionOf } from '../screens';
import { motion, SLIDE_MS } from '../tween';

export type Slide = 'push' | 'pop';

const UNDER_DRIFT_PERCENT = 28;
const UNDER_DIM = 0.4;
const SHEET_SHADOW = '-10px 0 24px rgba(0, 0, 0, 0.12)';
const AT_REST = { transform: '', opacity: '', zIndex: '', boxShadow: '', pointerEvents: '' };

const sliding = motion();

/** Ends any slide at once and leaves only the current screen, at rest. */
export function settle(): void {
  sliding.stop();
  for (const name of screens.keys()) {
    const section = sectionOf(name);
    if (!section) continue;
    Object.assign(section.style, AT_REST);
    setHidden(section, name !== route.screen);
  }
}

/** The upper screen is a sheet that comes in from the right on a push and leaves that way on a pop. */
export function slide(how: Slide, from: HTMLElement, to: HTMLElement): void {
  const [sheet, under] = how === 'push' ? [to, from] : [from, to];
  Object.assign(sheet.style, { zIndex: '2', boxShadow: SHEET_SHADOW });
  under.style.zIndex = '1';
  // What a tap opened on a screen that leaves would stay open where nobody sees it.
  from.style.pointerEvents = 'none';

  function pose(k: number): void {
    const covered = how === 'push' ? k : 1 - k;
    sheet.style.transform = `translateX(${((1 - covered) * 100).toFixed(2)}%)`;
    under.style.transform = `translateX(${(-UNDER_DRIFT_PERCENT * covered).toFixed(2)}%)`;
    under.style.opacity = String(1 - UNDER_DIM * covered);
  }
  sliding.start(SLIDE_MS, pose, settle);
}
