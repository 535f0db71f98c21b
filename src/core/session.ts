import { firstWord, fullName } from './basics/text';
import type { Named } from './commands/shared';

export interface GameClock {
  /** Null until the clock has been read; whatever shows or measures game time checks this first. */
  hour: number | null;
  minute: number | null;
  /** The game's running day number. */
  dayNum: number | null;
  day_of_week: string;
  weather: string;
  season: string;
  seasonLen?: number;
  temperature: number | null;
  night: boolean;
  event: string;
  paused?: boolean;
}

export interface Contact {
  entity_id: number;
  first_name: string;
  last_name: string;
  relationship_label?: string;
  /** The game's own label, kept when the shown one is hidden as stale. */
  game_label?: string;
  job_name?: string;
  job_rank_name?: string;
  current_site?: string;
  age_group_text?: string;
  is_married?: boolean;
  portrait_url?: string;
  /** The number is saved in the app, not in the game's own phone. */
  nimbla?: boolean;
}

export interface KnownPerson {
  name: string;
  group: 'family' | 'romance' | 'friends' | 'work' | 'bad' | 'known';
}

export interface Session {
  /** The played Zoi. Written by game/session/owner, or by companion/take-session. */
  ownerId: string | null;
  /** Another save was loaded since the game last named the owner: the id may be somebody else's there. */
  ownerDoubted: boolean;
  /** `UNNAMED` until a read has named the owner. */
  ownerName: string;
  /** Written by core/clock. */
  readonly clock: GameClock;
  /** The people whose number the owner has. Written by game/town/contacts, or by companion/take-session. */
  contacts: Contact[];
  /** Everyone the owner knows, number or not. Only another save empties it, and on the phone a swap. */
  known: Record<string, KnownPerson>;
  /** Every full name that any read has learned, by id. */
  readonly nameCache: Record<string, string>;
  /** By full name, each first name of more than one word, such as "Maria Clara". */
  firstNames: Record<string, string>;
  /** Swaps of the played Zoi since the page loaded. */
  zoiSwitches: number;
}

export interface IncomingCall {
  id: string;
  from: string;
  name: string;
  at: number;
  ms: number;
}

/** The session as the game tells it to the phone app. `{}` only asks for a redraw. */
export interface SessionPush {
  ownerId?: string | null;
  saveId?: string;
  ownerName?: string;
  clock?: Partial<GameClock>;
  contacts?: Contact[];
  known?: Record<string, KnownPerson>;
  firstNames?: Record<string, string>;
  tooYoung?: boolean;
  incoming?: IncomingCall | null;
  /** The ids of the phone's own texts whose chat was cleared since they came. */
  cleared?: string[];
  /** Nothing but the clock moved. */
  quiet?: boolean;
  /** It is of another save than the last one told. */
  otherSave?: boolean;
}

export const UNNAMED = 'me';
export const PREVIEW_OWNER = 'preview';

export const unknownTime = (): GameClock => ({
  hour: null,
  minute: null,
  dayNum: null,
  day_of_week: '',
  weather: '',
  season: '',
  temperature: null,
  night: false,
  event: '',
});

/** Whose phone it is, what time it is there, and who is in it. */
export const session: Session = {
  ownerId: null,
  ownerDoubted: false,
  ownerName: UNNAMED,
  clock: unknownTime(),
  contacts: [],
  known: {},
  nameCache: {},
  firstNames: {},
  zoiSwitches: 0,
};

export const clock: Readonly<GameClock> = session.clock;

/** In another save the same ids are other people. */
export function forgetNames(): void {
  for (const id of Object.keys(session.nameCache)) delete session.nameCache[id];
  session.firstNames = {};
}

/** Keeps how the game names somebody, and gives the full name; empty when it names nobody. */
export function learnName(id: string, person: (Named & { name?: string }) | null): string {
  const full = fullName(person ?? {}) || person?.name || '';
  const first = person?.first_name?.trim() ?? '';
  if (full) session.nameCache[id] = full;
  if (first !== firstWord(first)) session.firstNames[full] = first;
  return full;
}

/** The first name in a full name: its first word, unless the game has told of a longer one. */
export const firstNameIn = (full: string): string => session.firstNames[full.trim()] ?? firstWord(full);

/** Long lists ask for every row's contact. A changed list is always a new one. */
const indexes = new WeakMap<Contact[], Map<string, Contact>>();

export function contactById(id: string | number): Contact | null {
  const { contacts } = session;
  const byId =
    indexes.get(contacts) ??
    new Map([...contacts].reverse().map((contact) => [String(contact.entity_id), contact]));
  indexes.set(contacts, byId);
  return byId.get(String(id)) ?? null;
}

/** The owner's full name, or "" while it is unknown. */
export const knownOwnerName = (): string => (session.ownerName === UNNAMED ? '' : session.ownerName.trim());

export const ownerFirst = (): string => firstNameIn(knownOwnerName()) || 'Your Zoi';
