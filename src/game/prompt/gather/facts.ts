import { sectionsFor } from '../../../chatkit/model/fields';
import type { LiveReadout } from '../../../core/brain/reply';
import { nowLabel } from '../../../core/clock';
import { services } from '../../../core/services';
import { type Contact, clock, contactById, session } from '../../../core/session';
import { gameLabel, proKind } from '../../../world/tie-labels';
import { lines, present, T } from '../../prompt-text';
import type { Occasion } from './occasion';
import type { Reads } from './reads';
import { type Stats, tierOf } from './relationship';

const BIRTHDAY_NEWS_DAYS = 7;

export const isOutdoors = (now: string): boolean => /outdoors|on the street/.test(now);

/** The phone's contacts are the played Zoi's view, so they only describe somebody who answers the played Zoi. */
const contactEntry = ({ responder, sender }: Occasion): Contact | null =>
  sender === session.ownerId ? contactById(responder) : null;

/** The game keeps a label long after the feeling has gone. */
function inNameOnly(label: string, stats: Stats): string {
  const kind = proKind(label);
  const romance = stats?.Romance?.value;
  if ((kind === 'partner' || kind === 'best') && tierOf(stats) === 'sour') {
    return ' (in name only: things have gone sour between you)';
  }
  const faded = kind === 'partner' && typeof romance === 'number' && romance <= 0;
  return faded ? ' (in name only: no romance is left)' : '';
}

function relationshipLine(entry: Contact, other: string, stats: Stats): string {
  const label = gameLabel(entry);
  return label && `Relationship to ${other}: ${label}${inNameOnly(label, stats)}`;
}

const entryLines = ({ job_name, job_rank_name, age_group_text, is_married }: Contact): string[] =>
  present(
    job_name && `Job: ${job_name}${job_rank_name ? ` (${job_rank_name})` : ''}`,
    age_group_text && `Age group: ${age_group_text}`,
    is_married && 'You are married.',
  );

function birthdayLine(other: string, birthday: Reads['birthday']): string {
  if (!birthday || !(birthday.days <= BIRTHDAY_NEWS_DAYS)) return '';
  const when = services.HalcyraChat?.daysAgo?.(birthday.days) ?? `${birthday.days} days ago`;
  return `${other}'s last birthday was ${when} (they grew into the ${birthday.stage} life stage).`;
}

/** The facts that stay the same from turn to turn. */
export function steadyFacts(occasion: Occasion, { stats, birthday }: Reads, live: LiveReadout): string[] {
  const entry = contactEntry(occasion);
  return present(
    entry && relationshipLine(entry, occasion.other, stats),
    ...(entry && !live.who ? entryLines(entry) : []),
    birthdayLine(occasion.other, birthday),
  );
}

function statsLine(other: string, stats: Stats): string {
  const values = Object.entries(stats ?? {}).flatMap(([kind, stat]) =>
    typeof stat?.value === 'number' ? `${kind} ${Math.round(stat.value)}` : [],
  );
  return values.length > 0 ? `How you feel about ${other} (relationship stats): ${values.join(', ')}` : '';
}

function timeLine({ isReply, burst, readable }: Occasion, { now = '' }: LiveReadout): string {
  if (clock.hour === null) return '';
  const weatherWanted =
    !isReply || sectionsFor({ burst, english: readable, outdoors: isOutdoors(now) }).weather;
  const parts = present(
    `It is ${nowLabel()}${clock.day_of_week && ` on ${clock.day_of_week}`}`,
    weatherWanted && clock.weather && `weather outside: ${clock.weather}`,
    clock.season,
  );
  return `${parts.join(', ')}.`;
}

/** Only the live readout says where the Zoi is: the place in the phone's contacts may be hours old. */
export function changingFacts(occasion: Occasion, { stats, place }: Reads, live: LiveReadout): string[] {
  const { other } = occasion;
  return present(
    statsLine(other, stats),
    timeLine(occasion, live),
    place && T('dm.together', { other, place }),
  );
}

/** What the other wears just now is known only to somebody who is there. */
export function looksLines({ name, other }: Occasion, { myLooks, theirLooks, place }: Reads): string[] {
  const mine = lines(myLooks?.lasting, myLooks?.current);
  const inSight = place && theirLooks?.current;
  return present(
    mine && T('dm.look.mine', { name, looks: mine }),
    theirLooks?.lasting && T('dm.look.theirs', { other, looks: theirLooks.lasting }),
    inSight
      ? T('dm.look.theirNow', { other, looks: inSight })
      : theirLooks && T('dm.look.cantSee', { other }),
  );
}

/** Face to face they see how the other feels; through texts only a mood comes across. */
export function otherFeelings({ other }: Occasion, { place, feelings, feelingsData }: Reads): string {
  if (place) return feelings ?? '';
  return feelingsData?.mood ? `${other} comes across as: ${feelingsData.mood.toLowerCase()}` : '';
}
