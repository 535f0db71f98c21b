/*
 * Turns the tone and the bond change of a reply into changes between Zois. readTone can replace
 * end.tone, which moveRelationship then tests and passes on, so it has to run first to have an
 * effect there. moveRelationship covers the two who text, and moveThirdPerson covers somebody the
 * texts were about. That person is known only by name and must be looked up first, which is why
 * the change is entered in end.lasting before it is certain.
 */
import { isZoi } from '../../../core/basics/text';
import { log } from '../../../core/log';
import { services } from '../../../core/services';
import { dmBond, nudgeBond } from '../../social/bond/nudge';
import type { Ending } from '../state/ending';
import { keepMovesOn } from '../state/reply-bond';
import { reopenTryAgain } from './chat';

export function readTone(end: Ending): void {
  const voice = services.HalcyraVoice;
  if (!voice?.codeTone) return;
  const { codeRead, treatFact } = end.attempt.outcome ?? {};
  const hostility = codeRead ? services.HalcyraTextRead?.hostility?.(codeRead.burst) : null;
  // The tone that the reply came with stands when codeTone returns nothing.
  end.tone =
    voice.codeTone({ tone: end.tone, hostility: hostility ?? null, treat: treatFact ?? null }) || end.tone;
}

function feedGrowth({ sender, responder, res, tone }: Ending): void {
  const voice = services.HalcyraVoice;
  const bond = res.bond ?? null;
  // The responder's push carries the tone; the sender's below passes null in its place.
  voice?.pushNudge?.(responder, bond, null, tone);
  // The sender lives the same change.
  if (bond && isZoi(sender) && sender !== responder) voice?.pushNudge?.(sender, bond, null, null);
}

export function moveRelationship(end: Ending): unknown {
  const { conv, sender, responder, res } = end;
  // A text about an unblock moves the relationship even if it was not seen, unless a block stands
  // again by now.
  const unblocked = end.why === 'unblock' && !conv.block;
  if (!(res.bond || end.tone) || !(end.seen || unblocked)) return;
  feedGrowth(end);
  if (res.tone) conv.lastTone = res.tone;
  const change = dmBond(res.bond, res.tone);
  // Without a shown text, shown[0] is undefined, yet the bond is still nudged.
  return change && keepMovesOn(end.shown[0], nudgeBond(conv, sender, responder, change));
}

async function findKnown({ sender, responder }: Ending, name: string): Promise<string | null | undefined> {
  const id = await services.HalcyraChat?.findKnown?.(responder, name, [sender]);
  if (!id) log.info('dm', `no one they know goes by ${name}`, { zoi: responder });
  return id;
}

/** What the texts told the Zoi about somebody else changes how they stand with that person. */
export async function moveThirdPerson(end: Ending): Promise<void> {
  const { about } = end.res;
  if (!about || !end.seen || end.event || !services.HalcyraChat?.findKnown) return;
  const change = dmBond(about.bond);
  if (!change) return;
  end.lasting.add('feelings about a third Zoi');
  // A lookup that fails is treated like a name that nobody goes by: the entry in end.lasting is
  // taken back.
  const third = await findKnown(end, about.who).catch(() => null);
  if (!third) reopenTryAgain(end, 'feelings about a third Zoi');
  else if (end.inSameLoad()) await nudgeBond(null, end.responder, String(third), change);
}
