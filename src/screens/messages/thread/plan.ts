/*
 * Turns a conversation into the flat list of rows that the thread screen draws, without touching
 * the page. A first pass marks the few texts that carry extra lines, and a second walks the
 * messages in order and builds the rows, with day dividers in between. Marks are message objects
 * compared by identity, so a copy of a message would match none of them. The rule for Resend uses
 * the same marking.
 */
import { aiStage, notDelivered, rcText, waitLine } from '../../../chatkit/thread/bubbles/delivery';
import { clockText } from '../../../chatkit/thread/rules/clock';
import { dayDividers, type Now } from '../../../chatkit/thread/rules/days';
import { find } from '../../../chatkit/thread/rules/ids';
import { ownBlockOnly } from '../../../conversations/blocks';
import { BLOCKED_REASON, GONE_REASONS, JAIL_REASON } from '../../../conversations/reasons';
import type { Conversation, Message, OwedReply, Receipt } from '../../../core/records/conversation';
import {
  type LineRow,
  type MetaLine,
  type Row,
  type TextRow,
  type ThoughtRow,
  tapbacksOn,
} from '../../chat/rows';

interface Viewer {
  me: string;
  now: Now;
  /** The first word of the name a Zoi is shown by. */
  nameOf(id: string): string;
  /** The AI client's last words on giving up. */
  failWhy: string;
}

/** The texts that carry more than their words. */
interface Marked {
  newest?: Message;
  newestMine?: Message;
  failed?: Message;
  ended?: Message;
}

/**
 * Later matches overwrite earlier ones, so after the loop each field holds the last of its kind.
 * Notes and thoughts are passed over and cannot take the newest place from a text.
 */
function markedTexts(msgs: readonly Message[], me: string): Marked {
  const marked: Marked = {};
  for (const message of msgs) {
    if (message.k !== 'text') continue;
    marked.newest = message;
    if (message.from !== me) continue;
    marked.newestMine = message;
    // A 'failed' text can be sent again and the other undelivered ones cannot, so each sort keeps
    // its own newest.
    if (notDelivered(message.rc)) marked[message.rc === 'failed' ? 'failed' : 'ended'] = message;
  }
  return marked;
}

function metaLine(message: Message, mine: boolean, marked: Marked, wait?: OwedReply): MetaLine | undefined {
  // Receipts count on the viewer's own texts alone; a 'read' on a received text leaves just the
  // time.
  const rc = mine ? message.rc : undefined;
  const remembered = Boolean(message.mem);
  const newest = message === marked.newest || message === marked.newestMine;
  // An older text that is neither remembered nor undelivered gets no line. A newest one also needs
  // a time or a receipt, or its line would have nothing to say.
  if (!remembered && !notDelivered(rc) && !(newest && (message.time || rc))) return undefined;
  const words = `${rcText(rc)} ${clockText(message.time)}`.trim();
  if (!rc) return { words, remembered };
  // A text that is held back has not arrived, so nobody has left it unread.
  const owed = rc !== 'sent' && message === marked.newest && waitLine(wait) ? wait : undefined;
  return { words, remembered, rc, stage: aiStage(message), owed };
}

function endReason(conv: Conversation, rc: Receipt | undefined, me: string): string {
  if (rc === 'jailed') return JAIL_REASON;
  // An empty conv.gone also falls back to the stock reason, which ?? would not do.
  if (rc === 'gone') return conv.gone || GONE_REASONS[0];
  return ownBlockOnly(conv, me) ? '' : BLOCKED_REASON;
}

/**
 * A reply whose original is no longer in the chat is still drawn, just without a quote.
 */
function quoteOf(conv: Conversation, id: string, viewer: Viewer): TextRow['quote'] {
  const quoted = find(conv.msgs, id);
  if (!quoted) return undefined;
  return {
    id: quoted.id ?? id,
    name: quoted.from === viewer.me ? 'You' : viewer.nameOf(quoted.from),
    words: quoted.t,
  };
}

function textRow(conv: Conversation, message: Message, marked: Marked, viewer: Viewer): TextRow {
  const { id = '', t, replyTo } = message;
  const mine = message.from === viewer.me;
  const row: TextRow = { kind: 'text', id, words: t || '...', mine };
  row.meta = metaLine(message, mine, marked, conv.wait);
  if (replyTo) row.quote = quoteOf(conv, replyTo, viewer);
  if (message.rx) row.tapbacks = tapbacksOn(id, message.rx, viewer.me);
  if (message === marked.failed) {
    // Without words from the client the reason stays empty, not a lone "Tap to try again.", and
    // the retry is still offered.
    row.trouble = { reason: viewer.failWhy && `${viewer.failWhy} Tap to try again.`, retry: true };
  }
  if (message === marked.ended)
    row.trouble = { reason: endReason(conv, message.rc, viewer.me), retry: false };
  return row;
}

function thoughtRow({ id = '', t, from, open }: Message, viewer: Viewer): ThoughtRow {
  const label = `${viewer.nameOf(from) || 'Their'}'s thought`;
  return { kind: 'thought', id, words: t, label, open: Boolean(open) };
}

function dividerRow({ id = '', time }: Message, day: string): LineRow {
  return { kind: 'divider', id, words: time ? `${day} · ${clockText(time)}` : day };
}

/** A chat as the played Zoi sees it, top to bottom. */
export function planThread(conv: Conversation, viewer: Viewer): Row[] {
  const marked = markedTexts(conv.msgs, viewer.me);
  const dividerBefore = dayDividers(viewer.now);
  const rows: Row[] = [];
  for (const message of conv.msgs) {
    if (message.k === 'thought') {
      // The played Zoi's own thoughts are for whoever plays the other side.
      if (message.from !== viewer.me) rows.push(thoughtRow(message, viewer));
      continue;
    }
    // Thoughts never get this far, so a day that opens with a thought has its divider below it, at
    // the next text or note.
    const day = dividerBefore(message);
    if (day) rows.push(dividerRow(message, day));
    if (message.k === 'text') rows.push(textRow(conv, message, marked, viewer));
    else rows.push({ kind: message.k, id: message.id ?? '', words: message.t });
  }
  return rows;
}

/** A failed text, or the newest one when nothing came back and nothing is on its way. */
export function resendable(conv: Conversation, message: Message, busy: boolean): boolean {
  const { rc } = message;
  if (rc === 'failed') return true;
  // A reply owed, work under way or a receipt other than 'sent' and 'delivered' rules the text
  // out. A missing receipt does not.
  if (conv.wait || busy || (rc && rc !== 'sent' && rc !== 'delivered')) return false;
  // The sender passed in does not affect newest, which covers both sides: an answer below the text
  // makes this false.
  return message === markedTexts(conv.msgs, message.from).newest;
}
