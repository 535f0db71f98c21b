/*
 * Turns the fields a model wrote beside its texts into decisions on the shared reply, and starts
 * the hunt for a game action. The steps depend on their order: takeExtras needs the feeling that
 * cleanTexts found and leaves the model's block for blockByCode to confirm or replace, while
 * startActing comes after settleUnblock, whose "skip" stops it.
 */
import { isZoi } from '../../../core/basics/text';
import { isOn } from '../../../core/records/settings-record';
import { services } from '../../../core/services';
import type { DmReply, Reading } from './dm-reply';

/**
 * The quote before mood keeps "texter_mood" from matching, so the two moods of one answer stay
 * apart.
 */
const MOOD_FIELD = /"mood"\s*:\s*"([^"]*)"/;

export const hasSeenTexts = ({ status }: DmReply): boolean => status === 'reply' || status === 'read';

/** The game's mood for a model's words such as "happy 2". */
function moodIn(words: string | null | undefined): DmReply['theirs'] {
  const tag = words ? services.HalcyraActions?.parseTags?.(`[MOOD: ${words}]`) : null;
  if (!tag?.mood) return undefined;
  return { mood: tag.mood, level: tag.level, moodlet: tag.moodlet ?? '', title: tag.moodTitle ?? '' };
}

/** A model may write any field; only those that this reply was allowed count. */
export function takeExtras({ outcome, extras, reply }: Reading): void {
  const { nums, bond, canBlock, canCall, canAct } = outcome;
  // With nums { 1: 'm2' }, a replyN of 1 gives 'm2', while 5 or null gives null.
  Object.assign(reply, {
    react: extras.react,
    replyId: (extras.replyN !== null && nums[extras.replyN]) || null,
    feel: extras.feel ?? reply.feel ?? null,
    bond: bond ? extras.bond : null,
    tone: bond ? extras.tone : null,
    about: bond ? extras.about : null,
    theirs: bond ? moodIn(extras.texterMood) : undefined,
    block: canBlock ? extras.block : null,
    call: canCall ? extras.call : null,
    do: canAct ? extras.do : null,
    save: canAct ? extras.save : null,
  } satisfies Partial<DmReply>);
}

export function ownMood({ outcome, reply }: Reading): void {
  const own = moodIn(MOOD_FIELD.exec(outcome.text)?.[1]);
  if (own)
    Object.assign(reply, { mood: own.mood, level: own.level, moodlet: own.moodlet, moodTitle: own.title });
}

/** Finding a game action takes seconds, so the search starts while the texts are still being typed. */
export function startActing({ outcome, exchange, reply }: Reading): void {
  const chat = services.HalcyraChat;
  const { responder, event, cfg, suggested, asked, askOpts } = exchange;
  const mayAct = outcome.canAct && !event && isOn(cfg, 'act') && isZoi(responder) && hasSeenTexts(reply);
  if (!chat?.prepareAct || !mayAct || suggested) return;
  // A named action goes straight to the search. Without tags, only a reply in words can have
  // agreed to something, and that check stays on the reply as a promise.
  const tags = chat.tagsOf?.(reply.do, null);
  if (tags) chat.prepareAct(tags, responder);
  else if (reply.status === 'reply') reply.agree = chat.askAgreed?.(responder, asked, reply.texts, askOpts);
}
