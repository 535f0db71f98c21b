import { type ChatRequest, kindOf, schemaOf } from './request';
import { heldTo } from './schema';

const OPENINGS = ['Oh, hello!', 'Tell me more.', 'Really?', 'Go on.', 'I did wonder.', 'Fair enough.'];

/** What the model would have written. */
export function answerTo(request: ChatRequest): string {
  if (['plain', 'warmup', 'summary'].includes(kindOf(request))) return 'Hi there, all is well.';
  const texts = [OPENINGS[request.messages.length % OPENINGS.length]];
  return JSON.stringify(heldTo({ status: 'reply', texts }, schemaOf(request) ?? {}));
}
