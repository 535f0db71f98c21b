/*
 * Draws the home screen: who is played, the player, the day, the badges and a short preview of the
 * newest text and talk. A full drawing runs through two tables of parts, each part guarded so that
 * one failure does not stop the rest, while a push of the clock redraws only the first table. The
 * talk preview arrives later than the others and is dropped if the hub was left or another Zoi is
 * played by then.
 */
import { nav } from '../../chrome/nav';
import { nudgeYou } from '../../chrome/nav/set-up';
import { defineScreen, render, route, type ScreenName } from '../../chrome/screens';
import { firstName } from '../../conversations/names';
import { previewOf } from '../../conversations/texts';
import { guarded, orElse, samePlayed } from '../../core/async';
import { $, setHidden, setText } from '../../core/basics/dom';
import { door } from '../../core/door';
import { clockRead } from '../../core/lifecycle';
import { log } from '../../core/log';
import { session, UNNAMED } from '../../core/session';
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

/**
 * The data logged last for each label, as JSON, so an unchanged drawing adds no line.
 */
const logged = new Map<string, string>();

/** The hub is drawn at each push of the clock, which would fill the log. */
function logChange(what: string, data: Record<string, unknown>): void {
  const now = JSON.stringify(data);
  if (logged.get(what) === now) return;
  logged.set(what, now);
  log.debug('hub', what, data);
}

/**
 * Tries the lengths from long to short and stops at the first that fits. Each try writes the text
 * before measuring it, because the height belongs to what is in the bubble. If none fits, the cut
 * at 9 stays.
 */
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

function showBadges(unreadChats: number, unreadTalk: boolean): void {
  setText($('badge-dms'), String(unreadChats));
  setHidden($('badge-dms'), unreadChats === 0);
  setHidden($('badge-talk'), !unreadTalk);
}

function drawYouTile(): void {
  const name = (sharedCfg().playerName ?? '').trim();
  setText($('hub-you-name'), name || 'You');
  setHidden($('hub-you-pre'), !name);
  setText($('hub-you-initial'), monogram(name || 'You'));
  nudgeYou();
  drawPlayerPhoto();
}

function drawPlayed(): void {
  // While nobody is named, the product's name stands in, and the initial is made from it too.
  const name = session.ownerName === UNNAMED ? PRODUCT : session.ownerName.trim();
  setText($('hub-name'), name);
  for (const id of ['hub-playing', 'hub-view']) setHidden($(id), !session.ownerId);
  setText($('hub-initial'), monogram(name));
  setText($('hub-clock'), hubStatusLine());
  drawZoiPortrait();
}

function drawDmPreview(): void {
  const chats = session.ownerId ? door.threads.list() : [];
  // Takes the first chat as the newest, so this relies on the order in which the list is given.
  const [newest = null] = chats;
  const text = newest && previewOf(newest);
  // The played Zoi's own text is marked "You", another's gets the first name, and with no text
  // there is no name at all.
  const who = text?.from === session.ownerId ? 'You' : text && firstName(newest, text.from);
  hubPreview('hub-dms-last', who ?? '', text?.t ?? '');
  logChange('render', { owner: session.ownerId, convs: chats.length, dm: Boolean(text) });
}

/** Whose newest text the Talk tile shows. */
let talkOf = '';

async function drawTalkPreview(): Promise<void> {
  // Both are taken before the wait, so stillPlayed can tell afterwards whether the Zoi has
  // changed.
  const [played, stillPlayed] = [door.people.played(), samePlayed()];
  // Another Zoi's words go at once. For the same Zoi the old text stays until the answer comes, so
  // the bubble does not blink at each drawing.
  if (played !== talkOf) hubPreview('hub-talk-last', '', '');
  talkOf = played;
  if (!session.ownerId || !door.has('chat', 'talkChats')) return;
  const chats = await orElse(door.chat.talkChats, []);
  // `who` can be a number while the owner's id is text, so they are compared as text.
  const last = chats.find(({ who }) => String(who) === session.ownerId)?.last;
  logChange('talk chats', { chats: chats.length, last: Boolean(last) });
  // The wait may have outlasted the screen or the Zoi, and a late answer must not fill the bubble
  // of the next one.
  if (hubShows() && stillPlayed())
    hubPreview('hub-talk-last', last?.role === 'user' ? 'You' : '', last?.content ?? '');
}

interface Part {
  draw(): unknown;
  /** Takes away what it shows, which may be another Zoi's. */
  empty?(): void;
}

/** Everything that depends only on the clock and on names. */
const TOP: Record<string, Part> = {
  'who is played': { draw: drawPlayed },
  'the player': { draw: drawYouTile },
  'the day': { draw: hubToday },
};

/**
 * These read chats and talks, so they are left out of the clock's redraw. The newest talk has no
 * `empty`, since it clears its own bubble when the Zoi changes.
 */
const CHATS: Record<string, Part> = {
  'the badges': {
    draw: () => showBadges(door.threads.unreadCount(), door.chat.unread()),
    empty: () => showBadges(0, false),
  },
  'the newest text': { draw: drawDmPreview, empty: () => hubPreview('hub-dms-last', '', '') },
  'the newest talk': { draw: drawTalkPreview },
};

/** A part that fails is emptied, and holds up no other. */
function drawParts(parts: Record<string, Part>): void {
  for (const [name, { draw, empty }] of Object.entries(parts)) {
    // What draw returns is ignored, because a good drawing may return undefined. The true marks
    // success, and without it the part is emptied.
    const drawn = guarded('hub', `drawing ${name}`, () => {
      draw();
      return true;
    });
    if (!drawn) empty?.();
  }
}

function renderHub(): void {
  drawParts(TOP);
  drawParts(CHATS);
}

function onShow(): void {
  // Started without waiting for it, so opening the hub is not held up.
  void bondWarmUp();
  // The hub comes into the page only after it is drawn, and a preview can be measured only there.
  void Promise.resolve().then(render);
}

function openTile({ dataset: { app } }: HTMLElement): void {
  // The player's tile opens a profile; for the others the tile's `app` value is itself the name of
  // the screen to go to.
  if (app === 'you') openProfile('player');
  else nav(app as ScreenName);
}

/**
 * Tiles and ring are looked up once, so the page must be loaded before this call.
 */
export function installHub(): void {
  defineScreen({ name: 'hub', depth: 0, onShow, redraw: renderHub });
  for (const tile of document.querySelectorAll<HTMLElement>('.hub2-tile')) {
    tile.addEventListener('click', () => openTile(tile));
  }
  // A push of the clock draws nothing while another screen shows or the panel is closed.
  clockRead.on('redraw the hub top', () => hubShows() && view.panelOpen && drawParts(TOP));
  $('hub-ring').addEventListener('click', () => {
    if (session.ownerId && hubShows()) openProfile(session.ownerId);
  });
}
