/*
 * Checks the exact address, headers and body that a chat request has when it leaves for each kind
 * of provider. Most cases start from short chat scripts, pass them through `toRequest` and compare
 * the whole result, so a field that slips in fails as surely as one that is lost. The rest try the
 * address and header builders on their own, with hosts that nearly match. No request is sent.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { VERSION } from '../../core/build';
import type { ChatMessage } from '../messages';
import { attributionHeaders, clientHeaders, clientValue } from './headers';
import { CLIENT_HOST } from './hosts';
import { type RequestRecord, requestUrl, toRequest } from './wire';

const ROLES = { s: 'system', u: 'user', a: 'assistant' } as const;
/**
 * The first letter of a line picks the role and the text starts after the colon: `u:hi` is the
 * user saying `hi`, and `s:` is an empty system message.
 */
const chatOf = (...lines: string[]): ChatMessage[] =>
  lines.map((line) => ({ role: ROLES[line[0] as keyof typeof ROLES], content: line.slice(2) }));

/**
 * Made to meet several rules of turn making at once: it opens with the assistant, has a system
 * message in the middle and puts two user lines in a row once that message is taken out.
 */
const record: RequestRecord = {
  model: 'models/m 1',
  messages: chatOf('s:rules', 'a:yo', 'u:hi', 's:more', 'u:there', 'a:hey', 'u:well?'),
  stream: true,
  max_tokens: 40,
  temperature: 0.2,
  metadata: { prompt_kind: 'dm' },
};

// The phone cases replace a global, which would otherwise carry over into later tests.
afterEach(() => vi.unstubAllGlobals());

it('writes an Anthropic request with its two cache points', () => {
  const cfg = { url: 'https://api.anthropic.com/v1/', key: 'k' };
  const { url, headers, body } = toRequest('anthropic', cfg, { ...record, __effort: 'low' });
  const cached = (text: string) => `[{"type":"text","text":"${text}","cache_control":{"type":"ephemeral"}}]`;
  expect(url).toBe('https://api.anthropic.com/v1/messages');
  expect(headers).toEqual({
    'x-api-key': 'k',
    'anthropic-version': '2023-06-01',
    'anthropic-dangerous-direct-browser-access': 'true',
    'Content-Type': 'application/json',
  });
  // Compared as text, which fixes the order of the keys too. The system lines are gathered apart,
  // `hi` and `there` join into one turn, and a user turn is put before `yo`. Of the five turns the
  // last is left out of the search for a cache point, so it lands on `hey`, the latest assistant
  // turn before it. Temperature and metadata are not passed on.
  expect(JSON.stringify(body)).toBe(
    '{"model":"models/m 1","max_tokens":40,"stream":true,"messages":[{"role":"user","content":"(start of the chat)"},' +
      '{"role":"assistant","content":"yo"},{"role":"user","content":"hi\\n\\nthere"},' +
      `{"role":"assistant","content":${cached('hey')}},{"role":"user","content":"well?"}],` +
      `"system":${cached('rules\\n\\nmore')},"output_config":{"effort":"low"}}`,
  );
});

it('writes a Gemini request with the key in a header only', () => {
  const cfg = { url: 'https://generativelanguage.googleapis.com', key: 'k' };
  const messages = chatOf('s:rules', 'u:hi');
  // The prefix `models/` is dropped before the name is encoded, so `models/m 1` gives `m%201` and
  // not a second `models` segment.
  expect(toRequest('gemini', cfg, { ...record, messages, __thinking: { thinkingBudget: 0 } })).toEqual({
    url: `${cfg.url}/v1beta/models/m%201:streamGenerateContent?alt=sse`,
    headers: { 'x-goog-api-key': 'k', 'Content-Type': 'application/json' },
    body: {
      contents: [{ role: 'user', parts: [{ text: 'hi' }] }],
      systemInstruction: { parts: [{ text: 'rules' }] },
      generationConfig: { maxOutputTokens: 40, thinkingConfig: { thinkingBudget: 0 } },
    },
  });
});

// A system message that closes the chat becomes a user turn only if it has text and follows the
// assistant. After a user turn it stays system text, and an empty one disappears.
it.each([
  ['no messages', [], ['user:Hello.'], undefined],
  [
    'a nudge after the assistant',
    ['u:hi', 'a:yo', 's:text them'],
    ['user:hi', 'model:yo', 'user:text them'],
    undefined,
  ],
  ['a nudge after the user', ['u:hi', 's:be brief'], ['user:hi'], 'be brief'],
  ['an empty nudge', ['u:hi', 'a:yo', 's:'], ['user:hi', 'model:yo'], undefined],
])('makes turns of %s', (_, lines, turns, system) => {
  // `toEqual` ignores keys that are undefined, so rows without system text also match a body that
  // lacks `systemInstruction`. The turns are split at the colon, so their texts must not contain
  // another.
  expect(toRequest('gemini', {}, { model: 'm', messages: chatOf(...lines) }).body).toEqual({
    contents: turns.map((turn) => ({ role: turn.split(':')[0], parts: [{ text: turn.split(':')[1] }] })),
    systemInstruction: system && { parts: [{ text: system }] },
  });
});

const VERTEX = 'https://aiplatform.googleapis.com';
const GEMINI = 'https://generativelanguage.googleapis.com';

// Whatever model or method was pasted is cut off before the new path is added. Vertex goes to the
// global `/v1` unless the address names a project, which keeps its typed version, here `v1beta1`.
// With no model given, the placeholder `{model}` appears encoded.
it.each([
  [`${GEMINI}/v1/models/old:generateContent`, `${GEMINI}/v1beta`],
  [VERTEX, `${VERTEX}/v1/publishers/google`],
  [`${VERTEX}/v1beta1/publishers/google/models/old:generateContent`, `${VERTEX}/v1/publishers/google`],
  [`${VERTEX}/v1beta1/projects/p/locations/l/`, `${VERTEX}/v1beta1/projects/p/locations/l/publishers/google`],
])('posts from %s', (url, root) => {
  expect(requestUrl({ url })).toBe(`${root}/models/%7Bmodel%7D:generateContent`);
});

describe('headers for certain hosts', () => {
  // Credit needs https and the real host: a subdomain with a port passes, while a longer name that
  // ends alike or a user part before the host gets no headers.
  it.each([
    ['https://openrouter.ai/api', ['HTTP-Referer', 'X-OpenRouter-Title', 'X-Title']],
    ['https://eu.ai-gateway.vercel.sh:443', ['http-referer', 'x-title']],
    ['http://openrouter.ai/api', []],
    ['https://notopenrouter.ai', []],
    ['https://me@openrouter.ai', []],
  ])('credits the app at %s', (url, names) => expect(Object.keys(attributionHeaders(url))).toEqual(names));

  // On the phone the `/v1/models` address carries the header but `/usage` does not, while off the
  // phone `/usage` does. A subdomain, or the host name used as a user part, gets none.
  it.each([
    [`https://${CLIENT_HOST}/usage`, false, `nimbla-mod/${VERSION}`],
    [`https://${CLIENT_HOST}/v1/models?x=1`, true, `nimbla-android/${VERSION}`],
    [`https://${CLIENT_HOST}/usage`, true, undefined],
    [`https://x.${CLIENT_HOST}/`, false, undefined],
    [`https://${CLIENT_HOST}:1@evil.example/`, false, undefined],
  ])('names the client at %s (phone: %s)', (url, onPhone, value) => {
    vi.stubGlobal('HalcyraRemote', onPhone);
    expect(clientHeaders(url)['X-Nimbla-Client']).toBe(value);
  });

  it('keeps a version fit for a header', () => {
    // Line breaks, the colon and the space are dropped, so the text cannot start a second header,
    // and what is left of the version is cut to 16 characters.
    expect(clientValue('nimbla-mod', '1.0\r\nX: 123456789012345')).toBe('nimbla-mod/1.0X123456789012');
    // A version of mere punctuation or an unknown client name gives an empty value.
    expect([clientValue('nimbla-mod', '.+'), clientValue('other', '1')]).toEqual(['', '']);
  });
});
