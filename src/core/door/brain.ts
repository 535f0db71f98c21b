/*
 * Gives the rest of the program one set of functions, in groups, for reaching the brain objects
 * held in `services`. Most members pass their call on to the brain object and put a fallback in
 * place of a missing answer. The edits at the end of the memory group instead fetch a record and
 * hand it to a function of `memory-edit`. Nothing is looked up while this module loads, so a brain
 * object may be registered later.
 */
import type { Brain } from '../brain';
import type { MemoryRecord } from '../brain/memory';
import type { MemoryLength, Settings } from '../records/settings-record';
import { services } from '../services';
import * as edits from './memory-edit';
import type { BrainGroups, Member } from './types';

const BRAIN_OF = {
  chat: 'HalcyraChat',
  memory: 'HalcyraMemory',
  voice: 'HalcyraVoice',
  looks: 'HalcyraLooks',
} as const;

/**
 * Makes the door's members for one brain object, which each of them looks up at the moment of its call. One that
 * is missing or gives nothing answers as `nothingThere` does. A promise of nothing is a read that failed, and stays so.
 */
function forwardTo<Name extends keyof Brain>(name: Name) {
  // The brain's name is bound first, so that the key is checked against that brain's own members.
  return <Key extends keyof Brain[Name], Nothing>(
    key: Key,
    nothingThere: () => Nothing,
    maxArgs = Infinity,
  ) =>
    (...args: Parameters<Member<Name, Key>>): ReturnType<Member<Name, Key>> | Nothing => {
      const brain = services[name] as Brain[Name] | undefined;
      const member = brain?.[key];
      // Taking the member off its object loses `this`, so `apply` gives it back. An error it
      // throws is not caught here.
      const answer = typeof member === 'function' ? member.apply(brain, args.slice(0, maxArgs)) : null;
      // Only null and undefined take the fallback: false, 0 and an empty text are real answers and
      // pass through.
      return answer ?? nothingThere();
    };
}

const chat = forwardTo('HalcyraChat');
const memory = forwardTo('HalcyraMemory');
const voice = forwardTo('HalcyraVoice');
const looks = forwardTo('HalcyraLooks');

/**
 * Fallbacks are functions, so a list or object is made anew for each call and a caller that
 * changes it cannot affect the next one.
 */
const nothing = (): void => {};
const later = <T>(value: T): Promise<T> => Promise.resolve(value);
const laterNull = () => later(null);
const notDone = () => later({ ok: false });

/**
 * The record is fetched at each call. Where none is found the edit does nothing, and the caller is
 * not told.
 */
function edit<Args extends unknown[]>(change: (record: MemoryRecord, ...args: Args) => void, create = false) {
  return (owner: string, about: string, ...args: Args): void => {
    const record = services.HalcyraMemory?.mem(owner, about, create);
    if (record) change(record, ...args);
  };
}

/**
 * Starts as an empty object, so before the first answer a caller finds no keys rather than null.
 */
let lastSettings: Readonly<Settings> = {};

/** A change is made from what this gives: without the last answer, one failed read could lose a saved key. */
function settings(): Readonly<Settings> {
  lastSettings = services.HalcyraChat?.getCfg?.() ?? lastSettings;
  return lastSettings;
}

/**
 * The number after a fallback is how many arguments are passed on. `unread` passes none, so it can
 * serve as a callback without the callback's arguments reaching the brain. Without a number, all
 * of them go through.
 */
export const brainGroups: BrainGroups = {
  cfg: {
    get: settings,
    update: chat('update', nothing, 1),
  },
  chat: {
    unread: chat('unread', () => false, 0),
    historyLength: chat('historyLength', () => 0, 0),
    talkChats: chat('talkChats', () => later([]), 0),
    feelingsData: chat('feelingsData', laterNull, 1),
    bondGet: chat('bondGet', laterNull, 1),
    bondSet: chat('bondSet', notDone, 3),
    bondEdit: chat('bondEdit', notDone, 2),
    bondReset: chat('bondReset', () => ({ ok: false, count: 0 }), 1),
    gameMemories: chat('gameMemories', laterNull, 2),
    clearTalk: chat('clearTalk', nothing, 1),
    foldTalk: chat('foldTalk', () => false, 1),
  },
  voice: {
    traits: voice('traits', laterNull, 1),
    likesNow: voice('likesNow', laterNull, 1),
  },
  looks: {
    parts: looks('parts', () => later({}), 2),
  },
  memory: {
    nickname: memory('nickname', () => ''),
    savedContacts: memory('savedContacts', (): string[] => []),
    savedBy: memory('savedBy', () => ''),
    opinion: memory('opinion', () => null),
    notes: memory('notes', () => ''),
    profile: memory('profile', () => ({})),
    memList: memory('memList', () => []),
    cost: memory('cost', () => null),
    // `create` is fixed to false, so looking at a pair never asks for a new record.
    mem: (owner: string, about: string) => services.HalcyraMemory?.mem(owner, about, false) ?? null,
    length: (length: MemoryLength) => {
      // `LENGTHS` is a table and not a function, so `memory()` would always answer with its
      // fallback. Without the brain the length is 16.
      const lengths = services.HalcyraMemory?.LENGTHS;
      return lengths ? lengths[length] : 16;
    },
    saveContact: memory('saveContact', () => false, 3),
    setNickname: memory('setNickname', nothing),
    saveProfile: memory('saveProfile', nothing),
    setNotes: memory('setNotes', nothing),
    setOpinion: memory('setOpinion', nothing),
    removeContact: memory('removeContact', nothing),
    forget: memory('forget', nothing),
    forgetAll: memory('forgetAll', nothing),
    addItem: memory('addItem', nothing),
    maybeFoldConv: memory('maybeFoldConv', nothing),
    save: memory('save', nothing),
    togglePin: edit(edits.togglePin),
    removeItem: edit(edits.removeItem),
    removeItemByText: edit(edits.removeItemByText),
    setSummary: edit(edits.setSummary, true),
    setItemTexts: edit(edits.setItemTexts),
  },
};

/**
 * The members above exist whether or not a brain does, so this asks the brain object itself. A
 * member that is not a function counts as absent, as it does when a call is forwarded.
 */
export function brainHas(group: string, name: string): boolean {
  const brain: object | undefined = services[BRAIN_OF[group as keyof typeof BRAIN_OF]];
  // The check for undefined must come first, because `Reflect.get` throws on anything but an
  // object.
  return brain !== undefined && typeof Reflect.get(brain, name) === 'function';
}
