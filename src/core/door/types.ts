import type { Brain } from '../brain';
import type { MemoryRecord } from '../brain/memory';
import type { Conversation, TapbackKind } from '../records/conversation';
import type { MemoryLength, Settings } from '../records/settings-record';
import type { SessionPush } from '../session';
import type { Boxes } from './memory-edit';

/** The data and the actions behind the screens. Each host puts its own implementation behind it. */
export interface Door extends BrainGroups, HostGroups {
  session: {
    _fn: ((session: SessionPush) => void) | null;
    /** Makes this the one handler of the sessions that the game pushes to the phone app. */
    bind(handler: (session: SessionPush) => void): void;
    apply(session?: SessionPush): void;
  };
  /** Puts a whole group in place. */
  provide<Group extends keyof HostGroups>(group: Group, members: HostGroups[Group]): void;
  /** Whether that part of the brain is there, for screens that draw only what can be answered. */
  has(group: string, name: string): boolean;
}

/** Answered by the host itself: in the game from the save and the town, on the phone from the replica. */
export interface HostGroups {
  threads: Threads;
  people: People;
  pictures: Pictures;
  setUp: SetUp;
}

export interface RerollResult {
  ok: boolean;
  n?: number;
  left?: number;
  why?: string;
}

/** What is going on in a chat right now. */
export interface ChatActivity {
  /** The other Zoi's typing dots show. */
  typing: boolean;
  /** The dots went for a pause only, and ease out. */
  typingFade: boolean;
  /** No answer is being written, waited for or acted on. */
  idle: boolean;
}

/** The played Zoi's direct messages, each chat named by the other Zoi's id. Read the records, never change them. */
export interface Threads {
  /** Newest first. */
  list(): Conversation[];
  get(other: string): Conversation | null;
  /** Like `get`, but makes the chat when it is missing. */
  open(other: string): Conversation | null;
  /** The player goes into the chat: it is opened, learns both names, and no longer counts as unread. */
  enter(other: string): Conversation | null;
  unreadCount(): number;
  activity(other: string): ChatActivity;
  /** The played Zoi's words so far while the answer is being written as them; else null. */
  writing(other: string): string | null;
  /** Parts of the saved chats could not be read at this load. */
  damaged(): boolean;
  /** Only the game's end of the phone link passes `id`. */
  send(other: string, text: string, replyTo?: string | null, id?: string): unknown;
  retry(other: string): void;
  reroll(other: string, text?: string): RerollResult | Promise<RerollResult>;
  /** The player is still typing, so a burst that is gathering waits for the next text. */
  hold(other: string): void;
  markRead(other: string): void;
  /** Makes the chat fit to draw: every message has words and an id. */
  tidy(other: string): void;
  react(other: string, msgId: string, kind: TapbackKind | '' | null): void;
  remember(other: string, msgId: string, on: boolean): void;
  showThought(other: string, msgId: string, open: boolean): void;
  /** The played Zoi blocks the other. Only the game has it; the screens go through `askBlock`. */
  block?(other: string): void;
  /** Lifts the played Zoi's block on the other. Only the game has it. */
  unblock?(other: string): void;
  clear(keys: string[]): unknown;
}

export interface People {
  /**
   * Names the save and the Zoi that a change made now would be for: ids repeat across saves. "" while there is no
   * save or nobody is played. On the phone it turns before the screens do, as the data does.
   */
  played(): string;
  /** False while the age is unread. */
  tooYoung(id: string): boolean;
  /** Id to name of the Ruza who have died. */
  goneSet(bg?: boolean): Promise<Record<string, string>>;
  /** By the last read; never waits. */
  isGone(id: string): boolean;
  /** Looks for a name that a screen lacks, and redraws when it comes. */
  askName(id: string): void;
  /** False while the game has not said who is in the played Zoi's phone. */
  contactsRead(): boolean;
  /** Reads them again; a `quiet` read redraws only when they changed. The phone app is told, and reads nothing. */
  refreshContacts(quiet?: boolean): Promise<void>;
  /** False while an age is unread, and always in the phone app. */
  romanceAgesOk(a: string, b: string): boolean;
}

export interface Pictures {
  /** The addresses to try for a Zoi's picture, best first. */
  sources(id: string): string[];
  /** The Zoi's picture is one that the player chose. */
  hasPhoto(id: string): boolean;
  /** An empty photo removes it. Gives the words of a failure, if it fails at once. */
  setPhoto(id: string, photo: string): string;
}

/** What the player has set up, where the two hosts know it in different ways. */
export interface SetUp {
  aiReady(): boolean;
  /** Some provider has been named, complete or not. The phone, which never holds its address, answers as `aiReady`. */
  aiChosen(): boolean;
  /** Each device has its own choice of these two. */
  enterSends(): boolean;
  setEnterSends(on: boolean): void;
  spellOn(): boolean;
  setSpellOn(on: boolean): void;
  /** False while the stored settings are still on their way. */
  settingsRead(): boolean;
}

type AnyFunction = (...args: never[]) => unknown;
export type Member<Name extends keyof Brain, Key extends keyof Brain[Name]> = Extract<
  Brain[Name][Key],
  AnyFunction
>;

/** The brain's member of that name; without one the answer is `Nothing`. */
type Forwarded<Name extends keyof Brain, Key extends keyof Brain[Name], Nothing> = (
  ...args: Parameters<Member<Name, Key>>
) => ReturnType<Member<Name, Key>> | Nothing;

type Chat<Key extends keyof Brain['HalcyraChat'], Nothing = never> = Forwarded<'HalcyraChat', Key, Nothing>;
type Memory<Key extends keyof Brain['HalcyraMemory'], Nothing = never> = Forwarded<
  'HalcyraMemory',
  Key,
  Nothing
>;
type MemoryEdit<Args extends unknown[]> = (owner: string, about: string, ...args: Args) => void;

/** Answered by the brain's objects, or on the phone by the substitutes that stand under their names. */
export interface BrainGroups {
  cfg: {
    get(): Settings;
    update(patch: Settings): unknown;
  };
  chat: {
    unread: Chat<'unread'>;
    historyLength: Chat<'historyLength'>;
    talkChats: Chat<'talkChats'>;
    feelingsData: Chat<'feelingsData', Promise<null>>;
    bondGet: Chat<'bondGet', Promise<null>>;
    bondSet: Chat<'bondSet'>;
    bondEdit: Chat<'bondEdit'>;
    bondReset: Chat<'bondReset'>;
    gameMemories: Chat<'gameMemories', Promise<null>>;
    clearTalk: Chat<'clearTalk', void>;
    foldTalk: Chat<'foldTalk', boolean>;
  };
  voice: {
    traits: Forwarded<'HalcyraVoice', 'traits', Promise<null>>;
    likesNow: Forwarded<'HalcyraVoice', 'likesNow', Promise<null>>;
  };
  looks: {
    parts: Forwarded<'HalcyraLooks', 'parts', never>;
  };
  memory: {
    nickname: Memory<'nickname'>;
    savedContacts: Memory<'savedContacts'>;
    savedBy: Memory<'savedBy'>;
    opinion: Memory<'opinion', null>;
    notes: Memory<'notes'>;
    profile: Memory<'profile'>;
    memList: Memory<'memList'>;
    cost: Memory<'cost', null>;
    /** Never makes a record. */
    mem(owner: string, about: string): MemoryRecord | null;
    /** How many recent texts a chat sends word for word. */
    length(length: MemoryLength): number | undefined;
    saveContact: Memory<'saveContact'>;
    setNickname: Memory<'setNickname', void>;
    saveProfile: Memory<'saveProfile', void>;
    setNotes: Memory<'setNotes', void>;
    setOpinion: Memory<'setOpinion', void>;
    removeContact: Memory<'removeContact', void>;
    forget: Memory<'forget', void>;
    forgetAll: Memory<'forgetAll', void>;
    addItem: Memory<'addItem', void>;
    maybeFoldConv: Memory<'maybeFoldConv', void>;
    /** Stores what the five edits below have changed in place. */
    save: Memory<'save', void>;
    togglePin: MemoryEdit<[text: string]>;
    removeItem: MemoryEdit<[text: string]>;
    removeItemByText: MemoryEdit<[text: string]>;
    setSummary: MemoryEdit<[text: string]>;
    setItemTexts: MemoryEdit<[texts: Boxes, was?: Boxes]>;
  };
}
