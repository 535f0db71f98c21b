import { services } from '../../../core/services';
import { firstNameIn } from '../../../core/session';
import { blocksOnMe, type PleaCandidate } from '../../social/blocks/good-words';
import { nameFromGame } from '../../town/names';
import type { ReplyContext } from '../reply-context';
import type { Occasion } from './occasion';
import { readStats, tierOf } from './relationship';
import { spared } from './spared';

const UNKNOWN = 'Unknown';

const blockerName = async ({ id, name }: PleaCandidate): Promise<string> =>
  name && name !== UNKNOWN ? name : firstNameIn(await nameFromGame(id)) || UNKNOWN;

const closeEnough = (responder: string, blocker: string): Promise<boolean> =>
  spared(async () => {
    const stats = await readStats(responder, blocker);
    return stats && services.HalcyraGoodWord?.canSpeak?.(tierOf(stats) || 'stranger');
  }, false);

/** Finds those who blocked the texter and would listen to the answering Zoi. One without a name cannot be asked about. */
export async function pleaCandidates(
  ctx: ReplyContext,
  { responder, sender, isReply }: Occasion,
): Promise<void> {
  if (!isReply || !ctx.canBlock) return;
  const candidates = blocksOnMe(sender, responder).map(async (block) => {
    const [name, close] = await Promise.all([blockerName(block), closeEnough(responder, block.id)]);
    return close && name !== UNKNOWN ? [{ ...block, name }] : [];
  });
  ctx.plead = (await Promise.all(candidates)).flat();
}

/** The candidate with whom the burst asks for a good word: the one it names, else the first. */
export function pleaAskedFor(
  burst: readonly string[],
  plead: readonly PleaCandidate[],
): PleaCandidate | undefined {
  if (plead.length === 0) return undefined;
  const names = plead.map(({ name }) => name);
  const read = services.HalcyraTextRead?.askedGoodWord?.(burst.join(' '), names);
  return read?.asked ? (plead.find(({ name }) => name === read.name) ?? plead[0]) : undefined;
}
