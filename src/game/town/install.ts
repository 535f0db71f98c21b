import { neighbours } from '../../chrome/neighbours';
import { route, type ScreenName } from '../../chrome/screens';
import { gameBack, saveLoaded } from '../../core/lifecycle';
import { session } from '../../core/session';
import { onTimer } from '../../core/timers';
import { view } from '../../core/view';
import { openProfile } from '../../screens/open-profile';
import { installPeopleScreen } from '../../screens/people/people';
import { installProfile } from '../../screens/people/profile';
import { outdatePortrait, portraitSources, showPic } from '../../world/portraits/sources';
import { copyPortraitsAnew, syncPortraits } from '../portraits/sync';
import { ownerNeeds } from '../session/owner';
import { forgetLostNumbers, refreshContacts, resolveOwnerName } from './contacts';
import { worldNeeds } from './world';

const PEOPLE_SCREENS: readonly ScreenName[] = ['contacts', 'list', 'people', 'profile'];

function watchContacts(): void {
  let reading = false;
  const read = async () => {
    reading = true;
    await refreshContacts(true, true).finally(() => {
      reading = false;
    });
  };
  const shown = () => view.panelOpen && !view.gameBlocked && PEOPLE_SCREENS.includes(route.screen);
  onTimer('contacts', read, () => !reading && session.ownerId && shown());
}

async function readContactsAnew(): Promise<void> {
  forgetLostNumbers();
  if (session.ownerId) await refreshContacts();
}

function retakePortrait(id: string): void {
  outdatePortrait(id);
  void syncPortraits(true);
}

export function installPeople(): void {
  installPeopleScreen();
  installProfile();
  ownerNeeds.join({ refreshContacts, resolveOwnerName });
  worldNeeds.join({ retakePortrait });
  neighbours.join({ openProfile, portraitSources, showPic });
  saveLoaded.on('forget the lost numbers', ({ real }) => real && forgetLostNumbers());
  saveLoaded.on('copy the portraits', copyPortraitsAnew);
  gameBack.on('read the contacts', readContactsAnew);
  gameBack.on('copy the portraits', () => syncPortraits(false));
  watchContacts();
  onTimer('first portraits', () => syncPortraits(false));
  onTimer('portraits', () => syncPortraits(false, true));
}
