/** What Developer tools and the test bench ask of Talk. */

import { errorText } from '../../../src/core/basics/text';
import type { TalkProbe } from '../../../src/core/brain/developer';
import { PLAYER } from '../memory/store';
import { globals, zoiOf } from '../surroundings';
import { askZoi } from './ask';
import { openTalk, playedId, type Talk, type Text, talkOf } from './chats';
import { commit, showText, stopAnswer } from './exchange';

/**
 * Goes straight to `askZoi`, past the pacing of `answer`, so there are no typing dots or receipts.
 * `showText` gets no reply, so a mood, reaction or tone that comes back has no effect.
 */
async function textFirst(talk: Talk, reason: string): Promise<void> {
  try {
    const { texts } = await askZoi(talk, 1, { first: reason });
    // Meanwhile the chat may have been cleared, or another save loaded.
    if (talkOf(talk.zoi) !== talk || talk.blocked) return;
    for (const [index, words] of texts.entries()) showText({ talk }, words, index);
  } catch (failure) {
    globals.HalcyraLog?.warn('talk', 'the first text failed', errorText(failure));
  }
}

/**
 * Returns its message at once, while the text is still being written.
 */
export function devTalkFirst(): string {
  const zoi = zoiOf(playedId());
  if (!zoi) return 'Needs the game and a Zoi.';
  const talk = openTalk(playedId());
  if (talk.blocked) return `${zoi.first} has you blocked.`;
  void textFirst(talk, 'You feel like saying hi.');
  return `${zoi.first} is writing to you in VELLADM.`;
}

export function devTalkBlock(id: string, on: boolean): boolean {
  if (Boolean(talkOf(id)?.blocked) === on) return false;
  // Stopped before the block is set, so that an answer under way does not land in a blocked chat.
  // Clearing `owed` keeps `resumeAnswers` from asking for it again.
  stopAnswer(id);
  Object.assign(openTalk(id), { blocked: on, owed: false });
  commit();
  return true;
}

/** Nobody in this town bears a grudge for ever. */
export function devTalkReconsider(id: string): boolean {
  // False when there was no block to lift, and then no text is asked for.
  if (!devTalkBlock(id, false)) return false;
  void textFirst(openTalk(id), 'You had blocked them, and have just let them back in.');
  return true;
}

export async function devProbe({ history = [], text }: TalkProbe) {
  const zoi = playedId();
  // The tested text comes last and from the player, so `askZoi` takes it as part of what is to be
  // answered.
  const probe = [...history, { role: 'user', content: text }].map(
    ({ role, content }, at): Text => ({
      k: 'text',
      id: `p${at}`,
      from: role === 'user' ? PLAYER : zoi,
      t: content,
    }),
  );
  try {
    // The talk is a throwaway that never enters the save; the chat itself travels in `probe`.
    return { reply: (await askZoi({ zoi, msgs: [], unread: 0, owed: false }, 1, { probe })).texts };
  } catch (failure) {
    return { error: errorText(failure) };
  }
}
