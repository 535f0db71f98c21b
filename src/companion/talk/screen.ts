/** Talk on the phone: the game's copy of the chat, drawn from the replica. */
import { route } from '../../chrome/screens';
import { $, setText } from '../../core/basics/dom';
import type { ChatBrain } from '../../core/brain/chat';
import { door } from '../../core/door';
import { firstNameIn, session, UNNAMED } from '../../core/session';
import { talkView } from '../../screens/talk/view';
import { setPortrait } from '../../world/portraits/avatar';
import { portraitSources } from '../../world/portraits/sources';
import { redraw } from '../outbox/ask';
import { tell } from '../outbox/changes';
import { playedId, replica, talkHistory } from '../replica/record';
import { actions } from './actions';

/** Under a swap the replica is already the next Zoi's, whose texts must not be shown or marked seen yet. */
const onScreen = (): boolean => route.screen === 'halcyra' && playedId() === session.ownerId;

function ownerName(): string {
  const { ownerName: name = '' } = replica.session;
  return name === UNNAMED ? '' : name;
}

function scene() {
  const { dayNum: day, day_of_week: weekday } = replica.session.clock ?? {};
  return { history: talkHistory(), first: firstNameIn(ownerName()) || 'your Zoi', now: { day, weekday } };
}

/** Nobody sees what comes while the app is in the background. */
function markSeen(): void {
  if (!replica.talk.unread || document.hidden) return;
  replica.talk.unread = false;
  tell('talk.seen', {});
  redraw();
}

export function createTalk() {
  /** What the page shows. The clock moves every few seconds, and must not redraw a chat that is the same. */
  const shown = { typing: false, chat: '', portrait: '', played: '' };
  const view = talkView({ ...actions, scene, dots: () => (shown.typing ? 'on' : 'off') });

  const signature = (): string => `${JSON.stringify(talkHistory())}|${shown.typing}|${ownerName()}`;

  function drawHead(): void {
    setText($('hc-name'), ownerName() || 'Your Zoi');
    setText($('hc-sub'), replica.session.place ?? '');
    const id = playedId();
    const sources = id ? portraitSources(id) : [];
    const portrait = [id, ...sources].join(' ');
    if (id && portrait !== shown.portrait) setPortrait($<HTMLImageElement>('hc-avatar'), id, sources);
    shown.portrait = portrait;
  }

  function draw(paint = view.draw): void {
    noticeSwap();
    if (!onScreen()) return;
    paint();
    shown.chat = signature();
  }

  function noticeSwap(): void {
    const played = door.people.played();
    if (!played || played === shown.played) return;
    shown.played = played;
    view.startOver();
  }

  function refresh(): void {
    noticeSwap();
    shown.typing = Boolean(replica.talk.typing);
    if (!onScreen()) return;
    drawHead();
    markSeen();
    if (signature() !== shown.chat) draw();
  }

  function setTyping(on: boolean): void {
    shown.typing = Boolean(on);
    draw();
  }

  const hooks = {
    onShow() {
      shown.typing = Boolean(replica.talk.typing);
      drawHead();
      draw(view.open);
      if (onScreen()) markSeen();
    },
    redraw() {
      drawHead();
      draw();
      if (onScreen()) markSeen();
    },
    refreshHead() {
      shown.portrait = '';
      drawHead();
    },
    scrollToMsg: view.scrollTo,
    setOwner: view.startOver,
  } satisfies Partial<ChatBrain>;

  return { hooks, refresh, setTyping };
}
