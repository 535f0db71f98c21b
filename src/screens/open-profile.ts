import { nav } from '../chrome/nav';
import { route } from '../chrome/screens';

/** Opens a person's card; "player" is the player's own. */
export function openProfile(id: string): void {
  route.profileId = id;
  nav('profile');
}
