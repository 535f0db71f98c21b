import { button, setDisabled } from '../../../chrome/kit/buttons';
import { clamp } from '../../../core/basics/numbers';
import type { RelRow } from '../../../world/relation-tiers';
import { relationBar } from '../rows/bars';

const BOND_STEP = 5;

interface Steps {
  locked: boolean;
  /** Gets the value one step up or down. */
  onStep(value: number): void;
}

export const onScale = (value: unknown): number => clamp(Number(value) || 0, -100, 100);

/** Both must be grown up. A player who has given no age counts as one. */
export function coupleAllowed(zoiIsAdult: unknown, playerAge: unknown): boolean {
  const age = Number(playerAge);
  return zoiIsAdult === true && !(age >= 1 && age <= 17);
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

/** A bar that the player may be able to move. Null leaves it empty. */
export function bondBar(kind: RelRow, value: number | null, steps?: Steps, words?: string): HTMLElement {
  const controls = steps ? stepButtons(kind, value ?? 0, steps) : [];
  const bar = relationBar(kind, `bond-word:${kind.k}`, `bond-bar:${kind.k}`, controls);
  bar.show(value, words);
  return bar.row;
}
