import { isBlockNote } from '../../../conversations/blocks';
import { since } from '../../../conversations/texts';
import type { Dials } from '../../../core/brain/social';
import { services } from '../../../core/services';
import { T } from '../../prompt-text';
import { textsBy, wordsOf } from '../chat-texts';
import type { ReplyContext } from '../reply-context';
import { isZoiReply, type Occasion } from './occasion';
import { pleaAskedFor } from './pleas';
import { type Stats, statOf } from './relationship';
import { spared } from './spared';

/** Code reads the texts for a block and a good word: a model leaves such optional fields empty. */
const CODE_READS = true;

const OWN_TEXTS = 4;

/** States only that the block stands; whether the Zoi agrees to speak up is the reply's to say. */
function pleadNote({ plead, other }: ReplyContext, burst: string[]): string {
  const blocker = pleaAskedFor(burst, plead);
  if (!blocker) return '';
  return T(blocker.dm ? 'dm.plead.fact' : 'dm.plead.fact.talk', { blocker: blocker.name, other });
}

async function dialsFor(responder: string, burst: string[], mine: string[]): Promise<Dials> {
  if (!services.HalcyraTextRead?.trouble?.(burst, mine)) return {};
  return spared(() => services.HalcyraGoodWord?.leanOf?.(services.HalcyraVoice, responder), {});
}

export async function readByCode(ctx: ReplyContext, occasion: Occasion, stats: Stats): Promise<void> {
  const { conv, responder, burst, readable } = occasion;
  if (!CODE_READS || !services.HalcyraTextRead || !isZoiReply(occasion) || !readable) return;
  // A warning given before the last block has been dealt with.
  const mine = wordsOf(textsBy(since(conv.msgs, isBlockNote), responder).slice(-OWN_TEXTS));
  ctx.pleadNote = pleadNote(ctx, burst);
  ctx.codeRead = {
    burst: [...burst],
    mine,
    friendship: statOf(stats, 'Friendship'),
    romance: statOf(stats, 'Romance'),
    family: Boolean(ctx.kin),
    times: conv.blockTimes?.[responder] ?? 0,
    dials: await dialsFor(responder, burst, mine),
  };
}
