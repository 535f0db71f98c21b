/** The live route of a turn. Whatever goes wrong before the first word hands the turn to the game's whole answer. */
import type { SpokenAnswer } from '../../link/protocol/calls';
import { speech } from '../../native';
import { voice, voiceIsOurs } from '../../speech';
import { planOf } from '../../speech/speaking/plan';
import { streamOn, ttsOn } from '../../speech/speaking/routes';
import { afterStream } from '../../speech/speaking/speak';
import { succeeded } from '../../speech/statuses';
import { afterLine, classicAnswer, NO_ANSWER } from '../answers';
import { ask, tell } from '../requests';
import { addLine, call, sameCall, sameTurn, takeBackLine, toReady } from '../state';
import { turnTimes } from '../timing';
import { type StreamedTurn, streamTurn } from './stream';

const LIVE_MEMBERS = ['chatStream', 'speakLive', 'speakLiveAdd', 'speakLiveEnd'] as const;
const NEVER_SENT = 'Your Zoi started to say something they decided not to send. Try it another way.';

interface Turn {
  id: string;
  /** The player's. */
  words: string;
  /**
   * About the call, while `uninterrupted` is about the turn. After an interruption the line may
   * still go into the transcript, but the act belongs to the player's new turn and is left alone.
   */
  stillOn(): boolean;
  uninterrupted(): boolean;
}

type Ending = (turn: Turn, streamed: StreamedTurn) => unknown;

/**
 * `chatOff` is set when a stream brought nothing or the game offered none, and sends the turns
 * after that to the whole answer.
 */
export const liveOn = (): boolean =>
  LIVE_MEMBERS.every(speech) && voiceIsOurs() && ttsOn() && streamOn() && !voice().chatOff;

const report = ({ id }: Turn, { chat, reader }: StreamedTurn, cut: boolean) => ({
  id,
  text: chat.text ?? '',
  said: reader.said,
  cut,
});

/** What was said stays said, in the game's transcript. */
const cutIn: Ending = (turn, streamed) => {
  // With any text received the game gets a `call.done` marked as cut; without text there is
  // nothing to keep, and the turn is aborted.
  tell(streamed.chat.text ? 'call.done' : 'call.abort', report(turn, streamed, true));
  if (turn.uninterrupted()) toReady();
};

const stoppedByGuard: Ending = async (turn, streamed) => {
  // Nothing was heard, so the player's line is taken back and can be said another way. After a
  // first sentence the line stays, and the game's text for it is added.
  if (streamed.reader.said.length === 0) {
    takeBackLine(NEVER_SENT);
    return tell('call.abort', { id: turn.id });
  }
  const answer = await ask('call.done', report(turn, streamed, true));
  if (answer?.ok && turn.stillOn()) addLine('zoi', answer.text ?? '');
  if (turn.uninterrupted()) toReady('They stopped themselves there.');
};

const broughtNothing: Ending = async ({ id, words, stillOn }) => {
  voice().chatOff = true;
  // The abort is awaited, so the game has dealt with the prepared turn before it is asked for a
  // whole answer to the same words.
  await ask('call.abort', { id });
  if (stillOn()) await classicAnswer(words);
};

async function hearOut(
  turn: Turn,
  { sound, clips, times, reader }: StreamedTurn,
  text: string,
): Promise<void> {
  // The sound has to end first, because its result holds the timing and tells `afterStream` how
  // far the live voice got. What the voice could not read is spoken last, and only if nobody has
  // interrupted.
  const result = await sound;
  const t = turnTimes({ ...times, route: 'live', text, cut: reader.cut() }, result.timing);
  tell('call.timing', { id: turn.id, t });
  if (turn.stillOn())
    await afterStream({ plan: planOf(clips, 1, true), text, wanted: turn.uninterrupted }, result);
  if (reader.unread() && turn.uninterrupted()) await voice().speak(reader.unread());
}

const cameThrough: Ending = async (turn, streamed) => {
  const { reader, clips } = streamed;
  // Stands in when `call.done` gets no answer: what was heard is kept as the line. With nothing
  // said, `ok` is false and the player's line is taken back.
  const asSaid: SpokenAnswer = { ok: reader.said.length > 0, text: reader.said.map(({ t }) => t).join(' ') };
  const answer = (await ask('call.done', report(turn, streamed, reader.cut()))) ?? asSaid;
  const { ok, text = '', parts, end, error } = answer;
  if (!turn.stillOn()) return;
  if (!ok) return turn.uninterrupted() && takeBackLine(error || NO_ANSWER);
  // After an interruption the line is added with the act as it is, so that it does not turn
  // `listening` back into `speaking`.
  addLine('zoi', text, turn.uninterrupted() ? 'speaking' : call.act);
  if (clips.length > 0) await hearOut(turn, streamed, text);
  else await voice().speak(text, parts);
  if (turn.uninterrupted()) afterLine(end);
};

function endingOf({ chat }: StreamedTurn): Ending {
  // The order decides. A stream that was aborted or blocked may have brought text as well, and
  // must not count as one that came through. Text under a failed status does count, since some of
  // it may have been spoken already.
  if (chat.aborted) return cutIn;
  if (chat.blocked) return stoppedByGuard;
  return succeeded(chat.status) || chat.text ? cameThrough : broughtNothing;
}

export async function liveAnswer(words: string): Promise<unknown> {
  const turn: Turn = { id: call.id, words, stillOn: sameCall(), uninterrupted: sameTurn() };
  const prep = await ask('call.prep', { id: turn.id, text: words });
  if (!turn.stillOn()) return;
  // Only a refusal with an error and no `fallback` ends the turn here. Other answers without a
  // stream go on to the whole answer.
  if (prep?.ok === false && !prep.fallback && prep.error) return takeBackLine(prep.error);
  if (!prep?.ok || !prep.stream) {
    // A request that was lost says nothing about the next one.
    voice().chatOff = prep !== null;
    return classicAnswer(words);
  }
  const streamed = await streamTurn(prep.stream);
  return turn.stillOn() && endingOf(streamed)(turn, streamed);
}
