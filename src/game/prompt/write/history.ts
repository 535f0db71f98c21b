import type { ChatMessage } from '../../../ai/messages';
import { historyText, stripPet } from '../../../chatkit/model/history';
import { withLive } from '../../../chatkit/model/live';
import { oldAsk } from '../../../chatkit/repeats/old-ask';
import { stripEmojiText } from '../../../chatkit/style/faces/emoji';
import { movedOn, stampOf } from '../../../chatkit/thread/rules/days';
import { keyOf } from '../../../conversations/pair';
import { textsOf } from '../../../conversations/texts';
import { gameMinute } from '../../../core/clock';
import { log } from '../../../core/log';
import type { Conversation, Message } from '../../../core/records/conversation';
import { services } from '../../../core/services';
import { clock } from '../../../core/session';
import { paragraphs, T } from '../../prompt-text';
import { arrived } from '../chat-texts';
import { DEFAULT_KEEP, type ReplyContext } from '../reply-context';
import { caseFor, emojiFor } from '../typing-style';
import { replyNote, threadExtras } from './extras';
import { liveBlock, liveNotes } from './live';
import { firstTextKind } from './rules';
import { systemPrompt } from './system';

/** The texts that the request shows. The Zoi knows what they wrote, arrived or not. */
const historyOf = (conv: Conversation, ctx: ReplyContext, responder: string): Message[] =>
  textsOf((ctx.history ?? conv.msgs.slice(0, ctx.upto)).slice(ctx.from))
    .filter((text) => text.from === responder || arrived(text))
    .slice(-(ctx.keep || DEFAULT_KEEP));

/**
 * The words of each text as the model sees them. A model copies what it finds in its own earlier turns, so
 * those come without actions and pet names, and in the voice that the Zoi has now.
 */
function wordsShown(history: readonly Message[], { tier }: ReplyContext, responder: string): string[] {
  const cased = caseFor(responder);
  const usesEmoji = !['none', ''].includes(emojiFor(responder, tier));
  const newestOwn = history.map(({ from }) => from).lastIndexOf(responder);
  return history.map(({ from, t, ai }, i) => {
    let words = ai ? historyText(t) : t;
    if (from === responder) words = cased(words);
    if (from === responder && !usesEmoji) words = stripEmojiText(words);
    return ai && i < newestOwn ? stripPet(words) : words;
  });
}

/** The Zoi's texts in the form that the model answers in, the texter's numbered so that a reply can quote one. */
function turnsOf(conv: Conversation, history: readonly Message[], ctx: ReplyContext, responder: string) {
  const today = { day: clock.dayNum, weekday: clock.day_of_week };
  const shown = wordsShown(history, ctx, responder);
  const nums: Record<number, string | undefined> = {};
  let n = 0;
  const turns: ChatMessage[] = [];
  history.forEach((text, i) => {
    const words = shown[i];
    if (!words?.trim()) return;
    if (text.from === responder) {
      turns.push({ role: 'assistant', content: JSON.stringify({ status: 'reply', texts: [words] }) });
      return;
    }
    nums[++n] = text.id;
    const lead = `[#${n}] ${stampOf(text, today)}${replyNote(conv, text, responder)}`;
    turns.push({ role: 'user', content: lead + words });
  });
  return { turns, nums };
}

/** Closes the request for a text the Zoi starts. Unwarned, a model would answer a stale question instead. */
function nudge(history: readonly Message[], ctx: ReplyContext, responder: string): ChatMessage {
  const { other } = ctx;
  const items = history.map(({ from, time, day }) => ({ mine: from === responder, time, day }));
  const old = ctx.unblock ? 0 : oldAsk(items, gameMinute());
  if (old > 0)
    log.info('dm', 'text first: an older unanswered question was marked old', { zoi: responder, texts: old });
  return {
    role: 'system',
    content: paragraphs(
      old > 0 && T('text.firstOld', { other }),
      T(`dm.${firstTextKind(ctx)}.nudge`, { other }),
    ),
  };
}

/**
 * The messages of one request. Whatever changes from turn to turn stands with the newest texts, so that all
 * before them stays the same byte for byte. Leaves `extras`, `nums` and `moved` on the context.
 */
export function buildMessages(conv: Conversation, ctx: ReplyContext, responder: string): ChatMessage[] {
  const history = historyOf(conv, ctx, responder);
  ctx.extras = threadExtras(conv, history, responder);
  const system = systemPrompt(ctx, conv, responder);
  const { turns, nums } = turnsOf(conv, history, ctx, responder);
  ctx.nums = nums;
  const closing = ctx.initiate ? [nudge(history, ctx, responder)] : [];
  ctx.moved = movedOn(history, { day: clock.dayNum, hour: clock.hour, minute: clock.minute });
  const live = liveBlock(ctx, conv, responder);
  const notes = liveNotes(ctx, conv, responder);

  const memory = (ctx.initiate ? ctx.memory : ctx.memorySteady).length;
  services.HalcyraMemory?.noteCost?.(keyOf(conv), {
    memory,
    recent: turns.reduce((size, { content }) => size + content.length, 0),
    texts: history.length,
    other: system.length - memory + live.length + notes.length,
  });
  return withLive([{ role: 'system', content: system }, ...turns, ...closing], live, notes);
}
