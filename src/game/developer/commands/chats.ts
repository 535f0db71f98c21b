/** The commands that send texts, set and lift blocks, and tidy up afterwards. */
import { setStatus } from '../../../chrome/kit/states';
import { render } from '../../../chrome/screens';
import { blockStatus } from '../../../conversations/blocks';
import { firstName } from '../../../conversations/names';
import { $ } from '../../../core/basics/dom';
import { saveGame } from '../../../core/host-env';
import { services } from '../../../core/services';
import { session } from '../../../core/session';
import { sendText } from '../../exchange/send';
import { blockPair } from '../../social/blocks/block';
import { blocksOnMe, dmGoodWord, type PleaCandidate } from '../../social/blocks/good-words';
import { unblockPair } from '../../social/blocks/unblock';
import { convos, getConv, push } from '../../store/records';
import { showThread } from './screens';
import { type Commands, type Id, refuse } from './table';

/**
 * `dmLast` cuts its list of chat keys here without saying so, so twelve keys in an answer can mean
 * that there are more.
 */
const KEYS_LISTED = 12;
const LAST_MESSAGES = 6;
/**
 * Matched against a memory's text, case included. The second phrase needs "number" somewhere after
 * "blocked" and a space, on the same line.
 */
const TEST_MEMORY = /spoke up for|blocked .*number/;
const TEST_NOTE = /blocked|put in a good word|could not get to/;

/**
 * The tool may send the friend as a number, and there may be no owner yet, so both are turned into
 * strings first.
 */
const reachable = (friend: Id) => blocksOnMe(session.ownerId ?? '', String(friend));

/** A player asks for a good word in a text; this is the command line's short cut. */
function askGoodWord(friend: string, { id, name, conv }: PleaCandidate): void {
  const chat = services.HalcyraChat;
  if (!chat?.pleadForPlayer) return;
  const first = firstName(null, friend);
  setStatus($('pf-status'), `${first} will talk to ${name}.`);
  chat.pleadForPlayer(id, friend, first, '', name, {
    settle: conv && (() => dmGoodWord(conv, friend, first, '')),
    // The note goes into the player's thread with the friend, not the one with the blocker. Its
    // words match `TEST_NOTE`, so `tidy` can find it later; change the two together.
    failed() {
      const withFriend = getConv(friend, true);
      if (withFriend) push(withFriend, friend, 'note', `${first} could not get to ${name}`);
      saveGame();
      render();
    },
  });
}

/** Gives how many went. */
function removeFrom<T>(list: T[], goes: (entry: T) => boolean): number {
  const before = list.length;
  // The list is emptied and refilled in place because it belongs to the store, and a new array
  // would leave the stored one as it was. With five entries of which two go, three are put back
  // and the result is 5 - 3 = 2.
  list.splice(0, before, ...list.filter((entry) => !goes(entry)));
  return before - list.length;
}

function tidy({ ids = [] }: { ids?: Id[] }) {
  const [people, memory] = [ids.map(String), services.HalcyraMemory];
  let gone = 0;
  // Memories are kept per direction, so both orders of a pair are visited: ids 1 and 2 give
  // `mem('1', '2')` and `mem('2', '1')`.
  for (const owner of people)
    for (const about of people.filter((other) => other !== owner))
      gone += removeFrom(memory?.mem(owner, about, false)?.items ?? [], ({ t }) => TEST_MEMORY.test(t));
  // A chat is touched when everybody in it is on the list; one member from outside keeps the whole
  // chat as it is.
  for (const conv of Object.values(convos()).filter((chat) => chat.ids.every((id) => people.includes(id)))) {
    gone += removeFrom(conv.msgs, ({ k, t }) => k === 'note' && TEST_NOTE.test(t));
    // This forgets the block times but leaves `conv.block` alone, so a block still in force has to
    // be lifted with `endBlock`.
    delete conv.blockTimes;
  }
  memory?.save?.();
  saveGame();
  return { gone };
}

export const chatCommands: Commands = {
  dmLast({ a = '', b = '', count }: { a?: Id; b?: Id; count?: number }) {
    // A count of 0 falls back to six as well, since `slice(-0)` would return the whole chat. The
    // chat of `b` wins, and `a` is used when `b` has none.
    const last = (getConv(b) ?? getConv(a))?.msgs.slice(-(count || LAST_MESSAGES)) ?? [];
    return {
      owner: session.ownerId,
      keys: Object.keys(convos()).slice(0, KEYS_LISTED),
      msgs: last.map(({ from, k, t, ai }) => ({ from, k, t, ai: Boolean(ai) })),
    };
  },
  dmSend({ to, text }: { to: Id; text: string }) {
    showThread(to);
    // The sending is not awaited, so `sent` means started: read the outcome later with `dmLast`.
    void sendText(String(to), { text });
    return { sent: true };
  },

  block({ id, friend = '' }: { id: Id; friend?: Id }) {
    const conv = getConv(id);
    return {
      block: conv?.block ?? null,
      times: conv?.blockTimes ?? null,
      status: blockStatus(conv, session.ownerId),
      words: reachable(friend).map((blocker) => ({ id: blocker.id, name: blocker.name })),
    };
  },
  zoiBlocks({ id, why }: { id: Id; why?: string }) {
    const conv = getConv(id, true);
    // A block already in force is left untouched, whoever set it.
    if (conv && session.ownerId && !conv.block) blockPair(conv, String(id), session.ownerId, why || 'a test');
  },
  endBlock({ id }: { id: Id }) {
    const conv = getConv(id);
    // Lifting one block may leave another in `conv.block`, hence the loop. It ends only once
    // `unblockPair` leaves that field empty.
    while (conv?.block) unblockPair(conv, 'a test');
  },
  askWord({ id, friend }: { id: Id; friend: Id }) {
    const blocker = reachable(friend).find((one) => one.id === String(id));
    if (!blocker) refuse('no block a good word can reach');
    askGoodWord(String(friend), blocker);
    return { to: blocker.name };
  },
  tidy,
};
