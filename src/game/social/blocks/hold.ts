import { holdsBlock, timesBlocked } from '../../../conversations/blocks';
import { guarded } from '../../../core/async';
import type { BlockHoldBrain, Dials } from '../../../core/brain/social';
import { saveGame } from '../../../core/host-env';
import { log } from '../../../core/log';
import type { Block, Conversation } from '../../../core/records/conversation';
import { services } from '../../../core/services';
import { clock } from '../../../core/session';
import { BLOCK_COOL_DAYS } from './rules';

/** The brain's rules for how long a block holds, where code decides that and not the AI. */
export const holdRules = (): BlockHoldBrain | undefined =>
  services.HalcyraBlockHold?.CODE_BLOCK_HOLD ? services.HalcyraBlockHold : undefined;

export const leaningsOf = async (id: string): Promise<Dials> =>
  (await services.HalcyraGoodWord?.leanOf?.(services.HalcyraVoice, id)) ?? {};

/** A forgiving Zoi holds out less long than a proud one, but their leanings take a while to read. */
async function refineHold(
  conv: Conversation,
  block: Block,
  holdFor: (dials: Dials) => number,
): Promise<void> {
  if (!services.HalcyraGoodWord?.leanOf) return;
  const dials = await leaningsOf(block.by);
  if (!holdsBlock(conv, block)) return;
  const hold = holdFor(dials);
  if (hold === block.hold) return;
  block.nextDay = (block.nextDay ?? 0) + hold - (block.hold ?? 0);
  block.hold = hold;
  saveGame();
}

/** Gives a Zoi's new block the day on which they first think again. One set on an unread day has none. */
export function startHold(conv: Conversation, block: Block): void {
  const { day, by, why = '' } = block;
  if (day === undefined) return;
  block.nextDay = day + BLOCK_COOL_DAYS;
  const rules = holdRules();
  if (!rules) return;
  const [kind, times] = [rules.kindOf(why), timesBlocked(conv, by)];
  const holdFor = (dials: Dials) => rules.holdDays(kind, { times, dials });
  const hold = holdFor({});
  Object.assign(block, { kind, hold, nextDay: day + hold });
  log.info('block', `the block holds ${hold} game days (${kind}, time ${times})`);
  guarded('block', 'the leanings', () => refineHold(conv, block, holdFor));
}

/** Texts sent into a Zoi's block may make it last a day longer. */
export function extendHold({ block }: Conversation, blocker: string): void {
  if (block?.by !== blocker || block.own || !block.kind) return;
  if (holdRules()?.extend(block, { day: clock.dayNum }))
    log.info('block', `texts while blocked: the hold grows a day, to day ${block.nextDay}`);
}
