import { nav } from '../../chrome/nav';
import { nudgeYou } from '../../chrome/nav/set-up';
import { defineScreen, route, type ScreenName } from '../../chrome/screens';
import { firstName } from '../../conversations/names';
import { previewOf } from '../../conversations/texts';
import { $, setHidden, setText } from '../../core/basics/dom';
import { door } from '../../core/door';
import { clockRead } from '../../core/lifecycle';
import { log } from '../../core/log';
import { clock, session, UNNAMED } from '../../core/session';
import { sharedCfg } from '../../core/settings';
import { view } from '../../core/view';
import { monogram } from '../../world/portraits/face';
import { openProfile } from '../open-profile';
import { bondWarmUp } from '../people/bond/start';
import { hubToday } from '../today/card';
import { drawPlayerPhoto, drawZoiPortrait } from './pictures';
import { hubClip, hubStatusLine } from './text';

const PRODUCT = 'Nimbla';

/** The lengths to try for a preview, until it fits its bubble's two lines. */
const PREVIEW_LENGTHS = [36, 33, 30, 27, 24, 21, 18, 15, 12, 9];
const TWO_LINES_PX = 43;

const hubShows = (): boolean => route.screen === 'hub';

const logged = new Map<string, string>();

/** The hub is drawn at each push of the clock, which would fill the log. */
function logChange(what: string, data: Record<string, unknown>): void {
  const now = JSON.stringify(data);
  if (logged.get(what) === now) return;
  logged.set(what, now);
  log.debug('hub', what, data);
}

function hubPreview(id: string, who: string, text: string): void {
  const bubble = $(id);
  const line = who && text ? `${who}: ${text}` : text;
  setHidden(bubble, !text);
  for (const length of PREVIEW_LENGTHS) {
    setText(bubble, hubClip(line, length));
    // A bubble that is not laid out has no height, and keeps the longest cut.
    if (bubble.scrollHeight <= TWO_LINES_PX) return;
  }
}

function drawBadges(): void {
  const unreadChats = door.threads.unreadCount();
  setText($('badge-dms'), String(unreadChats));
  setHidden($('badge-dms'), unreadChats === 0);
  setHidden($('badge-talk'), !door.chat.unread());
}

function drawYouTile(): void {
  const name = (sharedCfg().playerName ?? '').trim();
  setText($('hub-you-name'), name || 'You');
  setHidden($('hub-you-pre'), !name);
  setText($('hub-you-initial'), monogram(name || 'You'));
  nudgeYou();
  drawPlayerPhoto();
}

/** Everything that depends only on the clock and on names. */
function hubTop(): void {
  drawYouTile();
  const name = session.ownerName === UNNAMED ? PRODUCT : session.ownerName.trim();
  setText($('hub-name'), name);
  for (const id of ['hub-playing', 'hub-view']) setHidden($(id), !session.ownerId);
  setText($('hub-initial'), monogram(name));
  if (clock.hour !== null || clock.day_of_week) setText($('hub-clock'), hubStatusLine());
  hubToday();
  drawZoiPortrait();
}

function drawDmPreview(): { convs: number; dm: boolean } {
  const chats = session.ownerId ? door.threads.list() : [];
  const [newest = null] = chats;
  const text = newest && previewOf(newest);
  if (text)
    hubPreview('hub-dms-last', text.from === session.ownerId ? 'You' : firstName(newest, text.from), text.t);
  else hubPreview('hub-dms-last', '', '');
  return { convs: chats.length, dm: Boolean(text) };
}

async function drawTalkPreview(): Promise<void> {
  const chats = await door.chat.talkChats();
  const mine = chats.find(({ who }) => String(who) === session.ownerId);
  const last = mine?.last;
  logChange('talk chats', { chats: chats.length, mine: Boolean(mine), last: Boolean(last) });
  if (hubShows()) hubPreview('hub-talk-last', last?.role === 'user' ? 'You' : '', last?.content ?? '');
}

function renderHub(): void {
  drawBadges();
  hubTop();
  const found = drawDmPreview();
  const talkApi = door.has('chat', 'talkChats');
  logChange('render', { owner: session.ownerId, ...found, talkApi });
  if (talkApi && session.ownerId) drawTalkPreview().catch(() => {});
}

function openTile({ dataset: { app } }: HTMLElement): void {
  if (app === 'you') openProfile('player');
  else nav(app as ScreenName);
}

export function installHub(): void {
  defineScreen({ name: 'hub', depth: 0, onShow: bondWarmUp, redraw: renderHub });
  for (const tile of document.querySelectorAll<HTMLElement>('.hub2-tile')) {
    tile.addEventListener('click', () => openTile(tile));
  }
  clockRead.on('redraw the hub top', () => hubShows() && view.panelOpen && hubTop());
  $('hub-ring').addEventListener('click', () => {
    if (session.ownerId && hubShows()) openProfile(session.ownerId);
  });
}
