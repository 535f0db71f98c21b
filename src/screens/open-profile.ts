import { navToCard, redrawCard } from '../chrome/nav';
import { route } from '../chrome/screens';

/** Opens a person's card; "player" is the player's own. */
export function openProfile(id: string | number | null | undefined): void {
  if (id === null || id === undefined || id === '') return;
  navToCard(String(id));
}

/** Fills the card anew, if one shows. Rows that are open stay as they are. */
export function reloadCard(): void {
  if (route.screen === 'profile') redrawCard();
}
