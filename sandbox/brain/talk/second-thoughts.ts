/** Try again and Edit. */
import { globals } from '../surroundings';
import { moveFriendship } from './bond';
import { isPlayers, newestAsked, type Talk, type Text } from './chats';
import { answer, commit, stopAnswer, TEXT_MAX } from './exchange';

const TRIES = 3;

/** Nothing unless the chat ends with a reply. */
export function triesOf(talk: Talk) {
  // The pair that matters is the player's newest text and the last text of the chat; they must be
  // two different texts, with the second from the Zoi.
  const [asked, reply] = [newestAsked(talk), talk.msgs.at(-1)];
  if (!asked || !reply || isPlayers(reply) || talk.owed || talk.blocked) return undefined;
  // `rr` counts the tries used. After one, 3 - 1 leaves 2; at 0 tryAgain refuses, though the
  // record is still returned.
  return { id: reply.id, text: asked.t, left: TRIES - (asked.rr ?? 0), max: TRIES };
}

/** Takes the newest reply back and asks for another, with new words if there are any. */
export function tryAgain(talk: Talk, words: string): boolean {
  // The checks come before any change, so a refusal leaves the talk as it was.
  const asked = newestAsked(talk);
  if (!asked || !triesOf(talk)?.left) return false;
  stopAnswer(talk.zoi);
  // Cuts off everything after the player's text, which may be several replies, and keeps them for
  // the two steps below.
  const thrownAway = talk.msgs.splice(talk.msgs.indexOf(asked) + 1);
  // Undoes what the dropped replies did to the friendship: one that added 2 now takes 2 away.
  // Without this, each try would add its effect on top of the last.
  for (const { d } of thrownAway.flatMap(({ bondFx }) => bondFx ?? [])) moveFriendship(talk.zoi, -d);
  // Blank words keep the old text. The dropped replies are added to those of earlier tries, so
  // `rrTried` grows with each one.
  Object.assign(asked, {
    t: words.trim().slice(0, TEXT_MAX) || asked.t,
    rc: 'sent',
    rr: (asked.rr ?? 0) + 1,
    rrTried: [...(asked.rrTried ?? []), ...thrownAway.map(({ t }) => t)],
  });
  answer(talk);
  commit();
  return true;
}

/**
 * Finds the player's texts only, so a reply's id gives false, as do blank words. The replies after
 * the text stay.
 */
export function editText(talk: Talk, id: string, words: string): boolean {
  const text = talk.msgs.filter(isPlayers).find((text) => text.id === id);
  if (!text || !words.trim()) return false;
  text.t = words.trim().slice(0, TEXT_MAX);
  commit();
  return true;
}

const yourText = (value: string) => ({ value, placeholder: 'Your text', max: TEXT_MAX });

export function askTryAgain(talk: Talk): void {
  const { text = '', left, max } = triesOf(talk) ?? {};
  globals.HalcyraAskConfirm?.({
    title: 'Try again?',
    msg: `Same text, a new reply. Change your text first if you like. ${left} of ${max} tries left.`,
    yes: 'Try again',
    tone: 'primary',
    input: yourText(text),
    // tryAgain checks again, since the chat may have moved on while the question stood open.
    onYes: (words = '') => tryAgain(talk, words),
  });
}

export function askEdit(talk: Talk, { id, t }: Text): void {
  globals.HalcyraAskConfirm?.({
    title: 'Edit your text',
    msg: 'Your Zoi sees the new words from now on. Nothing is sent again.',
    yes: 'Save',
    tone: 'primary',
    input: yourText(t),
    onYes: (words = '') => editText(talk, id, words),
  });
}
