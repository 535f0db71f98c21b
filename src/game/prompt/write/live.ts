import { otherId } from '../../../conversations/pair';
import type { Conversation } from '../../../core/records/conversation';
import { services } from '../../../core/services';
import { clock } from '../../../core/session';
import { quotedList, T } from '../../prompt-text';
import type { ReplyContext } from '../reply-context';
import { CHANGING, factsPart, type Part, type Writing, writingFor, written } from './pieces';

const planTogether: Part = ({ conv, responder }) =>
  conv && services.HalcyraPlans?.line?.(responder, otherId(conv, responder));

/** What changes from turn to turn, in front of the newest texts. */
const LIVE_BLOCK: readonly Part[] = [
  ({ ctx }) => ctx.memorySteady && ctx.memNow,
  (writing) => factsPart(writing, writing.ctx.factsNow),
  ({ ctx, names }) => ctx.liveNow && T('dm.live', { ...names, live: ctx.liveNow }),
  CHANGING.otherFeelings,
  CHANGING.opinion,
  planTogether,
  CHANGING.thoughts,
  CHANGING.named,
  CHANGING.liveMoments,
  ({ ctx }) => ctx.selfFacts,
  CHANGING.extras,
  ({ ctx }) => ctx.actNote,
  ({ ctx }) => ctx.suggestNote,
  ({ ctx }) => ctx.prior && T(`reply.prior.${ctx.prior}`),
  ({ ctx }) => ctx.moved && T('time.moved'),
  ({ ctx }) => ctx.act && ctx.canAct && services.HalcyraActions && T('reply.remind'),
];

const afterUnblock: Part = ({ ctx, conv, responder }) =>
  conv?.after &&
  String(conv.after.by) === responder &&
  services.HalcyraBlockHold?.afterLine?.(conv.after, { other: ctx.other, today: clock.dayNum, T });

/** Why the Zoi texted first is told to their next answer only, and to every Try again of that. */
function untoldOpening({ ctx, conv, responder }: Writing): Conversation['opened'] {
  const opened = conv?.opened;
  return opened && String(opened.by) === responder && (!opened.told || ctx.reroll) ? opened : undefined;
}

const whyTheyTexted: Part = (writing) => {
  const opened = untoldOpening(writing);
  return opened && T('dm.opened', { other: writing.ctx.other, why: opened.why });
};

const manner: Part = ({ ctx, responder }) =>
  !ctx.onCall && services.HalcyraVoice?.mannerLine?.(responder, { noRomance: ctx.romanceOpen !== true });

const style: Part = ({ ctx, names }) =>
  !ctx.onCall && T('reply.style', { ...names, lang: services.HalcyraChat?.langLine?.(ctx.other) ?? '' });

/** After the newest texts. A model heeds most what it read last, so what holds for every text closes the request. */
const CLOSING_NOTES: readonly Part[] = [
  ({ ctx }) => ctx.askedNote,
  ({ ctx }) => ctx.pleadNote,
  ({ ctx }) => ctx.treatNote,
  afterUnblock,
  ({ ctx }) => ctx.turn?.note,
  whyTheyTexted,
  ({ ctx }) => ctx.reroll && T('reply.reroll', { tried: quotedList(ctx.reroll.tried) }),
  manner,
  style,
];

/** Empty for a text the Zoi starts, which keeps everything in its system message. */
export const liveBlock = (ctx: ReplyContext, conv: Conversation | null, responder: string): string =>
  ctx.initiate ? '' : written(LIVE_BLOCK, writingFor(ctx, conv, responder));

/** Empty for a text the Zoi starts. Marks the context when it tells the Zoi why they texted first. */
export function liveNotes(ctx: ReplyContext, conv: Conversation | null, responder: string): string {
  if (ctx.initiate) return '';
  const writing = writingFor(ctx, conv, responder);
  if (untoldOpening(writing)) ctx.openedUsed = true;
  return written(CLOSING_NOTES, writing);
}
