/** Probes of how Ruza treat each other. They read and write the probe bag, which no real prompt reads. */

import { convKey } from '../../../conversations/pair';
import { clamp, DAY_MINUTES } from '../../../core/basics/numbers';
import { isRecord } from '../../../core/basics/text';
import type { BuildRequest } from '../../../core/brain/developer';
import type { Dials } from '../../../core/brain/social';
import { gameMinute } from '../../../core/clock';
import { saveState } from '../../../core/host-env';
import { services } from '../../../core/services';
import { session } from '../../../core/session';
import { T } from '../../prompt-text';
import { treatRing } from '../../social/treat/calls';
import { forgetTreatFact, treatLastFact } from '../../social/treat/fact';
import { treatBag, treatDev, treatRec } from '../../social/treat/records';
import { treatRunChecks } from '../../social/treat/self-check';
import { tooYoung } from '../../town/world';
import { type Commands, type Id, refuse } from '../commands/table';
import { knowsTool } from '../prompt-tool/tool';

/**
 * Plants, ages and rolls records of how one Zoi treated another, and shows what the treatment
 * rules make of them. Planting, ageing and ringing run inside `treatDev`; the prompt and the roll
 * do not. The key that planting answers is the one ageing takes, so a record can be followed as it
 * fades. The rules and the clock are fetched at each use, and a command is refused when the one it
 * needs is absent.
 */
const SAMPLES = { usual: 200, most: 5000 };

const rules = () => services.HalcyraTreat ?? refuse('no treatment module');
/**
 * Minute 0 is a valid time and passes, since only null and undefined are refused.
 */
const now = () => gameMinute() ?? refuse('no clock');

function plant(event: { a: Id; b: Id; kind: string; count?: number; daysAgo?: number; by?: Id }) {
  const { a, b, kind, count = 1, daysAgo = 0, by = b } = event;
  const [minute, kinds] = [now(), Object.keys(rules().HALF)];
  if (!kinds.includes(kind)) refuse(`kinds: ${kinds.join(' ')}`);
  // The record is put in the bag before it is counted, so a pair without one starts from an empty
  // object that stays there.
  const [key, rec] = [convKey(a, b), treatRec(String(a), String(b)) ?? {}];
  treatBag()[key] = rec;
  // The event is dated in the past, while `fresh` below is asked for the present minute, so the
  // answer shows what is left after `daysAgo` days. `by` is `b` unless given.
  rules().count(rec, kind, { now: minute - daysAgo * DAY_MINUTES, by: String(by), n: count });
  return { key, rec, fresh: rules().fresh(rec, kind, minute) };
}

function age({ key, days = 0 }: { key: string; days?: number }) {
  const rec = treatBag()[key] ?? refuse('no such record');
  const freshness: Record<string, unknown> = {};
  for (const kind of Object.keys(rules().HALF)) {
    const counted = rec[kind];
    if (!isRecord(counted)) continue;
    // The event is moved back instead of the clock forward, so nothing else in the game ages.
    // Repeated calls add up: 2 days and then 3 make 5.
    counted.at = Number(counted.at) - days * DAY_MINUTES;
    freshness[kind] = rules().fresh(rec, kind, now());
  }
  return freshness;
}

async function treatPrompt(request: BuildRequest) {
  // Forgotten first, so that a fact left by an earlier request cannot be reported as this one's.
  forgetTreatFact();
  const { route, chars, last } = await knowsTool().prompt({ ...request, treat: true });
  const { line: fact = '', kind, stance } = treatLastFact() ?? {};
  // An empty fact is ruled out because every text includes the empty string. The search covers
  // only `last`, so false does not speak for the rest of the request.
  return { route, fact, kind, stance, present: fact !== '' && last.includes(fact), chars, last };
}

function treatRoll(roll: {
  kind?: string;
  tier?: string;
  friendship?: number;
  dials?: Dials;
  samples?: number;
}) {
  const { kind = 'ringMissed', tier, friendship = 0, dials = {} } = roll;
  // The `tier` of the command goes into the tie's `kind`; the tie's own `tier` stays empty.
  const standing = { tie: { kind: tier || 'friend', tier: '' }, friendship, dials };
  // Missing or 0 gives 200 draws, and 9000 is held to 5000. The counts in `spread` add up to this
  // number, to be set against `weights`.
  const samples = clamp(roll.samples || SAMPLES.usual, 1, SAMPLES.most);
  const spread: Record<string, number> = {};
  for (let drawn = 0; drawn < samples; drawn++) {
    const stance = rules().stance(kind, standing);
    spread[stance] = (spread[stance] ?? 0) + 1;
  }
  return { weights: rules().weights(standing), spread, samples };
}

function ring(call: { from: Id; to: Id; outcome?: string }) {
  // Any outcome other than `declined` is treated as missed. The count below is read after
  // `treatRing`, so it reflects this call.
  const [from, to, declined] = [String(call.from), String(call.to), call.outcome === 'declined'];
  const outcome = declined ? 'declined' : 'missed';
  treatRing(from, to, outcome);
  return {
    note: declined ? 'Call declined' : 'Missed call',
    memory: T(`treat.memory.${outcome}`, { other: session.nameCache[to] || 'them' }),
    counted: treatRec(from, to)?.[declined ? 'ringDeclined' : 'ringMissed'] ?? null,
    young: tooYoung(from) || tooYoung(to),
  };
}

export const treatCommands: Commands = {
  treatPlant: (record: never) => treatDev(() => plant(record)),
  treatAge: (record: never) => treatDev(() => age(record)),
  treatPrompt,
  treatRoll,
  treatRing: (record: never) => treatDev(() => ring(record)),
  treatRun: treatRunChecks,
  // Removes the whole field, not single records, and does no harm when it is already absent.
  treatDrop() {
    delete saveState().hcTreatProbe;
    return { gone: true };
  },
};
