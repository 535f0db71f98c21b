/*
 * Cuts the answer to a player's text out of the chat and has that text answered again. `rerollDm`
 * refuses when there is no try to make, then `takeReplyOut` moves the messages after the player's
 * text into a `PendingTry`. That record is put on the chat's state before `startExchange` runs,
 * because a start with the reason 'reroll' picks it up from there.
 */
import { ensureIds } from '../../chatkit/thread/rules/ids';
import { render } from '../../chrome/screens';
import { textsOf } from '../../conversations/texts';
import { dmRerollInfo, EDIT_MAX, type RerollInfo } from '../../conversations/try-again';
import { cutAt } from '../../core/basics/text';
import type { RerollResult } from '../../core/door/types';
import { gameLoadSeq } from '../../core/host-env';
import { log } from '../../core/log';
import type { Conversation, Message } from '../../core/records/conversation';
import { chatOf } from '../store/chat-state';
import { holdStoredForm, type PendingTry } from '../store/held-form';
import { rememberDm } from '../store/remember';
import { startExchange } from './start';
import { takeBondBack } from './state/reply-bond';

/** Null when there is nothing new in `words`. */
function newWords(text: Message, words: unknown): string | null {
  const given = typeof words === 'string' ? words.trim() : '';
  // Trimmed first: 'Hi ' for a text that says 'Hi' gives null, and so does a blank or missing
  // value.
  return given && given !== text.t ? cutAt(given, EDIT_MAX) : null;
}

function takeReplyOut(
  conv: Conversation,
  { user, first, other, n }: RerollInfo,
  newText?: string,
): PendingTry {
  const edit = newWords(user, newText);
  // The player's text must be in `conv.msgs`: an index of -1 would make this take out the whole
  // chat.
  const backup = conv.msgs.splice(conv.msgs.indexOf(user) + 1);
  const taken = textsOf(backup);
  const texts = taken.map(({ t }) => t);
  const pending: PendingTry = {
    n: n + 1,
    tried: [...(first.rrTried ?? []), texts.join(' ')],
    texts,
    backup,
    remembered: (edit === null ? taken : [user, ...taken]).filter(({ mem }) => mem),
    userId: user.id,
    oldText: edit === null ? null : user.t,
    undone: takeBondBack(backup, user.from, other),
    seq: gameLoadSeq(),
    note: taken.find(({ usedNote }) => usedNote)?.usedNote ?? '',
    treat: taken.find(({ usedTreat }) => usedTreat)?.usedTreat ?? null,
    // Wrapped in a function because `unhold` is made from `pending` and has no value yet at this
    // point.
    unhold: () => unhold(),
  };
  const unhold = holdStoredForm(conv, pending);
  user.rc = 'delivered';
  // Each change of a memory saves the game, which from here on keeps the old reply.
  for (const text of pending.remembered) rememberDm(conv, text, false);
  // Comes after the loop, which for an edited text must still see its old words.
  if (edit !== null) Object.assign(user, { t: edit, edited: true });
  return pending;
}

/** Takes the newest reply out and has the player's text answered anew, with `newText` for its words if given. */
export function rerollDm(conv: Conversation, newText?: string): RerollResult {
  const info = dmRerollInfo(conv);
  if (!info) return { ok: false };
  if (info.left === 0) return { ok: false, left: 0 };
  ensureIds(conv.msgs);
  const pending = takeReplyOut(conv, info, newText);
  chatOf(info.key).pendingTry = pending;
  log.info('dm', 'player tried again', { conv: info.key, n: pending.n, edited: pending.oldText !== null });
  render();
  startExchange(conv, info.user.from, info.other, 'reroll');
  return { ok: true, n: pending.n, left: info.left - 1 };
}
