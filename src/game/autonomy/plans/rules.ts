import { asText } from '../../../core/basics/text';
import type { Outcome } from '../../../core/brain/town/maker';
import type { Answer } from '../../../core/commands';
import { ROMANCE_AGES, sameAgeSide } from '../../../world/ages';
import { readableEvent } from '../../../world/event-names';

const ARRIVAL_TAG = /^nimbla\.here\|(\d+)\|(\d+)(?:\|(\d+))?$/;
const ASLEEP = /(?:^|_)(?:sleep|nap)(?:[_\d"]|$)/i;
const WORKING = /bIsWorkingSchedule: true|CareerType: (?!Invalid)\w/;
const AT_AN_EVENT = /SiteEventId: \d/;
const SCHEDULE_NAME = /ScheduleName: (?:SocialEvent_)?(\w+)/;

export const refused = (why: string): Outcome => ({ ok: false, why });

/** The Lua half tags the played Zoi when somebody arrives: the game minute, who, and at which event. */
export function arrivalIn(tag: string | undefined): { min: number; zoi: string; ev: number } | null {
  const [, min, zoi, ev = 0] = ARRIVAL_TAG.exec(tag ?? '') ?? [];
  return zoi ? { min: Number(min), zoi, ev: Number(ev) } : null;
}

export function freeBy(
  doing: Answer<'interaction.get_current'>,
  diagnosis: Answer<'schedule.diagnose'>,
  work: Answer<'career.get_work_status'>,
): Outcome {
  if (ASLEEP.test(asText(doing))) return refused('they are asleep');
  const routing = diagnosis?.has_schedule ? asText(diagnosis.routing || diagnosis) : '';
  if (work?.is_at_work || WORKING.test(routing)) return refused('they are at work or school');
  if (!AT_AN_EVENT.test(routing)) return { ok: true };
  return refused(`they are at ${readableEvent(SCHEDULE_NAME.exec(routing)?.[1]) || 'an event'}`);
}

/** Why these life stages rule romance out; empty when they do not. */
export function ageBar(stages: readonly string[]): string {
  if (!stages.every((stage) => ROMANCE_AGES.includes(stage)))
    return 'a date needs both to be High Teen or older';
  return sameAgeSide(stages) ? '' : 'never a teen with an adult';
}

export type Verdict = Outcome & { kind?: 'hangout' };

/** A date that may not be one goes ahead as a hangout. Any other meeting of such a pair does not happen. */
export const barred = (isDate: boolean, why: string): Verdict =>
  isDate ? { ok: true, kind: 'hangout', why } : refused(why);

/** By the romance state of the owner with each of the others. */
export function romanceVerdict(isDate: boolean, states: readonly string[]): Verdict {
  if (states.some((state) => !['none', 'off', 'pref'].includes(state)))
    return barred(isDate, 'family, or that could not be read');
  return isDate && states.some((state) => state !== 'none') ? { ok: true, kind: 'hangout' } : { ok: true };
}
