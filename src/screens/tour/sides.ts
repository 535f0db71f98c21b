/** Some steps point at the side of a provider's screen that the player has not chosen. It is shown, then put back. */
import { isHidden } from '../../core/basics/dom';
import type { Group, Side, TourEnv } from './env';

/** The ids of each group's rows, and of the tick that shows while the service is chosen. */
const MODES: Record<Group, Record<Side | 'check', string>> = {
  ai: { check: 'prov-cloud-check', cloud: 'prov-cloud', own: 'prov-own' },
  pv: { check: 'pv-cloud-check', cloud: 'pv-cloud', own: 'pv-own' },
  vp: { check: 'vp-nimbla-check', cloud: 'vp-nimbla', own: 'vp-own' },
};

/** The steps that need each side, by their ids. */
const NEEDS: readonly [Side, RegExp][] = [
  ['cloud', /^(ai|pv)-(cloud|ctest)$/],
  ['own', /^(ai|pv)-(presets|kind|url|key|model|name|acts)$|^vp-(listen|speak|acts)$/],
];

const CHECK_MS = 100;
const LAST_CHECK = 13;
/** The phone ignores a tap until its list has come from the game, so the switch is asked for again. */
const CHECKS_PER_SWITCH = 4;

/** A timer that dies with the step change that set it. */
type After = (ms: number, work: () => void) => void;

export function createSides(doc: Document, env: TourEnv) {
  const playersOwn = new Map<Group, Side>();
  const previewed = new Set<Group>();

  function showing(group: Group): Side | null {
    const tick = doc.getElementById(MODES[group].check);
    return tick && (isHidden(tick) ? 'own' : 'cloud');
  }

  function switchTo(group: Group, side: Side): void {
    if (!env.modeClick?.(group, side)) doc.getElementById(MODES[group][side])?.click();
  }

  function restoreModes(except?: Group): void {
    for (const group of previewed)
      if (group !== except && previewed.delete(group)) env.modeSet?.(group, null);
    for (const [group, side] of playersOwn) {
      if (group === except) continue;
      if ((showing(group) ?? side) !== side) switchTo(group, side);
      playersOwn.delete(group);
    }
  }

  /** Makes the step's side show, and goes on when it does or the wait is over. */
  function ensureMode(stepId: string, after: After, goOn: () => void): void {
    const group = (Object.keys(MODES) as Group[]).find((name) => stepId.startsWith(`${name}-`));
    const need = NEEDS.find(([, steps]) => steps.test(stepId))?.[0];
    restoreModes(group);
    if (!group || !need) return goOn();
    if (env.modeSet?.(group, need)) {
      previewed.add(group);
      return goOn();
    }
    const side = showing(group);
    if (!side || side === need || (group === 'pv' && env.online?.() === false)) return goOn();

    if (!playersOwn.has(group)) playersOwn.set(group, side);
    switchTo(group, need);
    const check = (count: number): void => {
      if (showing(group) === need || count === LAST_CHECK) return goOn();
      if (count % CHECKS_PER_SWITCH === 0) switchTo(group, need);
      after(CHECK_MS, () => check(count + 1));
    };
    check(1);
  }

  return { ensureMode, restoreModes };
}
