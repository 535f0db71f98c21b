/*
 * Draws the chats on the played Zoi's phone. Each redraw takes the conversations from
 * `door.threads`, turns those with a message to preview into plain lines, and hands these to a
 * kept list that builds its rows with `chatRow`. A tap on a row goes through `openThread`. The
 * notes for no owner, no chats and damaged chats are set in the same pass, so they follow the same
 * state as the rows.
 */
import { clockText } from '../../chatkit/thread/rules/clock';
import { dayLabel } from '../../chatkit/thread/rules/days';
import { keptList } from '../../chrome/kept-rows';
import { nav } from '../../chrome/nav';
import { defineScreen } from '../../chrome/screens';
import { shownName } from '../../conversations/names';
import { otherId } from '../../conversations/pair';
import { previewOf } from '../../conversations/texts';
import { $, el, setHidden, setNote, setText } from '../../core/basics/dom';
import { door } from '../../core/door';
import { IN_GAME } from '../../core/host-env';
import type { Conversation, Message } from '../../core/records/conversation';
import { clock, ownerFirst, session } from '../../core/session';
import { avatar } from '../../world/portraits/avatar';
import { portraitSources } from '../../world/portraits/sources';
import { openThread } from './open-thread';

const WEEK_DAYS = 7;
const DAMAGED = 'Parts of your saved chats could not be read. They are kept aside in your save.';

/** The time for a text of today, then "Yesterday", "Mon" and "12 days ago". */
export function listWhen({ day, time }: Pick<Message, 'day' | 'time'>): string {
  const today = clock.dayNum;
  // A text without a day, a clock without one, and a day that is not in the past all fall back to
  // the time.
  if (typeof day !== 'number' || typeof today !== 'number' || day >= today) return clockText(time);
  const ago = today - day;
  if (ago === 1) return 'Yesterday';
  const counted = `${ago} days ago`;
  // With today at 12, a text of day 9 is 3 days old and a label such as "Wednesday" becomes "Wed";
  // one of day 2 stays "10 days ago". `dayLabel` may itself answer with the counted form, and the
  // comparison keeps that from being cut to "3 d".
  const named = ago < WEEK_DAYS ? dayLabel(day, { day: today, weekday: clock.day_of_week }) : counted;
  return named === counted ? counted : named.slice(0, 3);
}

/**
 * An empty list leaves the count out instead of saying "0 chats".
 */
function ownerLine(chats: number): string {
  const phone = `${ownerFirst()}'s phone`;
  return chats === 0 ? phone : `${phone} · ${chats} ${chats === 1 ? 'chat' : 'chats'}`;
}

/**
 * Gathers what a row shows, so `chatRow` can build it from the line alone without going back to
 * the conversation.
 */
function chatLine(conv: Conversation, newest: Message) {
  const other = otherId(conv);
  return {
    other,
    name: shownName(conv, other),
    when: listWhen(newest),
    mine: newest.from === session.ownerId,
    words: newest.t,
    unread: Boolean(conv.unread[session.ownerId ?? '']),
    sources: portraitSources(other),
  };
}

type ChatLine = ReturnType<typeof chatLine>;

function chatRow({ other, name, when, mine, words, unread, sources }: ChatLine): HTMLElement {
  const top = el('span', 'row-top');
  top.append(el('span', 'row-name one-line', name), el('span', 'row-time', when));
  const preview = el('span', 'row-preview one-line');
  // Only the words themselves say from which side they are read.
  if (mine) preview.append(el('bdi', '', 'You:'), ' ');
  // Appended as a string, which makes a text node: markup in a message shows as plain characters.
  preview.append(words);
  const body = el('span', 'set-text');
  body.append(top, preview);

  const row = el('button', unread ? 'row is-unread' : 'row');
  if (unread) row.append(el('span', 'unread'));
  row.append(avatar(other, sources, 'rb'), body);
  row.addEventListener('click', () => openThread(other));
  return row;
}

const drawChats = keptList(chatRow);

function renderList(): void {
  const chats = door.threads.list();
  const list = $('thread-list');
  // Outside the game a missing owner is not reported. In the game it has its own note, and the
  // hint for an empty list stays hidden so that the two never show together.
  const noOwner = IN_GAME && !session.ownerId;
  setHidden($('list-no-owner'), !noOwner);
  setNote('list-note', door.threads.damaged() ? DAMAGED : '');
  setHidden($('list-empty'), chats.length > 0 || noOwner);
  setHidden(list, chats.length === 0);
  setHidden($('btn-new'), chats.length === 0);
  setText($('list-owner'), ownerLine(chats.length));
  // A conversation without a message to preview gives an empty array, which `flatMap` drops, so it
  // gets no row.
  const lines = chats.flatMap((conv) => {
    const newest = previewOf(conv);
    return newest ? chatLine(conv, newest) : [];
  });
  drawChats(list, lines);
}

export function installList(): void {
  defineScreen({ name: 'list', needs: ['profile', 'ai'], redraw: renderList });
  for (const id of ['btn-new', 'btn-empty-new']) $(id).addEventListener('click', () => nav('contacts'));
}
