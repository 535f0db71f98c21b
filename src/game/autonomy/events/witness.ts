/*
 * Sets up the one witness, which decides whether a hit is reported, and hands it the crowd, the
 * police and the household check. `witnessSetup()` must succeed first: until then a reset does
 * nothing, and the question why no police came gets a fixed answer.
 */
import type { Witness } from '../../../core/brain/town/events';
import { bgCall } from '../../../core/command';
import { services } from '../../../core/services';
import { world } from '../../town/world';
import { listIn } from '../hooks';
import { eventCrowd, isWanted, plainSchedule, plansLog } from './instances';

/** By the part of a site's id before its first underscore. */
const POLICE_BY_CITY: Record<string, string> = {
  Gangnam: 'Police_CatchCriminals',
  RedCity: 'Police_CatchCriminals_Blissbay',
  Cahaya: 'Police_CatchCriminals_Cahaya',
};
const SITES_NAMED = 3;

let witnessOne: Witness | null = null;

async function police(zoi: string) {
  const sites = listIn((await bgCall('world.get_loaded_sites'))?.sites).map(({ id }) => id ?? '');
  // The first loaded site with a known city decides: "RedCity_12" is looked up as "RedCity" and
  // gives the Blissbay service.
  const service = sites.map((site) => POLICE_BY_CITY[site.split('_')[0] ?? '']).find(Boolean);
  if (service) return plainSchedule()?.police(zoi, service);
  return { ok: false, why: `no police known for the loaded sites ${sites.slice(0, SITES_NAMED).join(', ')}` };
}

/** Null while a household is unread. Nobody reports somebody they live with. */
function sameHome(a: string, b: string): boolean | null {
  const [mine, theirs] = [world.homeOf[a], world.homeOf[b]];
  // An empty home is known but shared with nobody, so two Zois with '' do not count as living
  // together.
  return mine === undefined || theirs === undefined ? null : mine !== '' && mine === theirs;
}

export function witnessSetup(): Witness | null {
  const { HalcyraWitness, HalcyraNews, HalcyraCrowd } = services;
  const needed = { HalcyraWitness, HalcyraNews: HalcyraNews?.classify, HalcyraCrowd };
  // Takes the first absent module for the log. News without `classify` counts as absent.
  const [missing] = Object.entries(needed).find(([, module]) => !module) ?? [];
  if (missing || !HalcyraWitness) {
    plansLog(`no witness: ${missing} is not loaded`);
    return null;
  }
  witnessOne = HalcyraWitness.create({
    classify: HalcyraNews?.classify,
    // The crowd is fetched at each run, not at setup.
    crowd: (kind: unknown, by: unknown, cast: unknown) => eventCrowd()?.run(kind, by, cast),
    wanted: (zoi: string) => isWanted(bgCall, zoi),
    police,
    sameHome,
    log: plansLog,
  });
  return witnessOne;
}

export const resetWitness = (): void => witnessOne?.reset();

/** Why no police came for that Zoi. */
export function eventPoliceWhy(zoi: string): string {
  // Tells a witness that was not set up from one that has nothing to say about this Zoi.
  if (!witnessOne) return 'the witness module is not loaded';
  return (
    witnessOne.why(zoi) ||
    'the witness never heard of the hit (no nimbla.seen tag for it, or nobody could see it)'
  );
}
