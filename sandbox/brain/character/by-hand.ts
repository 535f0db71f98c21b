/** Flavors and quirks that a developer has set by hand. They last until the page is loaded again. */
import type { Flavor, Growth, VoiceBrain } from '../../../src/core/brain/voice';

/**
 * Endings offered next to the flavor already picked; each is joined to the trait's name with an
 * underscore.
 */
const SPARE_FLAVORS = ['out_loud', 'in_secret'];

const flavors = new Map<string, string>();
const quirks = new Map<string, string[]>();
/**
 * Off until setDevMode hands in a test. The test runs on every use, so switching the mode takes
 * effect without touching the maps.
 */
let inDevMode = (): boolean => false;

/**
 * Swaps in the flavor set for this Zoi and trait and marks it with hand. The rest pass through as
 * the same objects.
 */
export const withHandSet = (id: string, picks: Flavor[]): Flavor[] =>
  picks.map((pick) => {
    const flavor = inDevMode() && flavors.get(`${id}|${pick.name}`);
    return flavor ? { ...pick, flavor, hand: true } : pick;
  });

export const forcedQuirks = (id: string): Growth[] =>
  (inDevMode() ? (quirks.get(id) ?? []) : []).map((q) => ({ q, m: 'forced', s: 1 }));

export const voiceTools = (picksOf: (id: string) => Flavor[]) =>
  ({
    QUIRK_DAYS: { nostalgic: 7, more_careful: 5, on_guard: 3, more_open: 5 },
    setDevMode(test) {
      inDevMode = test;
    },
    devFlavorRows: (id) =>
      picksOf(id).map(({ name, flavor: pick }) => {
        const set = flavors.get(`${id}|${name}`);
        const options = [pick, ...SPARE_FLAVORS.map((spare) => `${name}_${spare}`)];
        return { name, trait: name, options, pick, flavor: set || pick, hand: Boolean(set) };
      }),
    devSetFlavor: (id, trait, flavor) => void flavors.set(`${id}|${trait}`, flavor),
    // Only traits among the present picks are reset; a flavor stored under another name stays in
    // the map.
    devResetFlavors(id) {
      for (const { name } of picksOf(id)) flavors.delete(`${id}|${name}`);
    },
    devForced: (id, quirk) => quirks.get(id)?.includes(quirk) ?? false,
    devStartQuirk(id, quirk) {
      // The Set keeps a quirk that is started twice from being listed twice.
      quirks.set(id, [...new Set([...(quirks.get(id) ?? []), quirk])]);
      return `${quirk} is forced.`;
    },
    devClearQuirks: (id) => void quirks.delete(id),
  }) satisfies VoiceBrain;
