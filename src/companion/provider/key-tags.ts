/** Which service key the phone's copy is, and which the game holds. The page knows keys by their fingerprints only. */
import { device } from '../../core/host-env';
import { doubtKey } from '../../screens/account/state/key';
import { inSight } from '../../screens/account/state/redraw';
import { accountStartsOver } from '../../screens/account/state/start-over';
import { strikesRefresh } from '../../screens/account/state/strikes';

const TAG = 'hc_vk_tag';

/** Empty without a copy in the phone's vault. */
export const copyTag = (): string => device.get(TAG) ?? '';

export function keepCopyTag(tag: string): void {
  if (tag) device.set(TAG, tag);
  else device.remove(TAG);
}

/** The key that the account's pages are about; empty for none. */
let about: string | null = null;
let calledDead = false;

/**
 * The game has told which key it holds, and whether that works. The first time in a start, the copy tells which it was
 * before. What the phone has judged itself gives way to news from the game.
 */
export function gameHolds(tag: string, dead = false): void {
  const before = about ?? copyTag();
  about = tag;
  if (tag !== before) accountStartsOver();
  if (dead === calledDead) return;
  calledDead = dead;
  doubtKey();
  if (inSight('patreon')) void strikesRefresh();
}
