/*
 * Draws the open two-person chat and keeps its scroll position in order from one redraw to the
 * next. Installing sets up the scroller and registers the screen; a redraw then notes the
 * position, draws the head, block card and composer, then the rows, and lets the scroller settle
 * on the result. The thread object carries what one drawing leaves for the next: kept row
 * elements, the last message drawn and requests to go to the newest. Such a request is set before
 * a drawing and used up by it.
 */
import { failWhy } from '../../../ai/failures/limits';
import { typingSlot } from '../../../chatkit/thread/bubbles/typing';
import { closeMenu } from '../../../chatkit/thread/menu/menu';
import { find } from '../../../chatkit/thread/rules/ids';
import { topInChat } from '../../../chatkit/thread/scroll/chat-box';
import { type Scroller, type ScrollSnapshot, scroller } from '../../../chatkit/thread/scroll/scroller';
import { keptRows } from '../../../chrome/kept-rows';
import { chatDrawn } from '../../../chrome/keyboard';
import { show } from '../../../chrome/nav';
import { hideBanner } from '../../../chrome/notices/banner';
import { defineScreen, route } from '../../../chrome/screens';
import { shownName } from '../../../conversations/names';
import { keyOf } from '../../../conversations/pair';
import { shownCount } from '../../../conversations/shown';
import { $, setHidden, setText } from '../../../core/basics/dom';
import { door } from '../../../core/door';
import { saveLoaded } from '../../../core/lifecycle';
import type { Conversation, Message } from '../../../core/records/conversation';
import { clock, firstNameIn, session } from '../../../core/session';
import { view } from '../../../core/view';
import { drawRow, type RowTaps } from '../../chat/draw-row';
import type { Row } from '../../chat/rows';
import { developerNotes } from '../../ports';
import { drawComposer, installComposer, isWriting } from './composer';
import { drawBlock, drawHead, wireHead } from './head';
import { openDmMenu } from './menu';
import { planThread } from './plan';

/**
 * Pixels kept free below an opened thought when it is scrolled into view.
 */
const ROOM_UNDER_THOUGHT = 8;

const thread = {
  scroll: null as Scroller | null,
  rows: keptRows<Row>(),
  /** The next drawing goes to the newest message; an opening starts there. */
  force: false,
  opening: false,
  /** The last message of the last drawing. */
  lastDrawn: undefined as string | undefined,
};

const openChat = (): Conversation | null => (route.openId ? door.threads.get(route.openId) : null);

function toggleThought(id: string, cloud: HTMLElement): void {
  const thought = find(openChat()?.msgs ?? [], id);
  if (!thought || !route.openId) return;
  const open = !thought.open;
  door.threads.showThought(route.openId, id, open);
  cloud.classList.toggle('open', open);
  // The class was changed by hand, so the element no longer matches the row it was kept for.
  thread.rows.forget(cloud);
  if (!open) return;
  const box = $('msgs');
  // The least scroll that shows the cloud's foot: with its top at 500, a height of 120 and a box
  // 400 high, 500 + 120 + 8 - 400 gives 228.
  const inView = topInChat(box, cloud) + cloud.offsetHeight + ROOM_UNDER_THOUGHT - box.clientHeight;
  // The chat moves down if at all. A box already scrolled to 300 stays there when 228 would do.
  box.scrollTop = Math.max(box.scrollTop, inView);
}

const taps: RowTaps = {
  text(id, bubble) {
    const conv = openChat();
    const message = conv && find(conv.msgs, id);
    if (message && thread.scroll) openDmMenu(conv, message, bubble, thread.scroll);
  },
  quote: (id) => thread.scroll?.scrollTo(id),
  thought: toggleThought,
  retry: () => route.openId && door.threads.retry(route.openId),
};

/** Older messages that came in above the ones already drawn do not make those new again. */
function freshOf(msgs: readonly Message[], seen: number | undefined): Message[] {
  if (seen === undefined || seen >= msgs.length) return [];
  // With 20 messages seen, 10 older ones added above and 1 new below, the last drawn now sits at
  // index 29, so the slice starts at 30 and holds the new one alone. If the last drawn is not
  // found, the search gives 0 and seen decides.
  return msgs.slice(Math.max(seen, msgs.findIndex(({ id }) => id === thread.lastDrawn) + 1));
}

/** The played Zoi's own typing shows in the composer instead. */
function typingDots(key: string, other: string): HTMLElement[] {
  const { typing, typingFade } = door.threads.activity(other);
  const theirs = !isWriting();
  const dots = typingSlot(`dm:${key}`, theirs && typing, theirs && typingFade);
  return dots ? [dots] : [];
}

function drawRows(conv: Conversation, other: string, fresh: readonly Message[]): void {
  const key = keyOf(conv);
  const nameOf = (id: string) => firstNameIn(shownName(conv, id));
  const otherName = nameOf(other);
  const rows = planThread(conv, {
    me: session.ownerId ?? '',
    now: { day: clock.dayNum, weekday: clock.day_of_week },
    nameOf: (id) => (id === other ? otherName : nameOf(id)),
    failWhy: failWhy(),
  });
  // Marks of the last drawing go first, because kept elements would otherwise still look new.
  for (const kept of Array.from($('msgs').querySelectorAll('.fresh'))) kept.classList.remove('fresh');
  const freshIds = new Set(fresh.map(({ id }) => id));
  const drawn = thread.rows.elementsFor(rows, (row) => drawRow(row, freshIds.has(row.id), `dm:${key}`, taps));
  const elements = [...drawn, ...typingDots(key, other)];
  thread.rows.place($('msgs'), elements);
  // freshOf reads the previous value, so it must have run before this line.
  thread.lastDrawn = conv.msgs[conv.msgs.length - 1]?.id;

  // Typing dots count as content too, and a blocked chat never invites a greeting, even when it is
  // empty.
  setHidden($('th-empty'), elements.length > 0 || Boolean(conv.block));
  setText($('th-empty-title'), `Say hi to ${otherName}`);
}

function drawMessages(conv: Conversation, other: string, scroll: Scroller, place: ScrollSnapshot): void {
  door.threads.tidy(other);

  // Without a count the chat has not been drawn before: it goes to the newest message, and at
  // once. The old count must be read before it is overwritten below, or nothing would be fresh.
  const seen = shownCount.get(keyOf(conv));
  const force = seen === undefined || thread.force;
  const instant = seen === undefined || thread.opening;
  // Cleared as soon as they are read, so that the next redraw does not jump again.
  Object.assign(thread, { force: false, opening: false });
  shownCount.set(keyOf(conv), conv.msgs.length);
  // A redraw can run while the panel is closed or another screen shows, and then nobody has read
  // the messages.
  if (view.panelOpen && route.screen === 'thread') door.threads.markRead(other);

  const fresh = freshOf(conv.msgs, seen);
  drawRows(conv, other, fresh);
  // Notes, thoughts and the player's own texts are drawn as fresh, but the scroller is not told of
  // them as arrivals.
  const arrived = fresh.filter(({ k, from }) => k === 'text' && from !== session.ownerId);
  scroll.after(
    place,
    arrived.map(({ id = '' }) => id),
    force,
    instant,
  );
}

function renderThread(scroll: Scroller): void {
  chatDrawn();
  const other = route.openId;
  const conv = openChat();
  // A chat that is not there sends the player back to the list before anything is measured or
  // drawn.
  if (!conv || !other) {
    show('list');
    return;
  }
  // Noted first: a block card that comes up takes room from the chat.
  const place = scroll.before();
  drawHead(conv, other);
  developerNotes.flavorNote('th', other);
  drawBlock(conv, other);
  drawComposer();
  drawMessages(conv, other, scroll, place);
}

/** The next drawing is a chat being opened. */
export function startAtNewest(): void {
  Object.assign(thread, { force: true, opening: true });
}

/** The next drawing goes to the newest message. */
export function pinToNewest(): void {
  thread.force = true;
}

/** Brings one message of the open chat into view; false when it is not there. */
export const scrollThreadTo = (msgId?: string | null): boolean => thread.scroll?.scrollToMsg(msgId) ?? false;

/** These hold a text's words outside its chat, where no redraw reaches them. */
function letGoOfTexts(): void {
  closeMenu();
  hideBanner(true);
}

export function installThread(): void {
  const scroll = scroller($('msgs'), $('th-wrap'));
  thread.scroll = scroll;
  defineScreen({ name: 'thread', needs: ['profile', 'ai'], redraw: () => renderThread(scroll) });
  wireHead();
  installComposer();
  saveLoaded.on('let go of the old texts', ({ real }) => real && letGoOfTexts());
}
