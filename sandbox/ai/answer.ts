import { seededRnd } from '../../src/chatkit/style/random';
import { spokenIn } from './character/call';
import { openerIn, unblockIn } from './character/openers';
import { replyIn } from './character/reply';
import { readScene, type Scene } from './character/scene';
import { type Speaker, speakerFor } from './character/speaker';
import { type ChatRequest, kindOf, type RequestKind, schemaOf } from './request';
import { heldTo } from './schema';

const MOST_TEXTS = 3;
const SUMMARY_MAX = 300;

/** Where no schema is sent, the closing notes give the limit. */
function mostTexts(request: ChatRequest, { prompt }: Scene): number {
  const noted = /This time: (?:(one) text|at most (\d))/.exec(prompt);
  const limit = schemaOf(request)?.properties?.texts?.maxItems ?? (noted?.[1] ? 1 : Number(noted?.[2]));
  return Math.min(limit || MOST_TEXTS, MOST_TEXTS);
}

/** Chance is seeded by the request: the same one gets the same answer, and any new note another. */
const inCharacter =
  (write: (scene: Scene, speaker: Speaker, mostTexts: number) => object | string) =>
  (request: ChatRequest) => {
    const scene = readScene(request);
    const speaker = speakerFor(scene, seededRnd(JSON.stringify(request.messages)));
    return write(scene, speaker, mostTexts(request, scene));
  };

function summary({ messages }: ChatRequest): string {
  const words = String(messages.at(-1)?.content).replace(/\s+/g, ' ');
  return `They talked. It ended: ${words.slice(-SUMMARY_MAX)}`;
}

const WRITERS: Record<RequestKind, (request: ChatRequest) => object | string> = {
  reply: inCharacter(replyIn),
  initiate: inCharacter(openerIn),
  unblock: inCharacter(unblockIn),
  call: inCharacter(spokenIn),
  summary,
  // Held to its schema, this becomes the answer that changes least: no, none, the first choice.
  decision: () => ({}),
  warmup: () => 'Hi',
  plain: () => 'Hi there from Linden Bay!',
};

/** What a model would have written. */
export function answerTo(request: ChatRequest): string {
  const written = WRITERS[kindOf(request)](request);
  const schema = schemaOf(request);
  if (!schema) return typeof written === 'string' ? written : JSON.stringify(written);
  return JSON.stringify(heldTo(typeof written === 'string' ? { summary: written } : written, schema));
}
