/*
 * Runs the exchange of texts between the player and the Zois. `send` stores a text and either adds
 * it to the answer under way or starts one with `answer`, which lets the pacing library drive
 * receipts, dots and texts through callbacks. `finish` applies the effects and starts again if
 * newer texts came in. `underWay` holds at most one answer per Zoi, while `owed` in the save lets
 * `resumeAnswers` pick up one that had not begun.
 */
import type { ExchangeHandle, ExchangeResult, ReceiptState } from '../../../src/ai/pace/hooks';
import { signal } from '../../game/signal';
import { fullName } from '../../world/person';
import { actions, doings, obey } from '../actions';
import { PLAYER } from '../memory/store';
import { globals, keep, zoiOf } from '../surroundings';
import { askZoi, type TalkReply } from './ask';
import { moveFriendship, TONE_STEPS } from './bond';
import {
  addText,
  allTalks,
  foldTalk,
  hasArrived,
  isPlayers,
  newestAsked,
  openTalk,
  playedId,
  type Talk,
  type Text,
} from './chats';

export const TEXT_MAX = 600;
const MESSAGE_ID = /^m[0-9a-z]+$/;

/** An answer under way. */
interface Answering {
  talk: Talk;
  walk?: ExchangeHandle;
  /** The newest of the texts that it answers. */
  asked: Text | undefined;
  reply?: TalkReply;
  dots: 'off' | 'on' | 'pause';
}

/** By Zoi id: an answer goes on when the player swaps to somebody else. */
const underWay = new Map<string, Answering>();

export const talkChanged = signal();

export const dotsOf = (zoi: string): Answering['dots'] => underWay.get(zoi)?.dots ?? 'off';

export const isOnScreen = (zoi: string): boolean =>
  zoi === playedId() && Boolean(globals.HalcyraPhone?.isVisible('halcyra'));

export function commit(): void {
  keep();
  talkChanged.emit();
}

function setReceipts({ talk, asked }: Answering, state: ReceiptState): void {
  // Covers the player's texts up to the one being answered. Without `asked`, the slice has no end
  // and takes the whole chat.
  for (const text of talk.msgs.slice(0, asked && talk.msgs.indexOf(asked) + 1).filter(isPlayers)) {
    // A receipt does not go backwards: `read` stays, and `delivered` does not return to `sent`.
    // Blocked texts keep their mark.
    const isPast = text.rc === 'read' || (text.rc === 'delivered' && state === 'sent');
    if (!isPast && hasArrived(text)) text.rc = state;
  }
  commit();
}

function announce({ zoi }: Talk, { id, t }: Text): void {
  const sender = zoiOf(zoi);
  if (!sender || zoi !== playedId()) return;
  const target = { app: 'talk', zoi, msg: id } as const;
  globals.HalcyraPhone?.notify({ key: `talk:${zoi}`, app: 'talk', title: fullName(sender), text: t, target });
}

export function showText(
  { talk, reply }: Pick<Answering, 'talk' | 'reply'>,
  words: string,
  index: number,
): void {
  const text = addText(talk, {
    from: talk.zoi,
    t: words,
    ai: true,
    replyTo: index === 0 ? reply?.replyTo : undefined,
  });
  // From the first text shown the answer counts as begun, so a reload does not ask for it a second
  // time.
  talk.owed = false;
  if (!isOnScreen(talk.zoi)) {
    talk.unread++;
    announce(talk, text);
  }
  commit();
}

function takeEffect({ talk, asked, reply }: Answering): void {
  if (reply?.react && asked) {
    asked.rx = { ...asked.rx, [talk.zoi]: reply.react };
    globals.HalcyraChatKit?.pop(asked.id, false);
  }
  // A tone without an entry, such as `neutral`, gives no step and hence no move.
  const moves = moveFriendship(talk.zoi, TONE_STEPS[reply?.tone ?? 'neutral']);
  // The moves are shown on the Zoi's newest text. If the player has written since, friendship
  // still changes but no text carries it.
  const last = talk.msgs.at(-1);
  if (last && !isPlayers(last)) last.bondFx = moves;
  if (reply?.mood) actions.mood(reply.mood, undefined, talk.zoi);
  if (reply?.do) obey(talk.zoi, reply.do);
  // Comes last because folding may cut old texts out of `msgs`.
  foldTalk(talk, false);
}

const isOvertaken = ({ talk, asked }: Answering): boolean => newestAsked(talk) !== asked;

function finish(answering: Answering, { status }: ExchangeResult<TalkReply>): void {
  const { talk } = answering;
  // Must come before `answer` below, which does nothing while this Zoi still has an entry.
  underWay.delete(talk.zoi);
  talk.owed = false;
  if (status === 'setup') setReceipts(answering, 'failed');
  if (status === 'reply' || status === 'read') takeEffect(answering);
  // Sets `owed` again for the next round, so it has to follow the line that clears it.
  if (isOvertaken(answering)) answer(talk);
  commit();
}

/** `gather` waits for more texts before the AI is asked. */
export function answer(talk: Talk, gather = false): void {
  const pace = globals.HalcyraPace;
  if (!pace || talk.blocked || underWay.has(talk.zoi)) return;
  const answering: Answering = { talk, asked: newestAsked(talk), dots: 'off' };
  const coverNewTexts = (): void => {
    answering.asked = newestAsked(talk);
  };
  talk.owed = true;
  underWay.set(talk.zoi, answering);
  answering.walk = pace.run<TalkReply>({
    tag: 'talk',
    quiet: gather ? pace.BURST_MS : 0,
    quick: !gather,
    absorbed: coverNewTexts,
    superseded: () => isOvertaken(answering),
    async ask(attempt) {
      // Taken anew on each attempt, so that receipts and the overtaken check match the history
      // that `askZoi` is about to read.
      coverNewTexts();
      answering.reply = await askZoi(talk, attempt);
      return answering.reply;
    },
    receipt: (state) => setReceipts(answering, state),
    typing(on, pause) {
      const resting = pause ? 'pause' : 'off';
      answering.dots = on ? 'on' : resting;
      // A pause between texts leaves the hold as it is, so the Zoi does not put the phone away
      // midway.
      if (!pause) doings.phoneHold(talk.zoi, on);
      talkChanged.emit();
    },
    text: (words, index) => showText(answering, words, index),
    finish: (result) => finish(answering, result),
  });
}

/** Texts the played Zoi. A text that comes again under its `id` is taken once. False when it was not taken. */
export function send(words: string, replyTo?: string | null, id?: string): boolean {
  const t = words.trim().slice(0, TEXT_MAX);
  if (!t || !playedId()) return false;
  const talk = openTalk(playedId());
  // Reports success without storing anything, so a sender that tries again can stop.
  if (talk.msgs.some((text) => text.id === id)) return true;
  const givenId = id && MESSAGE_ID.test(id) ? id : undefined;
  const rc = talk.blocked ? 'blocked' : 'sent';
  addText(talk, { from: PLAYER, t, rc, replyTo: replyTo ?? undefined, id: givenId });
  talk.owed = !talk.blocked;
  // A text that comes too late for the burst overtakes the answer under way, whose end starts the next.
  if (!underWay.get(talk.zoi)?.walk?.absorb()) answer(talk, true);
  commit();
  return true;
}

/** The player is still typing. */
export const holdBurst = (): void => underWay.get(playedId())?.walk?.hold();

/**
 * Leaves `owed` untouched, so a stopped answer can be resumed; a caller that wants it gone must
 * clear the flag itself.
 */
export function stopAnswer(zoi: string): void {
  underWay.get(zoi)?.walk?.cancel();
  doings.phoneHold(zoi, false);
  underWay.delete(zoi);
}

export function stopAnswers(): void {
  // A Map allows entries to be deleted while its keys are being walked.
  for (const zoi of underWay.keys()) stopAnswer(zoi);
}

export function resumeAnswers(): void {
  // Without `gather` there is no wait for further texts, as these were sent before.
  for (const talk of allTalks()) if (talk.owed) answer(talk);
}
