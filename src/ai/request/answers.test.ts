/*
 * Feeds provider bodies, streamed and plain, through the answer reader and checks the reply text,
 * the refusals, the error events and the token counts drawn from them. Recorded streams are
 * replayed byte by byte for three wire kinds, and small handwritten bodies cover the odd shapes.
 * The reader under test keeps state between calls, so a test that follows a growing stream holds
 * on to one reader, while the helper functions start a fresh one per call.
 */
import { readFileSync } from 'node:fs';
import { describe, expect, it, vi } from 'vitest';
import type { WireKind } from '../../core/records/settings-record';
import { refusalIn, streamError, thinkInfo, usageSuffix } from './answer-signs';
import { answerObjects, answerReader, fromResponse } from './answers';

const KINDS = ['openai', 'anthropic', 'gemini'] as const;
/**
 * Holds characters of two, three and four UTF-8 bytes, so a cut by byte can fall inside each of
 * those lengths.
 */
const REPLY = 'café at 8? 좋아 😊';
/**
 * Goes into a body as a raw JSON array, not as a string. The "hm" is thinking and must not reach
 * the reply.
 */
const PARTS = '[{"type":"thinking","thinking":[{"type":"text","text":"hm"}]},{"type":"text","text":"hi"}]';
const fixture = (name: string) => readFileSync(new URL(`fixtures/${name}.sse`, import.meta.url), 'utf8');

describe.each(KINDS)('a stream of the %s kind', (kind) => {
  const stream = fixture(`${kind}-text`);

  it.each([
    ['line feeds', stream],
    ['carriage returns', stream.replaceAll('\n', '\r\n')],
    ['no last line end', stream.trimEnd()],
  ])('reads the same with %s, however it is cut on the way', (_, body) => {
    const bytes = Buffer.from(body);
    const reader = answerReader(kind);
    // The length counts bytes, so some steps end inside a character and decode to placeholders.
    // The one reader must not skip a line end that later takes a placeholder's position.
    for (let length = 0; length <= bytes.length; length++) {
      const soFar = bytes.toString('utf8', 0, length);
      const text = reader.textSoFar(soFar);
      // The reader that has followed the stream must agree with a fresh one that sees this prefix
      // for the first time.
      expect(text).toBe(fromResponse(kind, soFar));
      // Text may only grow: a half-arrived event adds nothing, so no placeholder shows up in the
      // reply.
      expect(REPLY.startsWith(text)).toBe(true);
    }
    // The same reader finishes the body it has already followed. Equal objects prove that no event
    // was lost or taken twice, even when the last line has no line end.
    expect(reader.whole(body)).toEqual({
      text: REPLY,
      thinkingInline: false,
      streamed: true,
      objects: answerObjects(stream),
    });
  });

  it('survives values of every wrong type', () => {
    const odd = ['null', '7', '"x"', '[null]', '{}', '[{"content":{"parts":[null,5]},"delta":null}]'];
    const fields = ['choices', 'candidates', 'content', 'delta', 'usage', 'promptFeedback'];
    // Each of the 6 values stands alone and under each of the 6 fields, which makes 42 events in
    // one stream.
    const body = odd.flatMap((value) => [value, ...fields.map((field) => `{"${field}":${value}}`)]);
    const read = answerReader(kind).whole(body.map((json) => `data: ${json}\n`).join(''));
    const { objects, text } = read;
    // Arrays and objects with mistyped fields are kept as events, so the functions that look for
    // signs must bear them too.
    expect([text, streamError(read), refusalIn(objects), usageSuffix(objects)]).toEqual(['', '', null, '']);
    expect(thinkInfo(read)).toEqual({ cut: false, saw: false, thought: 0 });
  });
});

it('parses each event once while a stream arrives', () => {
  const event = 'data: {"choices":[{"delta":{"content":"a"}}]}\n\n';
  const parse = vi.spyOn(JSON, 'parse');
  const reader = answerReader('openai');
  // Parsing everything again at each step would take 1 + 2 + … + 200 = 20,100 calls. The finished
  // body adds none, because its last event already ended with a line feed.
  for (let count = 1; count <= 200; count++) reader.textSoFar(event.repeat(count));
  reader.whole(event.repeat(200));
  expect(parse).toHaveBeenCalledTimes(200);
  parse.mockRestore();
});

// A plain body prefers the message over the delta, as the first row shows; a stream prefers the
// delta and falls back to the message. A broken event is skipped without losing the next one.
it.each<[WireKind, string, string]>([
  ['openai', '{\n "choices": [{"message": {"content": "hi"}, "delta": {"content": "no"}}]\n}\n', 'hi'],
  ['openai', '{"choices":[{"message":{"content":null}}]}', ''],
  ['openai', 'data: {broken\ndata: {"choices":[{"message":{"content":"hi"}}]}', 'hi'],
  ['openai', '{"choices":[{"message":{"content":"\\n<think>He lies.</think>\\n\\noh sure"}}]}', 'oh sure'],
  ['openai', '{"choices":[{"message":{"content":"<think>He lies, and"}}]}', ''],
  ['openai', '{"choices":[{"message":{"content":"[THINK]He lies.[/THINK]oh sure"}}]}', 'oh sure'],
  ['openai', '{"choices":[{"message":{"content":"{\\"texts\\":[]}\\n</think>\\n\\noh sure"}}]}', 'oh sure'],
  [
    'openai',
    '{"choices":[{"message":{"content":"<|channel|>analysis<|message|>Hm<|end|><|start|>assistant<|channel|>final<|message|>sure"}}]}',
    'sure',
  ],
  ['openai', '{"choices":[{"message":{"content":"hm<think>He lies.</think>\\n\\nsure"}}]}', 'hm sure'],
  ['openai', '{"choices":[{"message":{"content":"◁think▷He lies.◁/think▷oh sure"}}]}', 'oh sure'],
  [
    'openai',
    '{"choices":[{"message":{"content":"<|channel>thought\\nHe lies.<channel|>oh sure"}}]}',
    'oh sure',
  ],
  ['openai', `{"choices":[{"message":{"content":${PARTS}}}]}`, 'hi'],
  ['openai', `data: {"choices":[{"delta":{"content":${PARTS}}}]}`, 'hi'],
  ['openai', '<html>Bad gateway</html>', ''],
  ['anthropic', '{"content":[{"type":"thinking","thinking":"hm"},{"type":"text","text":"hi"}]}', 'hi'],
  ['gemini', '{"candidates":[{"content":{"parts":[{"text":"hm","thought":true},{"text":"hi"}]}}]}', 'hi'],
])('reads the %s body %j', (kind, body, text) => {
  // Both ways of reading must agree on a complete body, including one that ends in a line feed or
  // is not JSON.
  expect([fromResponse(kind, body), answerReader(kind).textSoFar(body)]).toEqual([text, text]);
});

// An undefined reason means that no refusal was found: an unspecified block reason beside a normal
// stop does not count.
it.each([
  ['{"promptFeedback":{"blockReason":"PROHIBITED_CONTENT"}}', 'PROHIBITED_CONTENT'],
  [
    '{"promptFeedback":{"blockReason":"BLOCK_REASON_UNSPECIFIED"},"candidates":[{"finishReason":"STOP"}]}',
    undefined,
  ],
  ['{"candidates":[{"finishReason":"SAFETY"}]}', 'SAFETY'],
  ['{"candidates":[{"finishReason":"MODEL_ARMOR"}]}', 'MODEL_ARMOR'],
  ['{"choices":[{"finish_reason":"content_filter"}]}', 'content_filter'],
  ['data: {"choices":[{"delta":{"refusal":"I cannot"}}]}', 'refusal'],
  ['data: {"type":"message_delta","delta":{"stop_reason":"refusal"}}', 'refusal'],
])('finds the refusal in %s', (body, reason) => expect(refusalIn(answerObjects(body))?.reason).toBe(reason));

// An error beside choices counts in a stream event but not in a plain body. Without a message to
// show, the text falls back to "error".
it.each([
  [fixture('anthropic-overloaded'), 'Overloaded'],
  ['{"error":{"code":500}}', 'error'],
  ['{"code":"Unavailable","error":"Timed out waiting for first token"}', 'Timed out waiting for first token'],
  ['{"error":{"message":"x"},"choices":[]}', ''],
  ['data: {"error":{"message":"x"},"choices":[{"delta":{"content":""}}]}', 'x'],
])('finds an error event (%#)', (body, message) =>
  expect(streamError(answerReader('openai').whole(body))).toBe(message),
);

// The reply share is what remains after the thinking: 140 - 96 = 44. A count that is not a number
// prints as a question mark, while a zero is still printed.
it.each([
  [fixture('openai-text'), ' | tokens in 812 out 140 (thinking 96, reply 44) cached 512'],
  [
    '{"usage":{"prompt_tokens":0,"completion_tokens":"sk-x","cache_read_input_tokens":0}}',
    ' | tokens in 0 out ? cached 0',
  ],
  [fixture('anthropic-text'), ''],
])('counts tokens for the log (%#)', (body, suffix) => expect(usageSuffix(answerObjects(body))).toBe(suffix));
