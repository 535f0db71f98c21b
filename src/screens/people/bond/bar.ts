import { icon } from '../../../chatkit/thread/icon';
import { button, setDisabled } from '../../../chrome/kit/buttons';
import { drawMeter, meter } from '../../../chrome/kit/marks';
import { box, classes } from '../../../chrome/kit/page';
import { el } from '../../../core/dom';
import { BOND_STEP, onScale, type RelRow } from './tiers';

const NEGATIVE = '#e5484d';

export interface Steps {
  locked: boolean;
  /** Gets the value one step up or down. */
  onStep(value: number): void;
}

function stepButtons({ k }: RelRow, value: number, { locked, onStep }: Steps): HTMLElement[] {
  return [-BOND_STEP, BOND_STEP].map((by) => {
    const control = button(by < 0 ? '\u2212' : '+', () => onStep(onScale(value + by)), 'quiet');
    control.classList.add('rel-step');
    control.setAttribute('aria-label', `${by < 0 ? 'Less' : 'More'} ${k}`);
    setDisabled(control, locked);
    return control;
  });
}

/** A kind's row: its word, and a bar that grows from the middle to either side. The card's motion moves `word` and `filled`. */
export function relBar(kind: RelRow, value: number, words: string, steps?: Steps) {
  const word = el('span', classes('rel-word', value < 0 && 'neg'), words);
  const track = meter(kind.k, 0);
  const filled = track.firstElementChild as HTMLElement;
  drawMeter(track, (value + 100) / 200, 0.5);
  track.setAttribute('aria-valuetext', words);
  track.append(el('span', 'rel-zero'));
  filled.style.background = value < 0 ? NEGATIVE : kind.color;
  filled.style.transformOrigin = value < 0 ? '100% 50%' : '0 50%';
  const top = box('div', 'rel-top', [
    icon(kind.icon),
    el('span', 'rel-name', kind.k),
    word,
    ...(steps ? stepButtons(kind, value, steps) : []),
  ]);
  return { element: box('div', 'rel-row', [top, track]), word, filled };
}
