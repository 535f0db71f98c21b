/*
 * Draws the top of a card: name, portrait, tag and the line beneath. Each part is worked out from
 * the card's kind and contact, and touches the page only when its words or picture sources differ
 * from what is shown, so repeated loads do not replay the fades.
 */
import { blockStatus } from '../../../conversations/blocks';
import { $, el, setHidden } from '../../../core/basics/dom';
import { isZoi } from '../../../core/basics/text';
import { door } from '../../../core/door';
import { ownerFirst, session } from '../../../core/session';
import { sharedCfg } from '../../../core/settings';
import { YOUNG_TAG } from '../../../world/ages';
import { setPortrait } from '../../../world/portraits/avatar';
import { initials } from '../../../world/portraits/face';
import { playerPhotoSrc, portraitSources, showPic } from '../../../world/portraits/sources';
import { nameOnCard } from '../rows/links';
import { profileReveal } from '../rows/motion';
import { changedFor, profileScope } from '../rows/scope';
import { type Card, sameCard } from './open-card';

function titleOf({ id, kind, name }: Card): string {
  const { playerName, playerLastName } = sharedCfg();
  if (kind === 'zoi') return nameOnCard(id);
  // The last name is added only beside a first name that is not blank, so a player who set just a
  // last name keeps the card's plain name.
  return kind === 'you' && playerName?.trim() && playerLastName ? `${name} ${playerLastName}` : name;
}

function pillOf({ id, kind, contact }: Card): string {
  if (kind !== 'zoi') return kind === 'you' ? 'You' : 'Your Zoi';
  // The age tag goes ahead of the relationship label, so a young Zoi's label is not shown here.
  if (door.people.tooYoung(id)) return YOUNG_TAG;
  if (contact) return contact.relationship_label ?? '';
  return session.known[id] ? `Not in ${ownerFirst()}'s phone` : '';
}

function subLineOf({ id, name, contact }: Card): string {
  // When the card shows another name, such as a nickname, the contact's own name moves to this
  // line.
  const onlyOthers = [blockStatus(door.threads.get(id), session.ownerId), nameOnCard(id) !== name && name];
  return [...onlyOthers, contact?.job_name, contact?.current_site].filter(Boolean).join(' · ');
}

function drawLine(line: HTMLElement, words: string, motionKey: string): void {
  setHidden(line, !words);
  if (line.textContent === words) return;
  line.textContent = words;
  if (words) profileReveal(line, motionKey);
}

/** An image over the initials, which fades in once it has loaded. */
function addPicture(circle: HTMLElement, motionKey: string): HTMLImageElement {
  const picture = circle.appendChild(el('img', 'pf-photo'));
  // Taken when the image is made, so a picture that loads after the player has moved on starts no
  // fade.
  const current = sameCard();
  picture.alt = '';
  picture.addEventListener('load', () => current() && profileReveal(picture, motionKey));
  return picture;
}

function putPhoto(circle: HTMLElement, address: string): void {
  const photo = addPicture(circle, 'player-portrait');
  // A picture that fails is removed, which uncovers the initials beneath it.
  photo.addEventListener('error', () => photo.remove());
  showPic(photo, address);
}

function drawPhoto({ id, kind, name }: Card): void {
  const circle = $('pf-mono');
  const letters = initials(name) || '?';
  const sources = kind === 'you' ? [playerPhotoSrc()] : portraitSources(id);
  setHidden($('pf-mono-edit'), kind !== 'you' && !isZoi(id));
  if (!changedFor(circle, profileScope(), letters, sources)) return;
  // Setting the text also removes the earlier picture, so images do not pile up in the circle.
  circle.textContent = letters;
  // With no source the initials stay as the portrait.
  if (!sources[0]) return;
  if (kind === 'you') putPhoto(circle, sources[0]);
  else setPortrait(addPicture(circle, 'portrait'), id, sources);
}

export function drawHeader(card: Card): void {
  drawLine($('pf-name'), titleOf(card), 'profile-name');
  drawPhoto(card);
  drawLine($('pf-tag'), pillOf(card), 'profile-tag');
  drawLine($('pf-sub'), card.kind === 'zoi' ? subLineOf(card) : '', 'profile-sub');
}
