/*
 * Turns a phone call into a model request: the lines spoken so far become chat turns after a
 * system message, with the live block and notes added. The reply context is changed in place,
 * first to switch off what belongs to texting, then with the call's direction and state. Those
 * changes come before the prompt is built from that context.
 */
import type { ChatMessage } from '../../../ai/messages';
import { withLive } from '../../../chatkit/model/live';
import { callTokens } from '../../../chatkit/speech/tokens';
import type { Conversation } from '../../../core/records/conversation';
import type { ReplyContext } from '../reply-context';
import { liveBlock, liveNotes } from './live';
import { systemPrompt } from './system';

export interface CallLine {
  /** "me" for the played Zoi. */
  r: string;
  t: string;
}

interface CallRequest {
  messages: ChatMessage[];
  maxTokens: number;
  logPrompt: boolean;
  young: boolean;
}

/**
 * No line at all counts as not mine, so an empty call still gets the connect line.
 */
const isMine = (line: CallLine | undefined): boolean => line?.r === 'me';

/** Nothing of texting is asked for on a call. */
export function markAsCall(ctx: ReplyContext): void {
  // `onCall` also makes `liveNotes` leave out the manner and style notes.
  Object.assign(ctx, {
    onCall: true,
    canAct: false,
    canMood: false,
    canSave: false,
    canBlock: false,
    canCall: false,
    bond: false,
    act: false,
    plead: [],
    turn: null,
    extras: '',
  } satisfies Partial<ReplyContext>);
}

function connectLine({ callDir, other }: ReplyContext): ChatMessage {
  // `callDir` is seen from the played Zoi, the sentence from the answering one, so "in" reads "You
  // rang".
  const greet =
    callDir === 'in'
      ? `You rang ${other} and they picked up: say hello and why you called.`
      : `${other} rang you and you picked up: say hello.`;
  return { role: 'user', content: `(The call just connected. ${greet} Say only the words you speak.)` };
}

/** The request for the answering Zoi's next spoken line. `direction` is "in" when they rang the played Zoi. */
export function callMessages(
  conv: Conversation,
  ctx: ReplyContext,
  responder: string,
  spoken: readonly CallLine[],
  direction: string,
  reason = '',
): CallRequest {
  // A direction other than "in" counts as outgoing and drops the reason. `callOn` turns true once
  // the answering Zoi has a line; with nothing spoken, `every` holds and it is false.
  const theyRang = direction === 'in';
  markAsCall(ctx);
  ctx.callDir = theyRang ? 'in' : 'out';
  ctx.callOn = !spoken.every(isMine);
  ctx.callReason = theyRang ? reason : '';
  const turns: ChatMessage[] = [
    { role: 'system', content: systemPrompt(ctx, conv, responder) },
    ...spoken.map((line): ChatMessage => ({ role: isMine(line) ? 'user' : 'assistant', content: line.t })),
    ...(isMine(spoken[spoken.length - 1]) ? [] : [connectLine(ctx)]),
  ];
  // `liveNotes` sets `openedUsed`, so this has to run before the check below.
  const messages = withLive(turns, liveBlock(ctx, conv, responder), liveNotes(ctx, conv, responder));
  // A spoken line counts as said once it is built.
  if (ctx.openedUsed && conv.opened) conv.opened.told = true;
  return { messages, maxTokens: callTokens(''), logPrompt: spoken.length <= 1, young: ctx.young };
}
