/*
 * Connects the talk view to the chat records. The view pulls what it shows from `source`, whose
 * functions read the played Zoi's talk anew on each call, and sends taps back as changes to a text
 * found by its id. openScreen makes the view and returns the few handles its caller needs; head,
 * empty title and unread count are kept up here, around the view's own drawing.
 */
import type { TalkMessage } from '../../../src/core/records/talk';
import type { Services } from '../../../src/core/services';
import type { TalkSource } from '../../../src/screens/talk/view';
import { byId, fill } from '../../page/dom';
import { fullName } from '../../world/person';
import { activityOf } from '../../world/routine';
import { now } from '../../world/world';
import { globals, keep, town, zoiOf } from '../surroundings';
import { asMessage, playedId, type Talk, type Text, talkOf } from './chats';
import { answer, dotsOf, holdBurst, isOnScreen, send } from './exchange';
import { react, toggleRemembered } from './marks';
import { askEdit, askTryAgain, triesOf } from './second-thoughts';

const NOBODY_PLAYED = 'Nobody is played, so nothing can be sent.';

const write = (id: string, words: string): void => fill(byId(id), words, () => [words]);

function drawHead(): void {
  const zoi = zoiOf(playedId());
  write('hc-name', zoi ? fullName(zoi) : 'Your Zoi');
  write('hc-sub', zoi ? `${zoi.mood} · ${activityOf(town(), zoi).site.name}` : 'Play a Zoi to talk to them');
}

function drawPortrait(): void {
  globals.HalcyraPhone?.setPortrait(byId<HTMLImageElement>('hc-avatar'), playedId());
}

function markRead(): void {
  const talk = talkOf(playedId());
  // Texts stay unread while the chat is not on screen, even if a redraw comes through. With
  // nothing unread, nothing is stored either.
  if (!talk?.unread || !isOnScreen(talk.zoi)) return;
  talk.unread = 0;
  keep();
}

function retry(): void {
  const talk = talkOf(playedId());
  if (talk) answer(talk);
}

/**
 * Looks the text up again when the tap arrives, since the talk may have changed since the menu was
 * drawn. With nobody played, or the text gone, the change is not run.
 */
function withText(id: string | undefined, change: (talk: Talk, text: Text) => void): void {
  const talk = talkOf(playedId());
  const text = talk?.msgs.find((text) => text.id === id);
  if (talk && text) change(talk, text);
}

function menuExtras({ id, role, rc }: TalkMessage) {
  const talk = talkOf(playedId());
  const tries = talk && triesOf(talk);
  // An undefined entry means that the action is not offered. Try again belongs to the newest reply
  // alone, and goes once `left` is 0. Edit is for the player's own texts, except blocked ones.
  return {
    onResend: rc === 'failed' ? retry : undefined,
    onReroll: id === tries?.id && tries?.left ? () => withText(id, askTryAgain) : undefined,
    onEdit: role === 'user' && rc !== 'blocked' ? () => withText(id, askEdit) : undefined,
  };
}

function failure() {
  const why = globals.HalcyraNet?.failWhy();
  return { reason: why ? `${why} Tap to try again.` : '', retry: true };
}

const source: TalkSource = {
  scene: () => ({
    history: talkOf(playedId())?.msgs.map(asMessage) ?? [],
    first: zoiOf(playedId())?.first ?? 'your Zoi',
    now: now(town()),
    failure: failure(),
  }),
  dots: () => dotsOf(playedId()),
  send,
  retry,
  hold: holdBurst,
  react: ({ id }, kind) => withText(id, (_, text) => react(text, kind)),
  remember: ({ id }) => withText(id, toggleRemembered),
  menuExtras,
  slidesForMenu: true,
};

/** Takes over the section that the screens laid out. */
export function openScreen(talkView: Services['HalcyraTalkScreen']) {
  const view = talkView(source);

  function redraw(opening = false): void {
    drawHead();
    if (opening) view.open();
    else view.draw();
    // Comes after the view has drawn, so that this wording is the one left standing.
    if (!playedId()) byId('talk-empty-title').textContent = NOBODY_PLAYED;
    markRead();
  }

  return { redraw, drawPortrait, clearDraft: view.startOver, scrollTo: view.scrollTo };
}
