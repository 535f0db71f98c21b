/** What the AI is asked on a call, and what is made of its reply. */
import type { ChatMessage } from '../../../src/ai/messages';
import { parseReply } from '../../../src/ai/reply/parse';
import { callTokens } from '../../../src/chatkit/speech/tokens';
import { callTrim } from '../../../src/chatkit/speech/turn';
import { callWords } from '../../../src/chatkit/speech/words';
import type { MoodPart } from '../../../src/companion/link/protocol/calls';
import { repliesAreForeign } from '../../../src/core/settings';
import { settings } from '../settings/record';
import { textRead } from '../social/text-read';
import { globals, zoiOf } from '../surroundings';
import { momentOf, systemPrompt, youngOnes } from '../talk/ask';
import { paragraphs } from '../words';
import type { Call } from './line';

export interface CallRequest {
  messages: ChatMessage[];
  maxTokens: number;
  young: boolean;
}

const MOOD_TAG = /\[([a-z]+)\]/i;

function withPlayedZoi({ owner, lines }: Call): CallRequest | undefined {
  const zoi = zoiOf(owner);
  const turns = lines.map(
    ({ r, t }): ChatMessage => ({ role: r === 'me' ? 'user' : 'assistant', content: t }),
  );
  if (!zoi) return undefined;
  const system = paragraphs(systemPrompt(zoi, 'call'), momentOf(zoi));
  return {
    messages: [{ role: 'system', content: system }, ...turns],
    maxTokens: callTokens(),
    young: youngOnes(zoi).length > 0,
  };
}

/** The screens write the prompt of a call between two Ruza, as they do for their texts. */
export async function requestFor(call: Call): Promise<CallRequest | undefined> {
  const { owner, other, lines, dir, name, reason } = call;
  return other
    ? globals.HalcyraPhone?.callBuildDm?.(owner, other, lines, dir, name, reason)
    : withPlayedZoi(call);
}

/** Some models answer in the JSON of a text even here. What is beyond repair is not said at all. */
function lineIn(reply: string): string {
  try {
    return parseReply(reply).texts.join(' ');
  } catch {
    return '';
  }
}

/** This brain gives a whole line one mood: that of its first tag. */
export function partsOf({ lines }: Call, reply: string): MoodPart[] {
  const line = lineIn(reply);
  const earlier = lines.map(({ t }) => t);
  const english = !repliesAreForeign(settings.getCfg()) && textRead.readable([line], earlier);
  const t = callTrim(callWords(line.replace(/\[[^\]]*\]/g, ' ')), { english });
  return t ? [{ t, mood: MOOD_TAG.exec(line)?.[1]?.toLowerCase() ?? 'neutral' }] : [];
}
