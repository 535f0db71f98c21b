/*
 * Writes the context that plain chat turns can't carry: who wrote a quoted text, who reacted to
 * what, and older texts that a reply points back to. `replyNote` goes in front of a single text,
 * while `threadExtras` gathers the rest into one string for the live block. The wording takes the
 * responder's side, who is "You".
 */
import { replyContext } from '../../../chatkit/model/quote-context';
import { label, snippet } from '../../../chatkit/thread/bubbles/tapbacks';
import { find } from '../../../chatkit/thread/rules/ids';
import { firstName } from '../../../conversations/names';
import { otherId } from '../../../conversations/pair';
import { textsOf } from '../../../conversations/texts';
import type { Conversation, Message } from '../../../core/records/conversation';
import { bullets, paragraphs } from '../../prompt-text';

const QUOTE_MAX = 400;
const TAPBACK_TEXT_MAX = 100;

/** Goes in front of a text that quotes another: a model easily mistakes who wrote the quoted words. */
export function replyNote(conv: Conversation, { replyTo }: Message, responder: string): string {
  // Without a quoted id, or when no text with it is found, the text goes out with no note.
  const quoted = replyTo && find(conv.msgs, replyTo);
  if (!quoted) return '';
  const words = snippet(quoted.t, QUOTE_MAX);
  // Both notes end in a space because the caller joins the text's words straight on.
  return quoted.from === responder
    ? `[They are replying to YOUR earlier text: "${words}". You wrote that text, they did not. What follows is only their answer to it.] `
    : `[They are quoting their own earlier text: "${words}". What follows is their new text.] `;
}

function tapbacksOn({ from, t, rx }: Message, responder: string, texter: string): string[] {
  return Object.entries(rx ?? {}).map(([by, kind]) => {
    const byMe = by === responder;
    // With Felix as responder, his "love" on Mina's text gives "You loved Mina's text", and her
    // "haha" on her own gives "Mina laughed at their own text".
    const onMine = byMe ? 'your own' : 'your';
    const onTheirs = byMe ? `${texter}'s` : 'their own';
    const whose = from === responder ? onMine : onTheirs;
    return `${byMe ? 'You' : texter} ${label(kind)} ${whose} text: "${snippet(t, TAPBACK_TEXT_MAX)}"`;
  });
}

/** The texts around each quoted one that is older than the history. */
function olderQuotes(
  conv: Conversation,
  history: readonly Message[],
  responder: string,
  texter: string,
): string {
  const texts = textsOf(conv.msgs);
  // `indexOf` compares by identity, so the history must hold the same objects as the conversation.
  // An empty history has no quotes, and a start of 0 or -1 also ends in an empty result.
  const start = history[0] ? texts.indexOf(history[0]) : texts.length;
  const quotedIds = start > 0 ? history.flatMap(({ replyTo }) => replyTo || []) : [];
  if (quotedIds.length === 0) return '';
  const entries = texts.map(({ id, from, t }) => ({ id, who: from === responder ? 'You' : texter, text: t }));
  // With four texts and a history of the last two, `start` is 2: a quote of text 0 brings in texts
  // 0 and 1, while a quote of text 2 adds nothing, as the history has it.
  return replyContext(entries, start, quotedIds);
}

/** What the history's turns cannot show: its tapbacks, and the older texts that it quotes. */
export function threadExtras(conv: Conversation, history: readonly Message[], responder: string): string {
  const texter = firstName(conv, otherId(conv, responder));
  const reactedTo = history.filter(({ rx }) => rx);
  const tapbacks = bullets(reactedTo.flatMap((text) => tapbacksOn(text, responder, texter)));
  const quotes = olderQuotes(conv, history, responder, texter);
  return paragraphs(
    tapbacks && `Reactions (tapbacks) on these texts:\n${tapbacks}`,
    quotes && `Earlier in this chat (what a reply quotes is marked >):\n${quotes}`,
  );
}
