import type { ServerResponse } from 'node:http';
import { answerTo } from './answer';
import { REFUSALS, type Refusal } from './refusals';
import type { ChatRequest } from './request';
import type { Script, Step } from './script';

const CHARS_A_TOKEN = 4;
/** A few whole characters, never half an emoji. */
const PIECE = /[\s\S]{1,12}/gu;
/** Every so many events, one leaves in two writes, as it may on a real network. */
const CUT_EVERY = 3;

// On the global timers, which a test in the same process can replace.
export const sleep = (ms: number) => new Promise((wake) => setTimeout(wake, ms).unref());
const nextTurn = () => new Promise((wake) => setImmediate(wake));

export function send(response: ServerResponse, { status, body = '', headers }: Refusal): void {
  const isText = typeof body === 'string';
  response.writeHead(status, { 'Content-Type': isText ? 'text/plain' : 'application/json', ...headers });
  response.end(isText ? body : JSON.stringify(body));
}

function piecesOf(request: ChatRequest, { raw, texts, fields }: Step): string[] {
  if (Array.isArray(raw)) return raw;
  const scripted = (texts || fields) && JSON.stringify({ status: 'reply', texts: texts ?? [], ...fields });
  return (raw ?? scripted ?? answerTo(request)).match(PIECE) ?? [];
}

function usageOf({ messages }: ChatRequest, pieces: string[]) {
  const tokens = (texts: string[]) => Math.ceil(texts.join('').length / CHARS_A_TOKEN);
  const [prompt_tokens, completion_tokens] = [tokens(messages.map(({ content }) => content)), tokens(pieces)];
  return { prompt_tokens, completion_tokens, total_tokens: prompt_tokens + completion_tokens };
}

const head = ({ model }: ChatRequest, object: string) => ({ id: 'chatcmpl-sandbox', object, model });

const whole = (request: ChatRequest, pieces: string[]) => ({
  ...head(request, 'chat.completion'),
  choices: [{ index: 0, message: { role: 'assistant', content: pieces.join('') }, finish_reason: 'stop' }],
  usage: usageOf(request, pieces),
});

/** The data of a stream's events: one for each piece, then its ending. */
function eventsOf(request: ChatRequest, pieces: string[], { streamError }: Step): string[] {
  const chunk = (more: object) => JSON.stringify({ ...head(request, 'chat.completion.chunk'), ...more });
  const words = pieces.map((content) => chunk({ choices: [{ index: 0, delta: { content } }] }));
  if (streamError) return [...words, JSON.stringify({ error: { message: streamError } })];
  const usage =
    request.stream_options?.include_usage && chunk({ choices: [], usage: usageOf(request, pieces) });
  const stop = chunk({ choices: [{ index: 0, delta: {}, finish_reason: 'stop' }] });
  return [...words, stop, ...(usage ? [usage] : []), '[DONE]'];
}

async function stream(response: ServerResponse, events: string[], before: (at: number) => unknown) {
  // Without "no-transform" a compressing middleware would collect the pieces.
  response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-cache, no-transform' });
  for (const [at, data] of events.entries()) {
    await before(at);
    const bytes = Buffer.from(`data: ${data}\n\n`);
    const cut = at % CUT_EVERY === 1 ? bytes.length - 12 : bytes.length;
    response.write(bytes.subarray(0, cut));
    await nextTurn();
    response.write(bytes.subarray(cut));
  }
  response.end();
}

/** Takes no real time unless the script says so: the phone paces a reply itself, on whatever clock it has. */
export async function respond(request: ChatRequest, response: ServerResponse, script: Script): Promise<void> {
  const step = script.stepFor(request);
  const { refuse, waitMs, holdAfter } = step;
  const streams = request.stream && !refuse;
  if (waitMs) await sleep(waitMs);
  if (holdAfter !== undefined && !streams) await script.released();
  if (step.hangUp) return void response.destroy();
  if (refuse) return send(response, typeof refuse === 'string' ? REFUSALS[refuse] : refuse);
  const pieces = piecesOf(request, step);
  if (!streams) return send(response, { status: 200, body: whole(request, pieces) });
  await stream(response, eventsOf(request, pieces, step), (at) => at === holdAfter && script.released());
}
