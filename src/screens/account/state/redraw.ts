import { route, type ScreenName } from '../../../chrome/screens';
import { guarded } from '../../../core/async';
import { view } from '../../../core/view';

const redraw = { due: false, draw() {} };

/** Has everything that shows the account drawn again, once, when the changes of this turn are all made. */
export function drawLinkRows(): void {
  if (redraw.due) return;
  redraw.due = true;
  void Promise.resolve().then(() => {
    redraw.due = false;
    guarded('link', 'drawing the account', redraw.draw);
  });
}

export function drawAccountWith(draw: () => void): void {
  redraw.draw = draw;
}

export const inSight = (...names: ScreenName[]): boolean => view.panelOpen && names.includes(route.screen);
