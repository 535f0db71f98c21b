/*
 * Draws the card of one person, or of the player when the route names nobody. Each draw takes the
 * id from `route`, then looks up name, portrait and facts for it. Typing in the name box saves to
 * the settings and draws again, so the heading follows the typing.
 */
import { fill } from '../../chrome/kit/page';
import { row } from '../../chrome/kit/rows';
import { defineScreen, render, route } from '../../chrome/screens';
import { nameIn } from '../../conversations/names';
import { $, setHidden, setText } from '../../core/dom';
import { door } from '../../core/door';
import { contactById, knownOwnerName, session } from '../../core/session';
import { sharedCfg } from '../../core/settings';
import { initials, showPortrait } from '../../world/portraits/face';
import { playerPhotoSrc, portraitSources } from '../../world/portraits/sources';
import { openThread } from '../messages/open-thread';

const nameBox = () => $<HTMLInputElement>('you-name');
const shownId = () => route.profileId ?? 'player';

/**
 * The source drawn last; a redraw at each typed letter then leaves an unchanged portrait alone.
 */
let photoShown = '';

function nameOf(id: string): string {
  if (id === 'player') return sharedCfg().playerName?.trim() || 'You';
  return id === session.ownerId ? knownOwnerName() || 'Your Zoi' : nameIn(null, id);
}

function factRows(id: string): HTMLElement[] {
  const contact = contactById(id);
  const facts = {
    Relationship: contact?.relationship_label,
    Job: contact?.job_name,
    'Life stage': contact?.age_group_text,
  };
  // A fact without a value gives an empty array, which `flatMap` drops, so it leaves no blank row.
  return Object.entries(facts).flatMap(([title, value]) => (value ? row({ title, value }) : []));
}

function drawCard(): void {
  const id = shownId();
  const photo = id === 'player' ? playerPhotoSrc() : (portraitSources(id)[0] ?? '');
  const facts = factRows(id);
  setText($('pf-name'), nameOf(id));
  setText($('pf-mono'), initials(nameOf(id)));
  if (photo !== photoShown) showPortrait($('pf-photo'), photo);
  photoShown = photo;
  fill($('pf-facts'), facts);
  setHidden($('pf-facts'), facts.length === 0);
  // From a chat's header, Back is the way to the chat.
  setHidden($('pf-message'), !contactById(id) || route.openId === id);
  setHidden($('pf-you'), id !== 'player');
}

/** The card shows who somebody is; on the player's own, the name can be typed. */
export function installProfile(): void {
  defineScreen({
    name: 'profile',
    // The box is filled here and not in `drawCard`: the saved name is trimmed, so filling it at
    // each redraw would take away the space just typed after a first name.
    onShow() {
      nameBox().value = sharedCfg().playerName ?? '';
    },
    redraw: drawCard,
  });
  // The id is read at the tap, because this one listener serves whichever card is open.
  $('pf-message').addEventListener('click', () => openThread(shownId()));
  nameBox().addEventListener('input', () => {
    door.cfg.update({ playerName: nameBox().value.trim() });
    render();
  });
}
