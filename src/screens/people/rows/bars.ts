import { icon } from '../../../chatkit/thread/icon';
import { box, type Child } from '../../../chrome/kit/page';
import { el } from '../../../core/basics/dom';
import { clamp } from '../../../core/basics/numbers';
import { type RelRow, relTier } from '../../../world/relation-tiers';
import { profileReveal } from './motion';
import { changedFor } from './scope';
import { DASH, profileValue } from './values';

const NEGATIVE = '#e5484d';

export interface Bar {
  row: HTMLElement;
  /** Null empties it. `words` stand in for the tier's own. */
  show(value: number | null, words?: string): void;
}

/** A relationship as a bar that grows from its middle to either side. `controls` follow the tier's word. */
export function relationBar(
  kind: RelRow,
  wordKey: string,
  fillKey: string,
  controls: readonly Child[] = [],
): Bar {
  const word = el('span', 'rel-tier none', DASH);
  const filled = el('span', 'meter-fill');
  const texts = [el('span', 'set-title', kind.k), word];
  // Beside controls the word goes under the name: a narrow phone has no space for all in one line.
  const rest = controls.length > 0 ? [box('span', 'set-text', texts), ...controls] : texts;
  const top = box('div', 'rel-top', [icon(kind.icon), ...rest]);
  const track = box('span', 'meter', [filled, el('span', 'rel-zero')]);

  function show(given: number | null, words?: string): void {
    const value = clamp(given ?? 0, -100, 100);
    const width = Math.abs(value) / 2;
    profileValue(word, given === null ? '' : (words ?? relTier(kind, value)), wordKey);
    word.classList.toggle('negative', value < 0);
    if (!changedFor(filled, value)) return;
    Object.assign(filled.style, {
      left: `${value < 0 ? 50 - width : 50}%`,
      width: `${width}%`,
      background: value < 0 ? NEGATIVE : kind.color,
      transformOrigin: value < 0 ? 'right center' : 'left center',
    });
    profileReveal(filled, fillKey, 'bar');
  }
  return { row: box('div', 'rel-row', [top, track]), show };
}
