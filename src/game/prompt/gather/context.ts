import { guarded } from '../../../core/async';
import type { Conversation } from '../../../core/records/conversation';
import type { Settings } from '../../../core/records/settings-record';
import { services } from '../../../core/services';
import { treatDev } from '../../social/treat/records';
import { treatRead } from '../../social/treat/texts';
import type { Prior, ReplyContext, UnblockAsk } from '../reply-context';
import { takeActNote } from './act-note';
import { answerAsked } from './asked';
import { chooseSectionsAndFields } from './choices';
import { readByCode } from './code-read';
import { sharedKnowledge } from './knowledge';
import { type Occasion, occasionOf } from './occasion';
import { pleaCandidates } from './pleas';
import { readAll } from './reads';
import { firstRecord } from './record';
import { type Stats, statOf } from './relationship';
import { spared } from './spared';
import { gateRomance, settleKin } from './ties';

type Step = (ctx: ReplyContext, occasion: Occasion, stats: Stats) => void | Promise<void>;

const readTies: Step = async (ctx, { responder }) => {
  ctx.ties = await spared(() => services.HalcyraChat?.tiesOf?.(responder, ctx.tier === 'romance'), {});
};

const readTreatment: Step = (
  ctx,
  { conv, responder, sender, twoRuza, unblock, probe, inSameSave },
  stats,
) => {
  // A sleeper has seen none of it. The same texts are read again once they are awake.
  if (!twoRuza || unblock || ctx.asleep || !inSameSave()) return;
  // After a failed read the friendship is unknown: 0 would make a stranger of a close friend.
  const read = () => treatRead(conv, responder, sender, ctx, stats && statOf(stats, 'Friendship'));
  guarded('treat', 'reading the texts', probe.treat ? () => treatDev(read) : read);
};

const takeNote: Step = (ctx, { conv, responder }) => {
  ctx.actNote = takeActNote(conv, responder);
};

/** Each works on what those before it left. */
const STEPS: readonly Step[] = [
  settleKin,
  sharedKnowledge,
  readTies,
  pleaCandidates,
  answerAsked,
  readByCode,
  gateRomance,
  chooseSectionsAndFields,
  readTreatment,
  // Last, so that an assembly that fails leaves the note on the chat for the next attempt.
  takeNote,
];

/**
 * Everything that `responder` knows at this moment, for writing to `sender`. `event` is what makes them text
 * of their own accord, empty for a reply. Rejects when a read fails that the content rules need.
 */
export async function buildContext(
  conv: Conversation,
  responder: string,
  sender: string,
  prior: Prior,
  cfg: Readonly<Settings>,
  event = '',
  unblock: UnblockAsk | null = null,
  probe: Occasion['probe'] = {},
): Promise<ReplyContext> {
  const occasion = occasionOf({ conv, responder, sender, event, unblock, probe });
  const reads = await readAll(occasion);
  const ctx = firstRecord(occasion, reads, prior, cfg);
  for (const step of STEPS) await step(ctx, occasion, reads.stats);
  return ctx;
}
