import { nav, navToCard, redrawCard } from '../chrome/nav';
import { route } from '../chrome/screens';
import { isZoi } from '../core/basics/text';
import { door } from '../core/door';
import { contactById, session } from '../core/session';

/** Opens a person's card; "player" is the player's own. */
export function openProfile(id: string | number | null | undefined): void {
  const next = String(id ?? '');
  if (!next) return;
  navToCard(next);
  // The game may have put them into the phone since the last read.
  if (isZoi(next) && next !== session.ownerId && !contactById(next)) void door.people.refreshContacts(true);
}

/** Fills the card anew, if one shows. Rows that are open stay as they are. */
export function reloadCard(): void {
  if (route.screen === 'profile') redrawCard();
}

/** Stands for the player where memories name a Zoi. */
export const TALK = 'talk';

/** Opens what the played Zoi remembers of one person. */
export function openMemory(about: string): void {
  route.memAbout = about;
  nav('memperson');
}
