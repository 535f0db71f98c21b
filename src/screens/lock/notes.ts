/*
 * Builds the rows on the lock: unread talk, unread direct messages and the day's event, or one
 * line saying there is nothing. Drawing remembers where each app row leads and which event it
 * showed. A later press looks its row up in that memory, and the lock's clock tick redraws the
 * notes when the event has changed.
 */
import { icon } from '../../chatkit/thread/icon';
import type { Target } from '../../chrome/frame';
import { $, el } from '../../core/basics/dom';
import { door } from '../../core/door';
import type { Conversation } from '../../core/records/conversation';
import { services } from '../../core/services';
import { clock, session } from '../../core/session';
import { readableEvent } from '../../world/event-names';

const BADGE_MAX = 99;

/**
 * Keyed weakly by the row element, so the entries of rows replaced by a redraw can be collected
 * with them.
 */
const targets = new WeakMap<Element, Target>();
let eventDrawn = '';

/** Where the row that was pressed leads. */
export function targetOfRow(pressed: EventTarget | null): Target | undefined {
  // The press may land on a child such as the badge, so the row is searched for upwards. An event
  // row has no entry and gives undefined, which opens the lock without going anywhere.
  const row = pressed instanceof Element ? pressed.closest('.lock-row') : null;
  return row ? targets.get(row) : undefined;
}

/** The texts since the owner last wrote. An unread chat counts, even when that leaves none. */
function unreadTexts({ msgs }: Conversation, owner: string): number {
  // If the owner never wrote, lastIndexOf gives -1 and the slice starts at 0, so the whole chat
  // counts. Senders A, owner, A, A give the last two.
  const since = msgs.slice(msgs.map(({ from }) => from).lastIndexOf(owner) + 1);
  return Math.max(1, since.filter(({ k }) => k === 'text').length);
}

function appRow(brand: string, iconName: string, count: number, target: Target): HTMLElement {
  const row = el('div', 'lock-row go');
  const chip = el('span', target.app === 'dms' ? 'chip blue' : 'chip');
  const title = el('span', 'lock-row-title wordmark');
  chip.append(icon(iconName));
  title.append(el('b', '', brand), 'DM');
  // 99 is shown as it is, 100 and above as "99+".
  row.append(chip, title, el('span', 'badge', count > BADGE_MAX ? `${BADGE_MAX}+` : String(count)));
  targets.set(row, target);
  return row;
}

function talkRow(): HTMLElement | null {
  const count = services.HalcyraChat?.unreadCount?.() ?? 0;
  return count > 0 ? appRow('VELLA', 'app-talk', count, { app: 'talk' }) : null;
}

function dmRow(): HTMLElement | null {
  const owner = session.ownerId ?? '';
  const unread = door.threads.list().filter((chat) => chat.unread[owner]);
  // The row leads to the first unread chat in the order the list gives, while its count covers all
  // the unread ones.
  const [newest] = unread;
  if (!newest) return null;
  const count = unread.reduce((sum, chat) => sum + unreadTexts(chat, owner), 0);
  return appRow('ORRA', 'app-dms', count, { app: 'dms', id: newest.ids.find((id) => id !== owner) });
}

function eventRow(): HTMLElement | null {
  if (!clock.event) return null;
  const row = el('div', 'lock-row');
  const text = el('div', 'set-text');
  text.append(el('div', 'set-title one-line', readableEvent(clock.event)), el('div', 'set-sub', 'Today'));
  row.append(el('span', 'chip pink', clock.day_of_week.slice(0, 3).toUpperCase()), text);
  return row;
}

export function clearNotes(): void {
  $('lock-notes').textContent = '';
}

/** What is new on the phone that was just picked up. */
export function drawNotes(): void {
  clearNotes();
  // Noted even when there is no event, so that keepEvent redraws on a change and not at each tick.
  eventDrawn = clock.event;
  const rows = [talkRow(), dmRow(), eventRow()].filter((row) => row !== null);
  const notes = rows.length > 0 ? el('div', 'lock-card') : el('div', 'lock-none', 'No new messages');
  notes.append(...rows);
  $('lock-notes').append(notes);
}

/** The game may name another event, or the first, once the notes are up. */
export function keepEvent(): void {
  if (clock.event !== eventDrawn) drawNotes();
}
