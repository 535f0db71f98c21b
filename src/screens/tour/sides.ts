/** Some steps point at the side of a provider's screen that the player has not chosen. It is only drawn. */
import type { Group, Side, TourEnv } from './env';

const GROUPS: readonly Group[] = ['ai', 'pv', 'vp'];

/** The steps that need each side, by their ids. */
const NEEDS: readonly [Side, RegExp][] = [
  ['cloud', /^(ai|pv)-(cloud|ctest)$/],
  ['own', /^(ai|pv)-(presets|kind|url|key|model|name|acts)$|^vp-(listen|speak|acts)$/],
];

export function createSides(env: TourEnv) {
  let previewed: Group | undefined;
  /** Any other step, and the tour's end, has the side in use drawn again. */
  return function showSide(stepId = ''): void {
    if (previewed) env.modeSet?.(previewed, null);
    const side = NEEDS.find(([, steps]) => steps.test(stepId))?.[0];
    previewed = side && GROUPS.find((group) => stepId.startsWith(`${group}-`));
    if (side && previewed) env.modeSet?.(previewed, side);
  };
}
