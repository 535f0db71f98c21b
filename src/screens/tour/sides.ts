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
  /** Draws the side that the step needs, until a step of another group comes, or none. */
  return function showSide(stepId = ''): void {
    const group = GROUPS.find((name) => stepId.startsWith(`${name}-`));
    if (previewed && previewed !== group) {
      env.modeSet?.(previewed, null);
      previewed = undefined;
    }
    const side = NEEDS.find(([, steps]) => steps.test(stepId))?.[0];
    if (!group || !side) return;
    env.modeSet?.(group, side);
    previewed = group;
  };
}
