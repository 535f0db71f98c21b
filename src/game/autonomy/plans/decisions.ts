/*
 * Answers the questions the plans module asks before people meet: who gets on well enough, who may
 * join, who has arrived and who has time. The functions here do the reading of friendships, tags,
 * ages and schedules, while the wording and the judgement of those readings sit in rules.ts. Most
 * reads run inside orElse, whose second argument is the answer when a read fails, and that
 * fallback differs by question.
 */
import { orElse } from '../../../core/async';
import type { Outcome } from '../../../core/brain/town/maker';
import { bgCall, call, callOn } from '../../../core/command';
import { session } from '../../../core/session';
import { romanceOf } from '../../social/bond/nudge';
import { getConv } from '../../store/records';
import { ageKnown, goneSet, tooYoung, world } from '../../town/world';
import { friendship, listIn, tie } from '../hooks';
import { ageBar, arrivalIn, barred, freeBy, refused, romanceVerdict, type Verdict } from './rules';

/**
 * Caps the friendship reads: 40 candidates and 2 given ids already make 80 calls. The cut follows
 * contact order, before scoring, so a close friend further down the list is not considered.
 */
const CANDIDATES_READ = 40;
const GOOD_TERMS = 20;
const LEAST_FOR_A_GUEST = -10;

export const oldEnough = (id: string): boolean => ageKnown(id) && !tooYoung(id);

/** The contacts who are on good terms with every one of these Ruza, best first. */
export const closeTo = (zois: string[]): Promise<string[]> =>
  orElse(async () => {
    const ids = zois.map(String);
    const gone = await goneSet();
    const candidates = session.contacts
      .map(({ entity_id }) => String(entity_id))
      .filter((id) => !ids.includes(id) && !(id in gone) && oldEnough(id))
      .slice(0, CANDIDATES_READ);
    const score = async (id: string) => {
      const values = await Promise.all(ids.map((from) => friendship(call, from, id)));
      // MAX_VALUE keeps the minimum finite when no ids are given. With Infinity, the later
      // subtraction in the sort would give NaN.
      return { id, lowest: Math.min(Number.MAX_VALUE, ...values) };
    };
    // The lowest score counts: values 20 and 30 give 20 and pass, while 25 and 19 give 19 and drop
    // out.
    return (await Promise.all(candidates.map(score)))
      .filter(({ lowest }) => lowest >= GOOD_TERMS)
      .sort((a, b) => b.lowest - a.lowest)
      .map(({ id }) => id);
  }, []);

/** Whether a guest may stay in the host's event. */
export async function eventFit(host: string, guest: string): Promise<boolean> {
  // Stands outside orElse on purpose of order: an unknown age is a firm no, whereas a failed read
  // further down answers true and the guest stays.
  if (!oldEnough(guest)) return false;
  return orElse(async () => {
    const [gone, liked] = await Promise.all([goneSet(), friendship(call, host, guest)]);
    return !(guest in gone) && liked >= LEAST_FOR_A_GUEST;
  }, true);
}

export const arrivals = () =>
  orElse(async () => {
    if (!session.ownerId) return [];
    const me = await bgCall('entity.reflect', { entity_id: Number(session.ownerId) });
    return listIn(me?.entityTags ?? me?.EntityTags).flatMap((tag) => arrivalIn(tag.value ?? tag.Value) ?? []);
  }, []);

function isRomanceTied(a: string, b: string): boolean {
  try {
    return ['romance', 'partner'].includes(tie(a, b));
  } catch {
    return false;
  }
}

/** Whether these Ruza may plan together, and whether a date stays a date. */
export async function allowed(zoi: string, withIds: string[], kind: string): Promise<Verdict> {
  const [owner, others] = [String(zoi), listIn(withIds).map(String)];
  const everyone = [owner, ...others];
  const gone = await goneSet();
  // Checked before the unread ages, so a known refusal wins over "not read yet". A failing goneSet
  // is not caught here and rejects to the caller.
  if (everyone.some((id) => id in gone || tooYoung(id))) return refused('someone in it is gone or too young');
  if (!everyone.every(ageKnown)) return refused('an age is not read yet');
  if (others.some((id) => getConv(id, false, owner)?.block)) return refused('blocked');

  const isDate = kind === 'date';
  // A pair tied by romance goes through the same checks even for a plain hangout. With nobody else
  // in the plan, even a date returns ok here.
  if (!others.some((id) => isDate || isRomanceTied(owner, id))) return { ok: true };
  const bar = ageBar(everyone.map((id) => world.ageById[id] ?? ''));
  if (bar) return barred(isDate, bar);
  return Promise.all(others.map((id) => romanceOf(owner, id))).then(
    (states) => romanceVerdict(isDate, states),
    () => barred(isDate, 'family could not be read'),
  );
}

export const free = (id: string, background = false): Promise<Outcome> =>
  orElse(
    async () => {
      const [ask, zoi] = [callOn(background), { entity_id: Number(id) }];
      // The order of these three calls must match the parameters of freeBy, which receives them by
      // position. If one fails, the person counts as free.
      const answers = await Promise.all([
        ask('interaction.get_current', zoi),
        ask('schedule.diagnose', zoi),
        ask('career.get_work_status', zoi),
      ]);
      return freeBy(...answers);
    },
    { ok: true },
  );
