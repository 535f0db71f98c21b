/*
 * Gives moods and opinions to both sides of an exchange, each naming the other as the cause. The
 * responder's come from the reply's own mood and feel, and need the texts to have been seen. The
 * sender's come from res.theirs and pass through sendersMood, which rules out events, unanswered
 * texts and the too young.
 */
import { nameIn } from '../../../conversations/names';
import { isZoi } from '../../../core/basics/text';
import { services } from '../../../core/services';
import { tooYoung } from '../../town/world';
import type { Ending } from '../state/ending';

/**
 * For the name Mina this gives "Mina, by text".
 */
const byTextFrom = ({ conv }: Ending, zoi: string): string => `${nameIn(conv, zoi)}, by text`;

export function giveResponderMood(end: Ending): unknown {
  const { sender, responder } = end;
  const { mood, level, moodlet, moodTitle } = end.res;
  if (!mood || !end.seen || !isZoi(responder)) return;
  const cause = byTextFrom(end, sender);
  return services.HalcyraActions?.mood?.(mood, level, responder, cause, moodlet, moodTitle, sender);
}

export function setResponderOpinion(end: Ending): void {
  if (!end.res.feel || !end.seen) return;
  // Only an opinion that was really set counts as lasting; the responder's mood alone leaves Try
  // again open.
  if (services.HalcyraMemory?.setOpinion?.(end.responder, end.sender, end.res.feel, 'ai'))
    end.lasting.add('a feeling');
}

/** How the reply makes the sender feel, where it may. */
const sendersMood = ({ res, answered, event, sender }: Ending) =>
  answered && !event && isZoi(sender) && !tooYoung(sender) ? res.theirs : undefined;

export function giveSenderMood(end: Ending): unknown {
  const { sender, responder } = end;
  const theirs = sendersMood(end);
  if (!theirs) return;
  end.lasting.add('a feeling');
  const { mood, level, moodlet, title } = theirs;
  const cause = byTextFrom(end, responder);
  return services.HalcyraActions?.mood?.(mood, level, sender, cause, moodlet, title, responder);
}

export function setSenderOpinion(end: Ending): void {
  // The moodlet doubles as the opinion, so a mood without one changes no opinion.
  const moodlet = sendersMood(end)?.moodlet;
  if (!moodlet || !services.HalcyraMemory) return;
  end.lasting.add('a feeling');
  services.HalcyraMemory.setOpinion?.(end.sender, end.responder, moodlet, 'ai');
}
