/*
 * Draws the top of a thread and the cards for a block, and wires their buttons. `drawHead` and
 * `drawBlock` work from the conversation and the other side's id, and both follow its block state:
 * one for the chip and the call button, the other for the cards and the composer. `shown` keeps
 * what the portrait and the line under the name were last drawn from, so a redraw with the same
 * facts leaves them alone.
 */
import { icon, iconFile } from '../../../chatkit/thread/icon';
import { openHeadMenu } from '../../../chatkit/thread/menu/menu';
import { route } from '../../../chrome/screens';
import { blockedByMe, blockedByPlayer, blockedByThem, blockStatus } from '../../../conversations/blocks';
import { firstName, shownName } from '../../../conversations/names';
import { $, el, setHidden, setText } from '../../../core/basics/dom';
import { isZoi } from '../../../core/basics/text';
import { door } from '../../../core/door';
import type { Conversation } from '../../../core/records/conversation';
import { contactById, ownerFirst, session } from '../../../core/session';
import { setPortrait } from '../../../world/portraits/avatar';
import { portraitSources } from '../../../world/portraits/sources';
import { askBlock, canBlock } from '../../ask-block';
import { openMemory, openProfile } from '../../open-profile';
import { calling } from '../../ports';
import { blockComposer } from './composer';

/** What the header shows now. Putting a picture anew would blink it at every redraw. */
const shown = { id: '', portrait: '', line: '' };

/**
 * Decides whether the call button is there at all. A block does not count here: it dims the button
 * in `drawHead`, and `callOther` then refuses the tap.
 */
const callable = (id: string): boolean =>
  calling.available() && isZoi(id) && !door.people.tooYoung(id) && !door.people.isGone(id);

function drawPortrait(id: string): void {
  const [face, sources] = [$<HTMLImageElement>('th-avatar'), portraitSources(id)];
  // The id is part of the key, so two people with the same sources still count as different
  // portraits.
  const portrait = [id, ...sources].join(' ');
  if (portrait === shown.portrait) return;
  // A picture stays until the next one has loaded, and this one is somebody else's.
  if (id !== shown.id) face.removeAttribute('src');
  setPortrait(face, id, sources);
  Object.assign(shown, { id, portrait });
}

function drawSubLine(id: string, status: string): void {
  const contact = contactById(id);
  const facts = [contact?.relationship_label, contact?.current_site].filter(Boolean).join(' · ');
  // The line break keeps the two parts apart: "Friend" as a fact gives a different key than
  // "Friend" as a status, though the letters are the same.
  const line = `${status}\n${facts}`;
  if (line === shown.line) return;
  shown.line = line;
  const sub = $('th-sub');
  sub.textContent = '';
  if (status) {
    const chip = sub.appendChild(el('span', 'block-chip'));
    chip.appendChild(icon('block-chip'));
    chip.appendChild(el('span', '', status));
  }
  if (facts) sub.appendChild(el('span', 'one-line', facts));
}

export function drawHead(conv: Conversation, id: string): void {
  const status = blockStatus(conv, session.ownerId);
  setText($('th-name'), shownName(conv, id));
  setHidden($('th-call'), !callable(id));
  $('th-call').classList.toggle('dimmed', status !== '');
  drawPortrait(id);
  drawSubLine(id, status);
}

interface Blocks {
  mine: boolean;
  theirs: boolean;
  /** Theirs is the player's own, who lifts it as them. */
  byPlayer: boolean;
}

/**
 * Expects at least one block. With neither side blocking it would fall through to the words for
 * the other side's block, so `drawBlock` returns before calling it.
 */
function blockWords(
  me: string,
  them: string,
  { mine, theirs, byPlayer }: Blocks,
): [title: string, text: string] {
  if (mine && theirs) {
    return [
      'You blocked each other.',
      `Unblocking lifts only ${me}’s block. ${them}’s block stays until it ends.`,
    ];
  }
  if (mine)
    return [`${me} blocked ${them}.`, `Texts and calls are off. Any plans with ${them} were called off.`];
  // A block set by the player does not wear off in the story's way, so the text tells whom to play
  // to lift it.
  const ends = byPlayer
    ? `Play ${them} to unblock ${me}.`
    : `${them} may reconsider in a couple of days, or once you make up in person.`;
  return [`${them} has blocked ${me}.`, `Texts are not delivered. ${ends}`];
}

/** The played Zoi's own block takes the composer's place; the other side's only fades it. */
export function drawBlock(conv: Conversation, id: string): void {
  const them = firstName(conv, id);
  const mine = blockedByMe(conv, session.ownerId);
  const theirs = blockedByThem(conv, session.ownerId);
  const byPlayer = blockedByPlayer(conv, session.ownerId);
  // When both have blocked, the played Zoi's card is the one shown, and its words name both
  // blocks. The two cards are never visible together.
  const onlyTheirs = theirs && !mine;
  setHidden($('th-blocked'), !mine);
  setHidden($('th-blockedby'), !onlyTheirs);
  setHidden($('th-blockedby-hint'), byPlayer);
  setHidden($('composer'), mine);
  // Runs on each draw, also without a block, so that null takes the hint away once the other
  // side's block is lifted.
  blockComposer(onlyTheirs ? `${them} will not get this` : null);
  // Stands after the hiding above: a chat with no block left must still lose its card and get its
  // composer back.
  if (!mine && !theirs) return;
  const card = mine ? 'th-blocked' : 'th-blockedby';
  const [title, text] = blockWords(ownerFirst(), them, { mine, theirs, byPlayer });
  setText($(`${card}-title`), title);
  setText($(`${card}-text`), text);
}

/**
 * Reads the conversation at the tap, so a block made since the last draw also stops the call.
 */
function callOther(id: string): void {
  const conv = door.threads.get(id);
  if (!blockStatus(conv, session.ownerId)) calling.callContact(id, shownName(conv, id));
}

function threadMenu(id: string): void {
  const conv = door.threads.get(id);
  // The entry goes away once the played Zoi has blocked them; a block from the other side does not
  // remove it.
  const blockable = canBlock(id) && !blockedByMe(conv, session.ownerId);
  const block = {
    text: `Block ${firstName(conv, id)}`,
    danger: true,
    icon: iconFile('block-slash-danger'),
    fn: () => askBlock(id),
  };
  openHeadMenu($('panel'), $('th-more'), [
    { text: 'View profile', fn: () => openProfile(id) },
    { text: 'Memory', fn: () => openMemory(id) },
    ...(blockable ? [block] : []),
  ]);
}

/**
 * Each action gets the id of the other side in the open chat.
 */
const CONTROLS: Record<string, (otherId: string) => void> = {
  'th-avatar': openProfile,
  'th-names': openProfile,
  'th-more': threadMenu,
  'th-call': callOther,
  'th-unblock': (id) => door.threads.unblock?.(id),
};

export function wireHead(): void {
  for (const [control, act] of Object.entries(CONTROLS)) {
    // The open id is read at the click, so wiring once is enough for whichever chat is shown, and
    // a click with no open chat does nothing.
    $(control).addEventListener('click', () => route.openId && act(route.openId));
  }
}
