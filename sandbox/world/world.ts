import type { BondKind } from '../../src/core/records/conversation';
import { type Moment, minuteCount, momentAt, type Weather } from './calendar';
import type { LifeStage, Mood, Person } from './person';
import { homeSiteId, PLACES, type Site } from './places';
import { SAVES, type SaveName } from './saves';
import { COUPLES, type Couple, PARTNERS, strangers, type Tie, type Ties, tieKey, tiesFrom } from './ties';

/** What has happened to somebody since the save was written. */
export interface Fate {
  dead?: true;
  jailed?: boolean;
  inCar?: boolean;
  /** Overrules their routine, either way. */
  asleep?: boolean;
  mood?: Mood;
  stage?: LifeStage;
  job?: Person['job'];
  /** Where they went because somebody asked them to. */
  errand?: Outing;
  /** When they were last in a fight. */
  hurtAt?: number;
}

export type Zoi = Person & Fate;

/** What takes somebody out of their routine for an hour. */
export interface Outing {
  /** Finishes "They are …". */
  doing: string;
  site: Site;
  start: number;
}

/** What two people are going to do together. */
export interface Appointment extends Outing {
  id: string;
  people: number[];
  what: string;
}

/** All that changes in a playthrough. Plain data, so it is stored as it stands. */
export interface World {
  save: SaveName;
  /** The running day times 1440, plus the minute of the day. */
  minute: number;
  /** Overrules the forecast. */
  weather: Weather | null;
  played: number | null;
  fates: Record<number, Fate>;
  /** What people have agreed on, beside the plans of every week. */
  booked: Appointment[];
  /** The ids of the plans that were called off, and who goes to none. The mod says both. */
  calledOff: string[];
  staysAway: number | null;
  ties: Ties;
}

export function newWorld(save: SaveName): World {
  const { start, played, people, pairs } = SAVES[save];
  const minute = minuteCount(start.day, start.hour, start.minute);
  return {
    save,
    minute,
    weather: null,
    played,
    fates: {},
    booked: [],
    calledOff: [],
    staysAway: null,
    ties: tiesFrom(people, pairs),
  };
}

export function now(world: World): Moment {
  const moment = momentAt(world.minute);
  return { ...moment, weather: world.weather ?? moment.weather };
}

/** The dead and the fixed townspeople too. */
export const everyone = (world: World): Zoi[] =>
  SAVES[world.save].people.map((person) => ({ ...person, ...world.fates[person.id] }));

export const living = (world: World): Zoi[] => everyone(world).filter((zoi) => !zoi.dead && !zoi.fixture);

export const findZoi = (world: World, id: unknown): Zoi | undefined =>
  everyone(world).find((zoi) => zoi.id === Number(id));

export const playedZoi = (world: World): Zoi | undefined => findZoi(world, world.played);

export const household = (world: World, id: number): Zoi[] =>
  living(world).filter((zoi) => zoi.household === id);

export function befall(world: World, id: number, fate: Fate): void {
  world.fates[id] = { ...world.fates[id], ...fate };
}

const HURT_MINUTES = 360;

/** Not yet, once the clock was set back. */
export const isHurt = ({ minute }: World, { hurtAt = Infinity }: Zoi): boolean =>
  hurtAt <= minute && minute < hurtAt + HURT_MINUTES;

export const tieBetween = (world: World, from: number, to: number): Tie =>
  world.ties[tieKey(from, to)] ?? strangers();

/** Everybody that `from` knows, with how `from` stands toward them. */
export const acquaintances = (world: World, from: number): { zoi: Zoi; tie: Tie }[] =>
  everyone(world).flatMap((zoi) => {
    const tie = world.ties[tieKey(from, zoi.id)];
    return tie ? [{ zoi, tie }] : [];
  });

const livingWhoIs = (world: World, id: number, labels: string[]): Zoi | undefined =>
  acquaintances(world, id).find(({ zoi, tie }) => labels.includes(tie.label) && !zoi.dead)?.zoi;

export const spouseOf = (world: World, id: number): Zoi | undefined => livingWhoIs(world, id, ['Spouse']);

export const partnerOf = (world: World, id: number): Zoi | undefined => livingWhoIs(world, id, PARTNERS);

/** How each of the two stands toward the other. */
function changeTies(world: World, a: number, b: number, change: (tie: Tie) => Partial<Tie>): void {
  for (const key of [tieKey(a, b), tieKey(b, a)]) {
    const tie = world.ties[key] ?? strangers();
    world.ties[key] = { ...tie, ...change(tie) };
  }
}

/** Makes two people a couple, or no longer one. */
export const setCouple = (world: World, a: number, b: number, label: Couple): void =>
  changeTies(world, a, b, ({ values }) => ({ label, values: { ...values, ...COUPLES[label] } }));

/** Both have the other's number from now on, also where they were strangers. */
export const swapNumbers = (world: World, a: number, b: number): void =>
  changeTies(world, a, b, () => ({ hasNumber: true }));

/** One direction only. */
export function setBond(world: World, from: number, to: number, kind: BondKind, value: number): void {
  const tie = tieBetween(world, from, to);
  tie.values[kind] = Math.max(-100, Math.min(100, value));
  world.ties[tieKey(from, to)] = tie;
}

const homes = (world: World): Site[] =>
  Object.entries(SAVES[world.save].homes).map(([id, name]) => ({ id: homeSiteId(Number(id)), name }));

export const homeOf = (world: World, zoi?: Zoi): Site | undefined =>
  homes(world).find(({ id }) => id === homeSiteId(zoi?.household ?? 0));

export const sites = (world: World): Site[] => [...Object.values(PLACES), ...homes(world)];
