import { accountStartsOver } from '../../screens/account/state/start-over';
import { providerPage } from './provider-page';

/** The key that the account's pages are about, by its fingerprint; empty for none. */
let about: string | null = null;

/** The game has told which key it holds. The first time in a start, the copy tells which it was before. */
export function gameHolds(tag: string): void {
  const before = about ?? providerPage.copyTag();
  about = tag;
  if (tag !== before) accountStartsOver();
}
