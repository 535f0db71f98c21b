/*
 * Applies what a reply does to contacts, blocks and calls. The conditions differ: a block needs
 * the texts to have been seen, while the rest need an answer. Blocks and calls are left out for
 * events.
 */
import { isZoi } from '../../../core/basics/text';
import { services } from '../../../core/services';
import { blockPair } from '../../social/blocks/block';
import { goodWordGo } from '../../social/blocks/good-words';
import { incoming, ringIncoming, stopRingOf } from '../../social/rings/ring';
import { saveByName } from '../../town/save-by-name';
import { tooYoung } from '../../town/world';
import type { Ending } from '../state/ending';

export async function saveNamedNumber({ responder, answered, res }: Ending): Promise<void> {
  if (answered && res.save) await saveByName(responder, res.save);
}

/** Texting back means that they have the number now. */
export function saveSendersNumber({ sender, responder, answered }: Ending): void {
  // Both sides must be Zois old enough for a phone; one who is not is enough to save nothing.
  const bothHavePhones = [sender, responder].every((id) => isZoi(id) && !tooYoung(id));
  if (answered && bothHavePhones) services.HalcyraMemory?.saveContact?.(responder, sender, 'zoi');
}

/**
 * The good word also needs a shown text, and is entered as lasting before it sets out.
 */
export function putInGoodWord(end: Ending): unknown {
  if (!end.res.goodWord || !end.answered || end.shown.length === 0) return;
  end.lasting.add('a good word');
  return goodWordGo(end.res.goodWord);
}

export function block({ conv, sender, responder, event, seen, res }: Ending): void {
  // Only the type is tested, so an empty string gets past this check as well.
  if (typeof res.block !== 'string' || !seen || event) return;
  const blocked = blockPair(conv, responder, sender, res.block);
  // They may be ringing the very one whom they block.
  if (blocked && incoming()?.to === sender) stopRingOf(responder);
}

/**
 * A call needs an explicit true, not just any truthy value.
 */
export function ring({ conv, sender, responder, event, answered, res }: Ending): void {
  if (res.call === true && answered && !event) ringIncoming(conv, responder, sender);
}
