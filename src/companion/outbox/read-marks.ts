import { find } from '../../chatkit/thread/rules/ids';
import { convKey } from '../../conversations/pair';
import type { ArgsOf } from '../link/protocol/ops';
import type { KeptParts } from '../link/protocol/snapshot';
import { replica } from '../replica/record';
import type { Applying } from '../replica/steps';
import { originNow } from './ask';
import { dequeue, outbox } from './queue';
import { type Entry, sameZoi } from './rules';

type Chat = { id?: string }[];

/** The kept copy may lack the oldest texts of a chat, which are no news. */
const hasNews = (chat: Chat = [], before: Chat = []): boolean =>
  chat.length > 0 && !find(before, chat[chat.length - 1]?.id);

function hidesNews({ op, args, origin }: Entry, before: KeptParts): boolean {
  if (op === 'talk.seen')
    return sameZoi(origin, originNow()) && hasNews(replica.talk.history, before.talk.history);
  if (op !== 'threads.markRead') return false;
  const key = convKey(origin.ownerId, (args as ArgsOf<typeof op>).other);
  return hasNews(replica.threads[key]?.msgs, before.threads[key]?.msgs);
}

/** That a chat was read, told only now, would mark the texts as read that have come since. */
export function dropOldMarks({ before, cached }: Applying): void {
  const old = cached ? [] : outbox.entries.filter((entry) => hidesNews(entry, before));
  if (old.length > 0) dequeue(...old);
}
