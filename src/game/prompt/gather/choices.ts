import { fieldsFor, sectionsFor } from '../../../chatkit/model/fields';
import { services } from '../../../core/services';
import type { ReplyContext } from '../reply-context';
import { isOutdoors } from './facts';
import { isZoiReply, type Occasion, seedOf } from './occasion';
import { type Stats, statOf } from './relationship';

const hasAny = (tie: unknown): boolean => (Array.isArray(tie) ? tie.length > 0 : Boolean(tie));

/** The Zoi has a partner or a family, and the texter is not it. */
const hasOthersAtHome = ({ ties, tier, kin }: ReplyContext): boolean =>
  (hasAny(ties.partner) && tier !== 'romance') || (hasAny(ties.family) && !kin);

/** Both phrases are the news module's. */
const isTelling = ({ askedNote, knows }: ReplyContext): boolean =>
  askedNote.includes('and you tell them') || knows.includes('pass this on');

/** A reply gets a prompt section or an optional field only where it can matter. */
export function chooseSectionsAndFields(ctx: ReplyContext, occasion: Occasion, stats: Stats): void {
  if (!isZoiReply(occasion)) return;
  const { conv, burst, readable: english } = occasion;
  const { together, tier, canAct, canSave, canCall, canBlock } = ctx;
  ctx.sections = sectionsFor({
    burst,
    english,
    together,
    mayRomance: ctx.romanceOpen,
    romanceClosed: !ctx.romanceOpen,
    outdoors: isOutdoors(ctx.liveNow),
    family: hasOthersAtHome(ctx),
  });
  ctx.fields = fieldsFor({
    burst,
    english,
    asked: services.HalcyraChat?.askedFor?.(burst),
    named: Boolean(ctx.named),
    telling: isTelling(ctx),
    tier,
    codeRead: Boolean(ctx.codeRead),
    friendship: statOf(stats, 'Friendship'),
    hostileLately: conv.lastTone === 'hostile',
    seed: seedOf(occasion),
    canAct,
    canSave,
    canCall,
    canBlock,
  });
}
