/*
 * Connects the profile card to the rest of the app: its screen, its buttons, the save and owner
 * events, and the services other modules call. Showing the screen fills the form, and a loaded
 * save resets the card's state and reloads it. The redraws of the knows list go through zoiShown,
 * so they draw nothing while the card is out of sight or shows the player.
 */
import { defineScreen, route } from '../../../chrome/screens';
import { $ } from '../../../core/basics/dom';
import { isZoi } from '../../../core/basics/text';
import { ownerChange, type SaveLoad, saveLoaded } from '../../../core/lifecycle';
import { publish } from '../../../core/services';
import { sharedCfg } from '../../../core/settings';
import { reloadCard } from '../../open-profile';
import { dropRefusedStory } from '../bond/card';
import { dropPeopleRead } from '../people-read';
import { openPhotoMenu } from '../photo-menu';
import { wireEditRows } from '../rows/controls';
import { commitEdits, endEdit, openRowsIn } from '../rows/edit';
import { profileMotionReset } from '../rows/motion';
import { cardShows, nextEpoch } from '../rows/scope';
import { wireActions } from './actions';
import { flipNoRomance } from './facts/no-romance';
import { loadProfileForm } from './form';
import { addKnowing, drawProfileKnows, forgetKnowsShown } from './knows/knows';
import { installNotes } from './notes/notes';
import { addSection } from './notes/own-sections';
import { installYou } from './notes/you';
import { pfKind } from './open-card';
import { openTab, pfApplyTabs } from './tabs';

declare module '../../../core/services' {
  interface Services {
    /** The card that was opened last. */
    HalcyraProfileId(): string | null;
    HalcyraProfileKnowsRedraw(): void;
    /** The player's name, and how a voice should say it. */
    HalcyraPlayerSay(): { name: string; say: string };
  }
}

/**
 * Null also covers a card that is open in the route but not showing.
 */
const zoiShown = (): string | null => (cardShows() && pfKind() !== 'you' ? route.profileId : null);

/** The news record has changed. */
export function knowsChanged(): void {
  const id = zoiShown();
  // On another tab the change is left alone here, as the list is not in view.
  if (id && openTab() === 'knows') drawProfileKnows(id);
}

export function redrawKnows(): void {
  const id = zoiShown();
  // Forgotten even when no card shows, so the next draw rebuilds the list instead of finding it
  // unchanged.
  forgetKnowsShown();
  if (!id) return;
  drawProfileKnows(id);
  // The list may have hidden or shown its box, so the tabs are applied after it.
  pfApplyTabs();
}

function resetCard({ real }: SaveLoad): void {
  profileMotionReset();
  // The motion state, the epoch and the people read are renewed on every load event, before real
  // is looked at.
  nextEpoch();
  dropPeopleRead();
  // Open rows survive an event that is not a real load. After a real one, every row whose key does
  // not start with "you." is closed, including a row with no key.
  if (!real) return;
  // In another save the id may be another person's. The player's own rows belong to no save.
  for (const row of openRowsIn($('scr-profile')))
    if (!row.dataset.edit?.startsWith('you.')) endEdit(row, false);
}

function changePhoto(): void {
  const id = route.profileId ?? '';
  if (pfKind() === 'you') openPhotoMenu();
  else if (isZoi(id)) openPhotoMenu(id);
}

function playerSay(): { name: string; say: string } {
  const { playerName, playerSay } = sharedCfg();
  return { name: playerName?.trim() ?? '', say: playerSay?.trim() ?? '' };
}

export function installCard(): void {
  // No `redraw`: the card fills itself, and a redraw at every change would read the game again each time.
  defineScreen({ name: 'profile', onShow: loadProfileForm, onLeave: dropRefusedStory });
  installNotes();
  installYou();
  wireEditRows();
  wireActions();
  $('pf-face').addEventListener('click', changePhoto);
  $('you-photo-row').addEventListener('click', () => openPhotoMenu());
  $('pf-noromance').addEventListener('click', flipNoRomance);
  // Wrapped so that the click event is not passed on as the typed text of the new item.
  $('pf-knows-add').addEventListener('click', () => addKnowing());
  $('pf-custom-add').addEventListener('click', addSection);

  // Open rows are committed when the played Zoi changes, since some of them are stored under the
  // owner.
  ownerChange.on('save the card edits', () => commitEdits($('scr-profile')));
  saveLoaded.on('reset the card', resetCard);
  saveLoaded.on('redraw the card', reloadCard);

  publish('HalcyraProfileId', () => route.profileId);
  publish('HalcyraProfileKnowsRedraw', redrawKnows);
  publish('HalcyraPlayerSay', playerSay);
}
