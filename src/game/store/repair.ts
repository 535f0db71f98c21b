/*
 * Finds AI replies that were stored as raw JSON and replaces each, in place, with the messages it
 * holds. A text that does not parse, or parses to no texts, stays as it was.
 */
import { parseReply } from '../../ai/reply/parse';
import { keyOf } from '../../conversations/pair';
import { log } from '../../core/log';
import type { Conversation, Message } from '../../core/records/conversation';
import { session } from '../../core/session';

const RAW_REPLY = /^\s*\{[\s\S]*"texts?"\s*:/;

function readRawReply({ k, t, from, ai }: Message): { texts: string[]; thought?: string } | null {
  // Typed JSON is the player's own words; what the AI wrote for the played Zoi carries `ai` and is
  // still read.
  const typedByPlayer = from === session.ownerId && !ai;
  if (k !== 'text' || typedByPlayer || !RAW_REPLY.test(t)) return null;
  try {
    return parseReply(t);
  } catch {
    return null;
  }
}

/** Earlier builds stored a reply they could not read as one text of raw JSON: this splits it up. */
export function repairRawReplies(conv: Conversation): void {
  const { msgs } = conv;
  for (let i = 0; i < msgs.length; i++) {
    const message = msgs[i];
    const reply = message && readRawReply(message);
    const [first, ...further] = reply?.texts ?? [];
    if (!message || first === undefined) continue;
    const { from, time, day, rc } = message;
    const added: Message[] = further.map((t) => ({ from, k: 'text', t, time, day, rc, ai: true }));
    if (reply?.thought) added.push({ from, k: 'thought', t: reply.thought, time, day });
    message.t = first;
    msgs.splice(i + 1, 0, ...added);
    // Steps over the messages just inserted, so their words are not taken for raw replies in turn.
    i += added.length;
    log.info('dm', 'repaired a saved text that held raw JSON', { conv: keyOf(conv) });
  }
}
