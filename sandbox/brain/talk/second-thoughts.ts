/** Try again and Edit. */
import { isPlayers, newestAsked, type Talk } from './chats';
import { answer, commit, stopAnswer, TEXT_MAX } from './exchange';

const TRIES = 3;

/** Nothing unless the chat ends with a reply. */
export function triesOf(talk: Talk) {
  const [asked, reply] = [newestAsked(talk), talk.msgs.at(-1)];
  if (!asked || !reply || isPlayers(reply) || talk.owed || talk.blocked) return undefined;
  return { id: reply.id, text: asked.t, left: TRIES - (asked.rr ?? 0), max: TRIES };
}

/** Takes the newest reply back and asks for another, with new words if there are any. */
export function tryAgain(talk: Talk, words: string): boolean {
  const asked = newestAsked(talk);
  if (!asked || !triesOf(talk)?.left) return false;
  stopAnswer(talk.zoi);
  talk.msgs.splice(talk.msgs.indexOf(asked) + 1);
  Object.assign(asked, {
    t: words.trim().slice(0, TEXT_MAX) || asked.t,
    rc: 'sent',
    rr: (asked.rr ?? 0) + 1,
  });
  answer(talk);
  commit();
  return true;
}

export function editText(talk: Talk, id: string, words: string): boolean {
  const text = talk.msgs.filter(isPlayers).find((text) => text.id === id);
  if (!text || !words.trim()) return false;
  text.t = words.trim().slice(0, TEXT_MAX);
  commit();
  return true;
}
