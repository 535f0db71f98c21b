/*
 * Gives the host groups harmless answers, so that a screen can call them before a host has put its
 * own in place. `provide` swaps a whole group at once, and the door registers a want for each key
 * here.
 */
import type { HostGroups } from './types';

const nothing = (): void => {};

/** What the door answers until the host has provided a group. */
export const placeholders: HostGroups = {
  threads: {
    list: () => [],
    get: () => null,
    open: () => null,
    enter: () => null,
    unreadCount: () => 0,
    activity: () => ({ typing: false, typingFade: false, idle: true }),
    writing: () => null,
    damaged: () => false,
    send: () => Promise.resolve(),
    retry: nothing,
    reroll: () => ({ ok: false }),
    hold: nothing,
    markRead: nothing,
    tidy: nothing,
    react: nothing,
    remember: nothing,
    showThought: nothing,
    clear: nothing,
  },
  people: {
    played: () => '',
    tooYoung: () => false,
    goneSet: () => Promise.resolve({}),
    isGone: () => false,
    askName: nothing,
    contactsRead: () => true,
    refreshContacts: () => Promise.resolve(),
    // No age is known yet, so no romance is allowed, just as `tooYoung` above calls nobody too
    // young.
    romanceAgesOk: () => false,
  },
  pictures: { sources: () => [], hasPhoto: () => false, setPhoto: () => 'That could not be saved.' },
  setUp: {
    aiReady: () => true,
    aiChosen: () => true,
    enterSends: () => true,
    setEnterSends: nothing,
    spellOn: () => true,
    setSpellOn: nothing,
    settingsRead: () => true,
  },
};
