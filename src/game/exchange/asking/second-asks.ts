import { parseReply } from '../../../ai/reply/parse';
import { emptyReply, skippedReply } from '../../../chatkit/model/judge';
import { aiTags } from '../../../chatkit/model/tags';
import { copyScore, nearCopies, repeatNote } from '../../../chatkit/repeats/copies';
import { hasWords } from '../../../chatkit/words';
import { log } from '../../../core/log';
import type { ReplyContext } from '../../prompt/reply-context';
import { codeCanRead } from '../../prompt/typing-style';
import { T } from '../../prompt-text';

/** The same request once more, with a note at its end. Empty when it fails: the first reply then stands. */
export type AskAgain = (note: string) => Promise<string>;

/** A reply that copies the Zoi's earlier texts is asked for once more; the one that copies less is kept. */
export async function againIfCopied(
  first: string,
  earlier: string[],
  other: string,
  again: AskAgain,
): Promise<string> {
  const copiesIn = (raw: string) => {
    const texts = parseReply(raw).texts.map((text) => aiTags(text).text);
    return nearCopies(texts, earlier, [other], { worn: true, readable: codeCanRead(texts, earlier) });
  };
  const hits = copiesIn(first);
  if (hits.length === 0) return first;
  const wordForWord = hits.every(({ rule }) => rule === 'same');
  const fault = wordForWord ? 'repeated an earlier text word for word' : 'was too like an earlier text';
  log.info('dm', `the reply ${fault}: asked once more`, { rules: hits.map(({ rule }) => rule) });
  const second = await again(repeatNote(hits, T));
  try {
    return second && copyScore(copiesIn(second)) <= copyScore(hits) ? second : first;
  } catch {
    return first;
  }
}

/** What is missing from a reply: a line for the log, and the note that asks for it. */
function lackOf(raw: string, context: ReplyContext): [line: string, note: string] | null {
  if (!context.initiate && !context.unblock) {
    if (context.turn?.answer === true && skippedReply(raw))
      return ['the answer was skipped', T('reply.answer')];
    if (emptyReply(raw)) return ['the reply came back empty', T('reply.empty')];
  }
  if (!context.plan || !raw || parseReply(raw).texts.some(hasWords)) return null;
  return ['a plan text came back empty', T('dm.plan.empty', { other: context.other })];
}

/** A reply without words, where some were due, is asked for once more. */
export async function againIfEmpty(raw: string, context: ReplyContext, again: AskAgain): Promise<string> {
  const lack = lackOf(raw, context);
  if (!lack) return raw;
  const [line, note] = lack;
  log.info('dm', `${line}: asked once more`);
  return (await again(note)) || raw;
}
