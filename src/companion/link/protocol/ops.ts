/**
 * Every request that the phone app makes of the game: its arguments, its answer, its policy and its time-out.
 * Both ends compile against this table, so a new line here asks for its answer in the game's end.
 */
import type { BondEdit, BondStart } from '../../../core/brain/bond';
import type { ChatBrain } from '../../../core/brain/chat';
import type { ProfilePatch } from '../../../core/brain/memory';
import type { PhoneCalendar } from '../../../core/brain/modules';
import type { Belief, KnownItem, NewKnowledge } from '../../../core/brain/news';
import type { Likes, Looks, Traits } from '../../../core/brain/voice';
import type { Boxes } from '../../../core/door/memory-edit';
import type { Params } from '../../../core/host-env';
import type { TapbackKind } from '../../../core/records/conversation';
import type { ProviderInfo } from '../../../core/records/provider-info';
import type { Connection, Settings } from '../../../core/records/settings-record';
import type { CallStart, Prep, SpokenAnswer, TurnSaid, TurnTiming } from './calls';
import { type Context, type NoArgs, type Op, type Outcome, op, type Policy, REQUEST_MS } from './op';
import type { Snapshot, Told } from './snapshot';

type Id = { id: string };
type Other = { other: string };
type About<More = NoArgs> = { about: string } & More;
type Value = About<{ value: string }>;
/** What the game may hold without newer words; if it holds anything else, it leaves them. Blanks don't count. */
type KnownWords = { was?: string[] };
type Text = Id & { text: string; replyTo?: string | null };
type Tapback = Id & { kind: TapbackKind | '' | null };
type Mark = Id & { on: boolean };
type Known<Patch> = { key: string; patch: Patch };
type Chat<Member extends keyof ChatBrain> = Told<ChatBrain[Member]>;

/** An answer of the maker's service, passed on. Status 0: it was not reached. */
interface ServiceAnswer {
  status: number;
  body: unknown;
}

interface PrivacyAnswer extends ServiceAnswer {
  forgot?: boolean;
  cleared?: boolean;
  backupsKept?: unknown;
  backupsElsewhere?: unknown;
}

/** For whatever waits for the AI, and for a call: one that the phone gave up would go on in the game. */
const AI_MS = 60_000;
/** A large save is megabytes, which a weak connection carries slowly. */
const WHOLE_STATE_MS = 60_000;

export const OPS = {
  hello: op<NoArgs, { snapshot?: Snapshot }>('direct', WHOLE_STATE_MS),
  'cfg.update': op<{ patch: Settings }>('pending'),
  /** The game answers a short list of reads, and refuses every other command. */
  cli: op<{ cmd: string; params: Params }>(),

  'talk.send': op<Text>('queued'),
  'talk.react': op<Tapback>('queued'),
  'talk.remember': op<Mark>('queued'),
  'talk.retry': op('queued unsaid'),
  'talk.seen': op('queued unsaid'),
  'talk.hold': op(),
  'talk.reroll': op<{ text: string }, Outcome>(),
  'talk.edit': op<Id & { text: string }, Outcome>(),
  'talk.clear': op<{ who: string }, Outcome>('now or never'),
  'talk.fold': op<{ all: boolean }, boolean>('direct', AI_MS),

  'threads.open': op<Other>('queued unsaid'),
  'threads.send': op<Other & Text>('queued'),
  'threads.retry': op<Other>('queued unsaid'),
  'threads.reroll': op<Other & { text?: string }, Outcome>(),
  'threads.markRead': op<Other>('queued unsaid'),
  'threads.react': op<Other & Tapback>('queued'),
  'threads.remember': op<Other & Mark>('queued'),
  'threads.clear': op<{ keys: string[] }, Outcome>('now or never'),
  'threads.hold': op<Other>(),

  'memory.setNickname': op<Value & KnownWords>('queued'),
  'memory.setNotes': op<Value & KnownWords>('queued'),
  'memory.setOpinion': op<About<{ text: string; by: string }> & KnownWords>('queued'),
  'memory.saveProfile': op<Id & { patch: ProfilePatch }>('queued'),
  'memory.saveContact': op<Id & { by: string }>('queued'),
  'memory.removeContact': op<Id>('queued'),
  'memory.addItem': op<About<{ text: string; opts?: { pinned?: boolean; day?: string } }>>('queued'),
  'memory.setItemTexts': op<About<{ value: Boxes; was?: Boxes }>>('queued'),
  /** With `pinned` the pin travels as a state, so that a request delivered twice does not flip it back. */
  'memory.togglePin': op<Value & { pinned?: boolean }>('queued'),
  'memory.removeItem': op<Value>('queued'),
  'memory.removeItemByText': op<Value>('queued'),
  'memory.setSummary': op<Value & KnownWords>('queued'),
  'memory.forget': op<About, Outcome>('now or never'),
  'memory.forgetAll': op<NoArgs, Outcome>('now or never'),
  'memory.fold': op<{ key: string; force: boolean }, boolean>('direct', AI_MS),

  feelings: op<{ id: string | number }, Chat<'feelingsData'>>(),
  'bond.get': op<Id, Chat<'bondGet'>>(),
  'bond.set': op<Id & { key: BondStart; custom?: BondEdit }, Outcome>(),
  'bond.edit': op<Id & { edit: BondEdit }, Outcome>(),
  /** Null resets everyone. */
  'bond.reset': op<{ id: string | null }, Outcome & { count: number }>(),
  gameMem: op<Id & { other?: string }, Chat<'gameMemories'>>(),
  traits: op<Id, Traits | null>(),
  looks: op<Id & { name: string }, Looks>(),
  facts: op<Id, Chat<'profileFacts'>>(),
  likes: op<Id, Likes | null>(),

  calendar: op<Id, PhoneCalendar | null>(),
  'plan.cancel': op<Id>(),
  knows: op<Id, KnownItem[]>(),
  'knows.set': op<Id & Known<{ believes: Belief }>>(),
  'knows.forget': op<Id & { key: string }>(),
  'knows.item': op<Known<{ text: string }>>(),
  'knows.add': op<Id & { item: NewKnowledge }>(),
  'knows.unlink': op<{ key: string; who: string; on: boolean }>(),

  /** Without `data` there is no portrait yet. */
  portrait: op<Id, { data?: string; crop?: { x: number; y: number; z: number } }>(),
  /** `data` is a JPEG in Base64, or empty to remove the photo. */
  'photo.set': op<Id & { data: string }, (Outcome & { waiting?: boolean }) | null>('until answered'),

  'provider.info': op<NoArgs, ProviderInfo & { edition: string; keysPending: boolean }>(),
  'provider.use': op<Id, Outcome>(),
  'provider.model': op<{ model: string }, Outcome>(),
  'provider.models': op<Partial<Id> & Connection, Outcome & { models: string[]; current: string }>(),
  'provider.test': op<Id & Connection, Outcome & { ms: number; reply?: string; why?: string }>(
    'direct',
    45_000,
  ),
  'provider.cloudSave': op<Connection & { tier?: string; reset?: boolean }, Outcome>(),
  'provider.savePreset': op<
    Omit<Connection, 'timeoutS'> & { timeoutS?: string; name: string; asNew: boolean; was: string },
    Outcome & { name?: string; openKey?: boolean }
  >(),
  'provider.delete': op<Id, Outcome>(),
  'provider.unlink': op(),
  'voice.key': op<NoArgs, { key: string }>(),
  privacy: op<{ op: 'status' | 'request' | 'cancel'; scope?: string; clearLocal?: boolean }, PrivacyAnswer>(),
  usage: op<NoArgs, ServiceAnswer>(),
  strikes: op<NoArgs, ServiceAnswer>(),

  'call.start': op<Partial<Other> & { dir?: 'out' }, CallStart>('direct', AI_MS),
  /** These two name a ring; the rest name a call. */
  'call.answer': op<Id, CallStart>('direct', AI_MS),
  'call.decline': op<Id, Outcome>(),
  'call.pickup': op<Id>(),
  'call.open': op<Id, SpokenAnswer>('direct', AI_MS),
  'call.say': op<Id & { text: string }, SpokenAnswer>('direct', AI_MS),
  'call.alert': op<Id, SpokenAnswer & { none?: boolean }>('direct', AI_MS),
  'call.prep': op<Id & { text: string }, Prep>(),
  'call.done': op<Id & TurnSaid, SpokenAnswer>(),
  'call.abort': op<Id & Partial<TurnSaid>>(),
  'call.timing': op<Id & { t: TurnTiming }>(),
  'call.end': op<Id>(),
  'call.delete': op<Id>('queued'),
  'voice.set': op<{ voice: string; speed: number; lang?: string }, Outcome | null>(),
  'voice.save': op<{ name: string; voice: string; speed: number }, Outcome | null>(),
  'voice.delete': op<Id>(),

  // A shipped build never sends these.
  'dev.talk': op<{ tool: string }, { needs?: boolean; done?: boolean } | null>(),
  'dev.click': op<Id, { text?: string; label?: string } | null>(),
  'dev.pro': op<{ tool: string }, { text?: string } | null>(),
};

export type OpName = keyof typeof OPS;

type TypesOf<Name extends OpName> = NonNullable<(typeof OPS)[Name]['types']>;
export type ArgsOf<Name extends OpName> = TypesOf<Name>['args'] & { context?: Context };
export type ResultOf<Name extends OpName> = TypesOf<Name>['result'];

const RULES = new Map<string, Op<unknown, unknown>>(Object.entries(OPS));

const withPolicy = (policy: Policy): string[] =>
  [...RULES.keys()].filter((name) => RULES.get(name)?.policy === policy);

export const UNSAID: ReadonlySet<string> = new Set(withPolicy('queued unsaid'));
export const QUEUEABLE: ReadonlySet<string> = new Set([...withPolicy('queued'), ...UNSAID]);

/** The ops to which the sending layer adds the save and the Zoi on screen. */
export const FOR_A_ZOI = /^(threads|talk|memory|call)\./;

export const timeoutOf = (name: string): number => RULES.get(name)?.timeoutMs ?? REQUEST_MS;
