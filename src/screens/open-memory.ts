import { nav } from '../chrome/nav';
import { route } from '../chrome/screens';

/** Stands for the player where memories name a Zoi. */
export const TALK = 'talk';

/** Opens what the played Zoi remembers of one person. */
export function openMemory(about: string): void {
  route.memAbout = about;
  nav('memperson');
}
