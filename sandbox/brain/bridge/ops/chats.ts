/*
 * Answers the phone's requests about chats. Requests under `talk.` work on the talk of the Zoi in
 * `owner` or on the exchange that is under way, while those under `threads.` go to the game's own
 * threads by the other Zoi's id. What the phone sent is checked first, and a bad value throws,
 * which refuses the request. `withText` and `withTalk` look the talk up anew for each request, and
 * `inThread` adds the redraw that shows a change on the game's screens.
 */
import { KINDS } from '../../../../src/chatkit/thread/bubbles/tapbacks';
import type { TapbackKind } from '../../../../src/core/records/conversation';
import { type Talk, type Text, talkOf } from '../../talk/chats';
import { answer, commit, holdBurst, send } from '../../talk/exchange';
import { react, toggleRemembered } from '../../talk/marks';
import { editText, tryAgain } from '../../talk/second-thoughts';
import { type Answers, door, fail, list, phone, text, zoi } from '../reach';

const DONE = { ok: true };

/**
 * An empty or missing kind becomes null, which takes a mark away. A kind in `KINDS` passes
 * unchanged, and anything else is refused.
 */
const tapback = (kind: TapbackKind | '' | null): TapbackKind | null =>
  !kind || KINDS.includes(kind) ? kind || null : fail('bad_request');

/**
 * No quote, or an empty one, becomes null. A value that is there but is not a string is refused.
 */
const quoted = (replyTo: unknown): string | null => (replyTo ? text(replyTo) : null);

/** A text that is gone by now is no failure: the phone's next snapshot lacks it too. */
function withText(owner: string, id: string, change: (talk: Talk, found: Text) => void): void {
  const talk = talkOf(owner);
  const found = talk?.msgs.find((message) => message.id === id);
  if (talk && found) change(talk, found);
}

/**
 * The result of `change` is itself the answer, so a callback that returns nothing answers with
 * undefined. Only a missing talk gives `ok: false` here.
 */
function withTalk<T>(owner: string, change: (talk: Talk) => T): T | { ok: false } {
  const talk = talkOf(owner);
  return talk ? change(talk) : { ok: false };
}

/** The game's own screens show what the phone did. */
function inThread(
  other: unknown,
  change: (threads: ReturnType<typeof door>['threads'], other: string) => unknown,
) {
  // The result is neither awaited nor looked at, so the redraw and the answer follow at once. If
  // the id is bad or `change` throws, nothing is redrawn.
  change(door().threads, zoi(other));
  phone().redraw();
  return DONE;
}

/**
 * `talk.remember` compares before it toggles: a text that is remembered already stays so when the
 * phone asks for `on: true` twice.
 */
export const chatAnswers: Answers<`talk.${string}` | `threads.${string}`> = {
  'talk.send': (args) =>
    send(text(args.text), quoted(args.replyTo), text(args.id)) ? DONE : fail('not_sent'),
  'talk.react': ({ id, kind }, owner) => withText(owner, id, (_, found) => react(found, tapback(kind))),
  'talk.remember': ({ id, on }, owner) =>
    withText(owner, id, (talk, found) => Boolean(found.mem) !== Boolean(on) && toggleRemembered(talk, found)),
  'talk.retry': (_, owner) =>
    withTalk(owner, (talk) => talk.msgs.some(({ rc }) => rc === 'failed') && answer(talk)),
  'talk.hold': holdBurst,
  'talk.reroll': (args, owner) => withTalk(owner, (talk) => ({ ok: tryAgain(talk, text(args.text ?? '')) })),
  'talk.edit': (args, owner) => withTalk(owner, (talk) => ({ ok: editText(talk, args.id, text(args.text)) })),
  'talk.fold': ({ all }) => door().chat.foldTalk(all === true),
  'talk.seen': (_, owner) =>
    withTalk(owner, (talk) => {
      // Set before `commit`, which would otherwise run with the old count.
      talk.unread = 0;
      commit();
    }),
  async 'talk.clear'({ who }) {
    await door().chat.clearTalk(zoi(who));
    return DONE;
  },

  'threads.open': ({ other }) => inThread(other, (threads, id) => threads.open(id)),
  // A text may wait minutes behind an answer, so it counts as taken at once.
  'threads.send': (args) =>
    inThread(args.other, (threads, id) =>
      threads.send(id, text(args.text), quoted(args.replyTo), text(args.id)),
    ),
  'threads.retry': ({ other }) => inThread(other, (threads, id) => threads.retry(id)),
  'threads.markRead': ({ other }) => inThread(other, (threads, id) => threads.markRead(id)),
  'threads.react': ({ other, id: message, kind }) =>
    inThread(other, (threads, id) => threads.react(id, message, tapback(kind))),
  'threads.remember': ({ other, id: message, on }) =>
    inThread(other, (threads, id) => threads.remember(id, message, on === true)),
  'threads.hold': ({ other }) => door().threads.hold(zoi(other)),
  'threads.reroll': (args) => door().threads.reroll(zoi(args.other), args.text ? text(args.text) : undefined),
  // It takes several keys and has to wait for the clearing, so it does not go through `inThread`.
  // All keys are checked before the first is cleared, and the redraw comes after, when the threads
  // are gone.
  async 'threads.clear'({ keys }) {
    await door().threads.clear(list(keys).map(text));
    phone().redraw();
    return DONE;
  },
};
