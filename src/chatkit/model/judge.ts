import { withoutThinking } from '../../ai/inline-thinking';
import { noWords } from '../../ai/no-words';
import { hasWords, listOf, type MaybeText, parsedObject, textOf } from '../words';

const saysSomething = (text: string): boolean => hasWords(text) && !noWords(text);

/** Only a whole JSON object is judged: prose is a reply, and broken JSON is the reply reader's business. */
function isWordless(raw: MaybeText, statuses: string[]): boolean {
  const answer = parsedObject(withoutThinking(raw).trim());
  if (!answer || !statuses.includes(textOf(answer.status).toLowerCase())) return false;
  return ![...listOf(answer.texts), ...listOf(answer.text)].map(textOf).some(saysSomething);
}

/** The model announced a reply and wrote no words. */
export const emptyReply = (raw?: MaybeText): boolean => isWordless(raw, ['reply']);

/** The model left the texts unanswered. */
export const skippedReply = (raw?: MaybeText): boolean => isWordless(raw, ['read', 'unread', 'skip']);
