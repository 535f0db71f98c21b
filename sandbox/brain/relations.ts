/*
 * Answers the chat brain's questions about who is who, and who is what to whom. The brain hands
 * over ids as text; the helpers turn them into numbers and look up the town as it is at that
 * moment, so no answer is stored here. Kinship comes first: the romance answer builds on it and on
 * age, and whether two Zois are free to pair up builds on the romance answer. The rest turns ties
 * into short phrases, such as shared history and milestones, for the AI to read.
 */
import type { ChatBrain } from '../../src/core/brain/chat';
import type { KinState } from '../../src/core/brain/reply';
import { fullName, LIFE_STAGES } from '../world/person';
import { isFamily, type Tie } from '../world/ties';
import { acquaintances, partnerOf, tieBetween, type Zoi } from '../world/world';
import { jobOf } from './readout';
import { kept, town, zoiOf } from './surroundings';
import { bullets, listed, mentions } from './words';

const PEOPLE_NAMED = 3;

const tieOf = (from: string, to: string): Tie => tieBetween(town(), Number(from), Number(to));

const known = (id: string, leaveOut: string[] = []) =>
  acquaintances(town(), Number(id)).filter(({ zoi }) => !leaveOut.includes(String(zoi.id)));

/** The game counts a spouse as family too. */
const isRelative = (tie: Tie): boolean => isFamily(tie) && !/Spouse|Husband|Wife/.test(tie.label);

/**
 * A label of '...' is put into words as an acquaintance. Other labels go to lower case because
 * they land in the middle of a sentence.
 */
const labelOf = ({ label }: Tie): string => (label === '...' ? 'acquaintance' : label.toLowerCase());

/**
 * Compares places in LIFE_STAGES, so that list must run from youngest to oldest. 'Youth' itself
 * already counts as adult.
 */
export function ageClass(id: string): 'young' | 'adult' | 'unknown' {
  const stage = zoiOf(id)?.stage;
  if (!stage) return 'unknown';
  return LIFE_STAGES.indexOf(stage) < LIFE_STAGES.indexOf('Youth') ? 'young' : 'adult';
}

/**
 * A married couple gives 'none', not 'kin', since isRelative leaves spouses out. Without that,
 * romanceState would answer 'kin' for them.
 */
function kinState(a: string, b: string): KinState {
  if (!zoiOf(a) || !zoiOf(b)) return 'unknown';
  return isRelative(tieOf(a, b)) ? 'kin' : 'none';
}

function sketch({ zoi, tie }: { zoi: Zoi; tie: Tie }): string {
  const who = `${fullName(zoi)}, your ${labelOf(tie)}`;
  if (zoi.dead) return `${who}, has died.`;
  return `${who}. ${zoi.jailed ? 'In jail' : `Job: ${jobOf(zoi)}`}. ${zoi.traits.join(', ')}.`;
}

/** Nothing keeps the two from becoming a couple. */
export const areFree = (a: number, b: number): boolean =>
  relations.romanceState(String(a), String(b)) === 'none' && [a, b].every((id) => !partnerOf(town(), id));

/**
 * Speaks to `mine` as "you". A household of 0 is not a shared roof, and two Zois without jobs are
 * not colleagues.
 */
function sharedPast(mine: Zoi, theirs: Zoi): string {
  const tie = tieBetween(town(), mine.id, theirs.id);
  return bullets([
    tie.label !== '...' && `${theirs.first} is your ${labelOf(tie)}.`,
    areFree(mine.id, theirs.id) && 'Neither of you has a partner.',
    mine.household > 0 && mine.household === theirs.household && 'You live under one roof.',
    mine.job && mine.job.at === theirs.job?.at && 'You see each other at work most days.',
  ]);
}

const MILESTONES: Record<string, string> = {
  Spouse: 'Got married',
  Dating: 'Started dating',
  'Best Friend': 'Became best friends',
};

function milestonesOf(zoi: Zoi) {
  const shared = known(String(zoi.id)).flatMap(({ zoi: other, tie }) => {
    const title = MILESTONES[tie.label];
    return title ? [{ title, withName: fullName(other) }] : [];
  });
  return zoi.job ? [...shared, { title: 'Found work', desc: jobOf(zoi) }] : shared;
}

export const relations = {
  ageClass,
  // Somebody whose age is unknown counts as young here.
  isYoung: (id) => ageClass(id) !== 'adult',
  kinState,
  // Names what a is to b, then what b is to a: for a mother and her son, "mother and son".
  kinOf: (a, b) => (kinState(a, b) === 'kin' ? `${labelOf(tieOf(b, a))} and ${labelOf(tieOf(a, b))}` : ''),

  /** In this town romance is for grown-ups only. */
  romanceState(a, b) {
    const kin = kinState(a, b);
    // The ids are sorted as numbers so that both orders of a pair find the same switch: 12 and 7
    // give "7_12" either way.
    const switchedOff =
      kept().hcNoRomance?.[[a, b].sort((one, other) => Number(one) - Number(other)).join('_')];
    // Only 'none' can turn into 'off'; 'kin' and 'unknown' pass through as they are.
    return kin === 'none' && (switchedOff || [a, b].some((id) => ageClass(id) === 'young')) ? 'off' : kin;
  },

  tiesOf(id) {
    const alive = known(id).filter(({ zoi }) => !zoi.dead);
    const partner = partnerOf(town(), Number(id));
    const family = alive.filter(({ tie }) => isRelative(tie)).map(({ zoi }) => fullName(zoi));
    return { partner: partner ? fullName(partner) : null, family };
  },

  async gameMemories(id, other = '') {
    const [mine, theirs] = [zoiOf(id), zoiOf(other)];
    if (!mine) return null;
    return { text: theirs ? sharedPast(mine, theirs) : '', data: { milestones: milestonesOf(mine) } };
  },

  /** The AI client knows "[People who came up" as the opening of a paragraph that it may cut. */
  peopleNamed(id: string, texts: string, leaveOut: string[]) {
    const named = known(id, leaveOut).filter(({ zoi }) => mentions(texts, zoi.first));
    return listed('[People who came up in the texts]', named.slice(0, PEOPLE_NAMED).map(sketch));
  },

  /** Nobody when the name could mean two people. */
  findKnown(id, name, leaveOut) {
    // One match on the first name is enough. With two Minas, "Mina" alone finds nobody, and the
    // last name has to settle it.
    const byFirst = known(id, leaveOut).filter(({ zoi }) => !zoi.dead && mentions(name, zoi.first));
    const [found, another] =
      byFirst.length > 1 ? byFirst.filter(({ zoi }) => mentions(name, zoi.last)) : byFirst;
    return found && !another ? String(found.zoi.id) : null;
  },
} satisfies Partial<ChatBrain>;
