import { convKey } from '../../../conversations/pair';
import { sameLoad } from '../../../core/async';
import { isZoi } from '../../../core/basics/text';
import type { RomanceState } from '../../../core/brain/reply';
import { log } from '../../../core/log';
import type { BondChange, BondMove, Conversation } from '../../../core/records/conversation';
import { services } from '../../../core/services';
import { romanceAgesOk, tooYoung } from '../../town/world';
import { bondWithout, changeFor, kindsOf } from './rules';
import { type BondWrite, bondApply } from './writer';

/** By pair key, the last change queued: two at once would read the same old value, and pass the day's cap. */
const bondLine = new Map<string, Promise<unknown>>();

/** The change that a reply's asks and its tone label come to; null when nothing moves. */
export const dmBond = (asked: BondChange | null | undefined, tone?: string | null): BondChange | null =>
  changeFor(asked, (tone && services.HalcyraVoice?.toneGroup?.(tone)) || '');

/** Never rejects. */
export async function romanceOf(a: string, b: string): Promise<RomanceState> {
  const brain = services.HalcyraChat;
  try {
    return (await (brain?.romanceState ? brain.romanceState(a, b) : brain?.kinState?.(a, b))) || 'unknown';
  } catch {
    return 'unknown';
  }
}

/** Why nothing romantic may move between the two; empty when it may. */
async function romanceBar(a: string, b: string, kinChecked: boolean): Promise<string> {
  if (!romanceAgesOk(a, b)) return 'their ages do not allow it, or are not read yet';
  return kinChecked || (await romanceOf(a, b)) === 'none' ? '' : 'they are family, or that could not be read';
}

function queue(key: string, write: BondWrite): Promise<BondMove[]> {
  const moved = (bondLine.get(key) ?? Promise.resolve()).then(() => bondApply(write));
  const settled: Promise<unknown> = moved
    .catch(() => {})
    .then(() => bondLine.get(key) === settled && bondLine.delete(key));
  bondLine.set(key, settled);
  return moved;
}

/**
 * The one way in which the game's relationship of two Ruza is changed; gives what really moved. With a chat,
 * a note there says so. `kinChecked` is for a change that only takes back an earlier one.
 */
export async function nudgeBond(
  conv: Conversation | null,
  a: string,
  b: string,
  asked: BondChange | null,
  kinChecked = false,
): Promise<BondMove[]> {
  if (!asked || !isZoi(a) || !isZoi(b)) return [];
  const key = convKey(a, b);
  if (tooYoung(a) || tooYoung(b)) {
    log.info('bond', 'left alone: one of them is a child', { conv: key });
    return [];
  }
  const inSameLoad = sameLoad();
  const bar = asked.Romance ? await romanceBar(a, b, kinChecked) : '';
  if (bar) log.info('bond', `romance left alone: ${bar}`, { conv: key });
  const change = bar ? bondWithout(asked, 'Romance') : asked;
  return kindsOf(change).length > 0 ? queue(key, { conv, a, b, change, inSameLoad }) : [];
}
