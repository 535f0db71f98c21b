import { setHidden, setText } from '../../../core/basics/dom';
import { msSince } from '../../../core/basics/numbers';
import { door } from '../../../core/door';
import { session } from '../../../core/session';
import { game } from '../state';
import { askLua, LUA_LINKED, tellLua } from './store';

const MOST_SHOWN = 99;
const DOT_CHECK_MS = 8000;

/** The Lua half's own alert dot. While it draws one, the page's count stays out of sight. */
const dot = { drawn: false, askedAt: 0, lit: null as boolean | null };

function countUnread(): number {
  let count = 0;
  try {
    if (session.ownerId) count += door.threads.unreadCount();
    if (door.chat.unread()) count += 1;
  } catch {
    // What was counted before the failure is still worth showing.
  }
  return count;
}

async function checkDot(): Promise<void> {
  dot.askedAt = Date.now();
  const answer = await askLua('badge');
  if (!answer) return;
  const drawn = String(answer.value ?? answer._text ?? '').includes('ok');
  if (drawn === dot.drawn) return;
  dot.drawn = drawn;
  updateTileBadge();
}

/** Written only when the dot has to come or go. */
function sendUnread(count: number): void {
  if (!LUA_LINKED || !game.native) return;
  if (msSince(dot.askedAt) > DOT_CHECK_MS) void checkDot();
  const lit = count > 0;
  if (lit === dot.lit) return;
  dot.lit = lit;
  tellLua('unread', String(count));
}

export function updateTileBadge(): void {
  const badge = document.getElementById('tile-badge');
  if (!badge) return;
  const count = countUnread();
  setText(badge, count > MOST_SHOWN ? `${MOST_SHOWN}+` : String(count));
  setHidden(badge, count === 0 || dot.drawn);
  sendUnread(count);
}
