import { answerTo } from '../../sandbox/ai/answer';
import type { ChatRequest } from '../../sandbox/ai/request';
import { T } from '../../sandbox/brain/prompts';
import type { ChatMessage } from '../../src/ai/messages';
import { withLive } from '../../src/chatkit/model/live';
import { type ReplySchemaOptions, replySchema } from '../../src/chatkit/model/schema';

export interface Stage {
  /** Who writes to the Zoi: Mina Park unless said. */
  other?: string;
  /** Lines of the live state, such as "Mood: Sad". */
  live?: string;
  schema?: ReplySchemaOptions;
  /** What the Zoi has already texted. */
  said?: string[];
}

export interface Rehearsed {
  texts: string[];
  [field: string]: unknown;
}

const HISTORY = 32;

/** A chat with the sandbox's AI service, in requests shaped like the phone's but without a page or a server. */
export function rehearse(name: string, { other = 'Mina Park', live, schema, said = [] }: Stage = {}) {
  const names = { name, other };
  const system = [
    T('dm.youAre', { ...names, situation: '', nickname: '' }),
    T('chat.with.dm', { ...names, otherPro: '' }),
  ].join('\n\n');
  const own = (text: string): ChatMessage => ({
    role: 'assistant',
    content: JSON.stringify({ status: 'reply', texts: [text] }),
  });
  const turns = said.map(own);
  let sent = 0;
  let tried: string[] = [];

  function ask(): Rehearsed {
    const deleted = tried.map((text) => `“${text}”`).join(' ; ');
    const again = deleted && `${T('reply.reroll', { tried: deleted })}\n\n`;
    const note = again + T('reply.style', { ...names, lang: '' });
    const history: ChatMessage[] = [{ role: 'system', content: system }, ...turns.slice(-HISTORY)];
    const json_schema = replySchema({ bond: true, tone: true, ...schema });
    const request = {
      model: 'nimbla-chat',
      messages: withLive(history, `${live ?? ''}\nIt is 13:05 on Tuesday.`, note),
      response_format: { type: 'json_schema', json_schema },
    };
    return JSON.parse(answerTo(request as ChatRequest));
  }

  function answer(): Rehearsed {
    const reply = ask();
    turns.push(...reply.texts.map(own));
    return reply;
  }

  return {
    /** Sends a burst of texts and keeps the reply. */
    text(...burst: string[]): Rehearsed {
      tried = [];
      for (const text of burst) turns.push({ role: 'user', content: `[#${++sent}] [Tuesday 13:05] ${text}` });
      return answer();
    },
    /** Throws the newest reply away for another. `typed` is what the phone had made of it. */
    tryAgain(typed = (text: string) => text): Rehearsed {
      const taken = turns.splice(turns.map(({ role }) => role).lastIndexOf('user') + 1);
      tried.push(typed(taken.map(({ content }) => JSON.parse(content).texts[0]).join(' ')));
      return answer();
    },
  };
}
