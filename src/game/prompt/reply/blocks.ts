import { nameRe } from '../../../chatkit/name-re';
import { timesBlocked } from '../../../conversations/blocks';
import { firstName } from '../../../conversations/names';
import type { CodeRead } from '../../../core/brain/social';
import { log } from '../../../core/log';
import type { Block, Conversation } from '../../../core/records/conversation';
import { services } from '../../../core/services';
import { clock } from '../../../core/session';
import type { PleaCandidate } from '../../social/blocks/good-words';
import { unblockPair } from '../../social/blocks/unblock';
import { pleaAskedFor } from '../gather/pleas';
import { hasSeenTexts } from './decisions';
import type { Reading } from './dm-reply';

function provoked(read: CodeRead, tone: string | null): string | null {
  const decision = services.HalcyraTextRead?.blockDecision?.({ ...read, tone });
  if (!decision) return null;
  log.info('block', 'code read: they block', { chance: decision.chance, score: decision.score });
  return decision.why;
}

function warnedInVain({ mine, burst, friendship, romance }: CodeRead, partner: boolean): string | null {
  const { HalcyraBlockHold: hold, HalcyraTextRead: reader } = services;
  if (!hold?.CODE_BLOCK_HOLD) return null;
  const hostility = reader?.hostility?.(burst);
  // A failed read may also come back as a promise, which is no yes.
  const stopIgnored = reader?.stopIgnored?.(mine, burst) === true;
  const read = { mine, burst, hostility, stopIgnored, friendship, romance, partner };
  const why = hold.keptRoll ? hold.keptRoll(read) : hold.keptOn?.(read);
  if (!why) return null;
  log.info('block', 'code read: they warned, it went on, they block');
  return why;
}

/** Where code can read the texts it decides a block itself; failing that, the model's word stands. */
export function blockByCode({ outcome: { codeRead, canBlock, tier }, extras, reply }: Reading): void {
  if (!codeRead || !services.HalcyraTextRead || !canBlock || !hasSeenTexts(reply)) return;
  const partner = tier === 'romance';
  const why = provoked(codeRead, extras.tone) ?? warnedInVain(codeRead, partner) ?? reply.block ?? null;
  const unfair =
    why !== null && services.HalcyraBlockHold?.unfair?.(why, { romance: codeRead.romance, partner });
  if (unfair) log.info('block', 'no block: sexual texts from their partner');
  reply.block = unfair ? null : why;
}

interface Plea {
  blocker: PleaCandidate | undefined;
  said: string;
}

function pleaAgreedTo({ outcome, exchange, reply }: Reading, burst: string[]): Plea | null {
  const blocker = pleaAskedFor(burst, outcome.plead);
  if (!blocker) return null;
  const answer = services.HalcyraTextRead?.answer?.(reply.texts);
  log.info('dm', 'code read: a good word asked for', { who: exchange.responder, about: blocker.id, answer });
  return answer === 'yes' ? { blocker, said: reply.texts.join(' ') } : null;
}

/** The model writes only what they will say, so the names tell to whom. "Maria" also begins "Maria Clara". */
function blockerNamed({ outcome: { plead }, exchange }: Reading, said: string): PleaCandidate | undefined {
  const words = [...exchange.asked, said].join('\n');
  const named = plead.filter(({ name }) => nameRe([name]).test(words));
  return named.sort((a, b) => b.name.length - a.name.length)[0] ?? plead[0];
}

function pleaOf(reading: Reading): Plea | null {
  const { outcome, extras, reply } = reading;
  if (outcome.codeRead && services.HalcyraTextRead && reply.status === 'reply') {
    return pleaAgreedTo(reading, outcome.codeRead.burst);
  }
  return extras.plead ? { blocker: blockerNamed(reading, extras.plead), said: extras.plead } : null;
}

/** Nothing starts here: the good word goes only once a text of the reply was really shown. */
export function goodWord(reading: Reading): void {
  const plea = pleaOf(reading);
  if (!plea?.blocker) return;
  const { conv, responder, sender } = reading.exchange;
  reading.reply.goodWord = {
    blocker: plea.blocker.id,
    by: responder,
    byName: firstName(conv, responder),
    said: plea.said,
    blockerName: plea.blocker.name,
    conv: plea.blocker.dm ?? '',
    forName: firstName(conv, sender),
  };
}

function keepBlock(conv: Conversation, block: Block, waitDays: Reading['extras']['waitDays']): void {
  const days = services.HalcyraGoodWord?.holdDays?.(waitDays, timesBlocked(conv, block.by));
  if (days !== undefined && clock.dayNum !== null) block.nextDay = clock.dayNum + days;
}

/** A block is lifted at once, so that the texts that follow get through. While any stays, nothing is shown. */
export function settleUnblock({ exchange: { conv, responder, why }, extras, reply }: Reading): void {
  if (why !== 'unblock') return;
  const relents = extras.unblock === true;
  // The player's block may wait under theirs, or have taken its place meanwhile. It is not theirs to decide on.
  if (conv.block?.by === responder) {
    if (relents) unblockPair(conv, 'decided to');
    else keepBlock(conv, conv.block, extras.waitDays);
  }
  if (relents && !conv.block) return;
  log.info('block', 'still blocked', { zoi: responder, nextDay: conv.block?.nextDay });
  reply.status = 'skip';
  reply.texts = [];
}
