import { doubtKey } from '../../screens/account/state/key';
import { inSight } from '../../screens/account/state/redraw';
import { accountStartsOver } from '../../screens/account/state/start-over';
import { strikesRefresh } from '../../screens/account/state/strikes';
import { providerPage } from './provider-page';

/** The key that the account's pages are about, by its fingerprint; empty for none. */
let about: string | null = null;
let calledDead = false;

/**
 * The game has told which key it holds, and whether that works. The first time in a start, the copy tells which it was
 * before. What the phone has judged itself gives way to news from the game.
 */
export function gameHolds(tag: string, dead = false): void {
  const before = about ?? providerPage.copyTag();
  about = tag;
  if (tag !== before) accountStartsOver();
  if (dead === calledDead) return;
  calledDead = dead;
  doubtKey();
  if (inSight('patreon')) void strikesRefresh();
}
