/*
 * Runs `sendChat` against a fake HTTP layer and checks both ends: the exact body that goes out,
 * and the reply or failure that comes back. A test asks first, then answers the recorded request
 * by its index, and only then awaits the outcome; awaiting earlier would wait for an answer that
 * nobody gives. Some refusals make `sendChat` ask again, so one call may leave several requests,
 * and their order is part of what is checked. What is learned about a model and the message limit
 * outlive a single call, which the tests of repeated asks rely on.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { type FakeHttp, fakeHttp } from '../../../tests/support/fake-http';
import { log } from '../../core/log';
import type { Settings } from '../../core/records/settings-record';
import type { ChatOptions } from '../chat-options';
import { clearLimit, limit, onLimit } from '../failures/limits';
import { WHY_BUSY, WHY_DECLINED, WHY_DOWN, WHY_LONG, WHY_NO_KEY, WHY_WAIT } from '../failures/words';
import type { ChatMessage } from '../messages';
import { CLIENT_HOST } from '../providers/hosts';
import { sendChat } from './request';
import { learned, thinks } from './thinking';

/**
 * `plain` is a name that does not count as a thinker, so bodies for it carry no thinking setting
 * and no extra room until an answer shows thinking.
 */
const own: Settings = { url: 'http://localhost:1234/v1', model: 'plain' };
/**
 * Requests with these settings go out as `nimbla-chat`, not `gpt-5`: `modelFor` replaces a model
 * that the service does not take.
 */
const cloud: Settings = {
  provider: 'cloud',
  url: `https://${CLIENT_HOST}`,
  model: 'gpt-5',
  cloud: { key: 'k' },
};
const hi: ChatMessage[] = [{ role: 'user', content: 'hi' }];
/**
 * Expected bodies are compared as raw text, so this piece has to stand exactly where the
 * serializer puts `messages`.
 */
const HI = '"messages":[{"role":"user","content":"hi"}]';

/** The reply or the failure, whichever comes. */
const ask = (cfg: Settings | null, opts: ChatOptions = {}, messages = hi) =>
  sendChat(cfg, messages, opts).catch((failure: unknown) => failure);

let http: FakeHttp;
// What one test teaches about `plain` would change the bodies of the next, for example
// `max_completion_tokens` in place of `max_tokens`. The sets and maps in `learned` are emptied in
// place, because the request code holds the same objects.
beforeEach(() => {
  http = fakeHttp();
  clearLimit();
  for (const facts of Object.values(learned)) facts.clear();
});
// Takes the spies off `log.error`, so that each test which reads its calls sees its own alone.
afterEach(() => vi.restoreAllMocks());

describe('the body', () => {
  // Every option here is set so that the rows can show who receives it: an own provider gets
  // `stream` and nothing else. The schema has no name, so `schemaFor` calls it `reply`.
  const everything = {
    tag: 'call',
    stream: true,
    young: true,
    reroll: 2,
    schema: { schema: { type: 'object' } },
  };
  // The word stands twice, in the metadata itself and in the nested object. It is `call` from the
  // tag, `memory` for a summary and `other` without either.
  const kind = (word: string) => `"prompt_kind":"${word}","spend_logs_metadata":{"prompt_kind":"${word}"}`;

  // Comparing text also proves which fields are absent and in which order they stand. A cap of 40
  // grows to 2540 for a thinker, as 2500 tokens are added for its thoughts. A temperature of 0
  // must survive although it is falsy, and settings without a model leave the field out instead of
  // sending an empty one. The row left at the service's address with `provider: 'own'` still gets
  // `nimbla-chat` and the kind of prompt, but neither the cap nor `young_zoi`.
  it.each<[string, Settings, ChatOptions, string]>([
    ['an own provider', own, everything, `{"model":"plain",${HI},"stream":true}`],
    [
      'the service',
      cloud,
      everything,
      `{"model":"nimbla-chat",${HI},"stream":true,"stream_options":{"include_usage":true},"max_tokens":1024,` +
        `"metadata":{"young_zoi":true,"reroll":2,${kind('call')},"release":"sentence"},` +
        '"response_format":{"type":"json_schema","json_schema":{"name":"reply","strict":true,"schema":{"type":"object"}}}}',
    ],
    [
      'a summary',
      cloud,
      { role: 'summary' },
      `{"model":"nimbla-chat",${HI},"stream":false,"max_tokens":2048,"metadata":{${kind('memory')}},"temperature":0.3}`,
    ],
    [
      'an own provider left at the service',
      { ...cloud, provider: 'own' },
      { young: true, temperature: 0 },
      `{"model":"nimbla-chat",${HI},"stream":false,"metadata":{${kind('other')}},"temperature":0}`,
    ],
    [
      "OpenAI's reasoning model",
      { url: 'https://api.openai.com', model: 'o3-mini' },
      { maxTokens: 40 },
      `{"model":"o3-mini",${HI},"stream":false,"max_completion_tokens":2540,"reasoning_effort":"low"}`,
    ],
    [
      'a thinker at OpenRouter',
      { url: 'https://openrouter.ai/api', model: 'openai/gpt-5' },
      { maxTokens: 40 },
      `{"model":"openai/gpt-5",${HI},"stream":false,"max_tokens":2540,"reasoning":{"effort":"minimal"}}`,
    ],
    ['a local server', { url: own.url }, {}, `{${HI},"stream":false}`],
    [
      'DeepSeek',
      { url: 'https://api.deepseek.com', model: 'deepseek-flash' },
      {},
      `{"model":"deepseek-flash",${HI},"stream":false,"thinking":{"type":"disabled"}}`,
    ],
    [
      'Anthropic',
      { url: 'https://api.anthropic.com', model: 'c' },
      {},
      `{"model":"c","max_tokens":4096,"stream":false,${HI},"output_config":{"effort":"low"}}`,
    ],
    [
      'Gemini Pro',
      { ...own, url: 'https://g.example', kind: 'gemini', model: 'gemini-2.5-pro' },
      {},
      '{"contents":[{"role":"user","parts":[{"text":"hi"}]}],"generationConfig":{"thinkingConfig":{"thinkingBudget":128}}}',
    ],
  ])('for %s', (_, cfg, opts, sent) => {
    // Not awaited, as no answer comes. The next line finds the request at once, so `sendChat` must
    // send it before it first yields.
    ask(cfg, opts);
    expect(http.at(0)).toMatchObject({ method: 'POST', timeout: 120_000, sent });
  });

  // The text holds a high surrogate without its partner, followed later by a complete pair. Only
  // the lone half may go; removing surrogates one by one would destroy the second emoji too.
  it('holds no half of an emoji, which a saved text may end in', () => {
    ask(own, {}, [{ role: 'user', content: 'You loved "\uD83D…" 😊' }]);
    expect(http.at(0).body.messages).toEqual([{ role: 'user', content: 'You loved "…" 😊' }]);
  });

  it("is cut to the budget on copies of the caller's messages", () => {
    // A write to a frozen object throws in a module, so trimming the caller's message in place
    // would end in a failure and no request. The 40,000 letters exceed the budget, and the whole
    // block about people nearby goes, leaving `hi`.
    const messages = Object.freeze([
      Object.freeze({ role: 'user', content: `[People near you] ${'x'.repeat(40_000)}\n\nhi` } as const),
    ]);
    const onFit = vi.fn();
    ask(cloud, { onFit }, [...messages]);
    expect(http.at(0).body.messages).toEqual(hi);
    expect(onFit).toHaveBeenCalledOnce();
  });
});

// These failures are found before anything is sent. A missing key is reported as a 401 although no
// server answered, and a pending link changes only the words shown for it. A context cap of 1 is
// too small even for `hi`, which nothing can be cut from.
it.each<[Settings | null, object]>([
  [null, { kind: 'setup', message: 'no API URL set' }],
  [{ url: 'https://api.openai.com' }, { kind: 'setup', message: 'no model chosen' }],
  [
    { ...cloud, cloud: {} },
    { kind: 'http', status: 401, fatal: true, noKey: true, why: WHY_NO_KEY },
  ],
  [
    { ...cloud, cloud: {}, linkWait: { token: 't' } },
    { noKey: true, why: WHY_WAIT },
  ],
  [
    { ...cloud, contextCaps: { 'nimbla-chat': 1 } },
    { kind: 'context', fatal: true, why: WHY_LONG },
  ],
])('sends nothing for %j', async (cfg, failure) => {
  expect(await ask(cfg)).toMatchObject(failure);
  expect(http.requests).toEqual([]);
});

describe('the outcome', () => {
  // One server-sent event; the blank line at its end completes it, so events can be joined into a
  // stream.
  const event = (content: string) => `data: ${JSON.stringify({ choices: [{ delta: { content } }] })}\n\n`;

  // `progress` takes all the text received so far, and `answer` repeats it from the start. The
  // hook parses `he` as JSON and throws, yet the reply still arrives. The half event adds no call,
  // and neither does the final text.
  it('passes the text so far to a hook that may throw', async () => {
    const onPartial = vi.fn((text: string) => JSON.parse(text));
    const reply = ask(own, { onPartial });
    http.at(0).progress(`${event('he')}data: {"cho`);
    await http.at(0).answer(200, event('he') + event('y'));
    expect([await reply, onPartial.mock.calls]).toEqual(['hey', [['he']]]);
  });

  it('shows nothing of inline thinking, wherever the stream is cut', async () => {
    const shown = new Set<string>();
    const reply = ask(own, { onPartial: (text) => shown.add(text) });
    const events = [...' <think>He lies.</think> ok'].map(event);
    // The counts run from 0 to one less than the number of events, so the last letter comes only
    // with the answer. That is why `o` is shown but `ok` is not.
    for (const count of events.keys()) http.at(0).progress(events.slice(0, count).join(''));
    await http.at(0).answer(200, events.join(''));
    expect([await reply, ...shown]).toEqual(['ok', '', 'o']);
  });

  it('holds an answer back up to its thinking, once an answer had begun inside it', async () => {
    // Gives the reply first, then each different partial text in the order it was shown. It takes
    // the newest request, since the test asks several times.
    async function shownOf(written: string): Promise<string[]> {
      const shown = new Set<string>();
      const reply = ask(own, { onPartial: (text) => shown.add(text) });
      const events = Array.from(written, event);
      for (const count of events.keys()) http.at(-1).progress(events.slice(0, count).join(''));
      await http.at(-1).answer(200, events.join(''));
      return [String(await reply), ...shown];
    }
    // No opening tag announces this thinking, so it can be recognized only when the closing tag
    // comes. The call is here for what it teaches about the model.
    await shownOf('He lies.</think> ok');
    // Now the text is held until `</think>`, and `Hm.` is not shown.
    expect(await shownOf('Hm.</think> ok')).toEqual(['ok', '', 'o']);
    // The hold is still on, so an answer without thinking shows nothing until it is complete. Its
    // lack of a closing tag ends the hold for the next ask.
    expect(await shownOf('ok')).toEqual(['ok', '']);
    expect(await shownOf('ok')).toEqual(['ok', '', 'o']);
    // The hold has ended, but the model still counts as a thinker: 40 + 2500 = 2540.
    ask(own, { maxTokens: 40 });
    expect(http.at(-1).body.max_tokens).toBe(2540);
  });

  // Prose is cut back to its last finished sentence, whatever the script's full stop; the point in
  // `3.5` ends none. JSON with at least one finished text is passed on uncut, for the caller to
  // read. A summary is declined even with a finished item, since half a summary is not taken.
  it.each([
    ['{"texts":["Well.","I thi', '{"texts":["Well.","I thi'],
    ['{"status":"read","texts":[]}', '{"status":"read","texts":[]}'],
    ['"Well." 3.5 is a lot. I thi', '"Well." 3.5 is a lot.'],
    ['ठीक है। मुझे ल', 'ठीक है।'],
    ['كيف حالك؟ أظ', 'كيف حالك؟'],
    ['ٹھیک ہے۔ مجھ', 'ٹھیک ہے۔'],
    ['{"texts":["I thi', ''],
    ['I thi', ''],
    ['{"items":[{"text":"They met."},{"text":"Th', '', { role: 'summary' } as const],
  ])(
    'takes what came whole before a safety filter stopped the answer: %s: %s',
    async (reply, taken, opts?) => {
      // An empty `taken` stands for a refusal, not for an empty reply.
      const outcome = ask(cloud, opts);
      await http.at(0).answer(200, `${event(reply)}data: {"choices":[{"finish_reason":"content_filter"}]}`);
      expect(await outcome).toEqual(taken || expect.objectContaining({ why: WHY_DECLINED }));
    },
  );

  // Each row gets the `Retry-After` header, which becomes 7000 ms in the row that checks it. The
  // last two bodies would make an own provider's request go out again, but `renameTheCap` and
  // `alternateTheTurns` pass over the service, so the first answer settles the outcome.
  it.each<[number, string, object]>([
    [200, '', { kind: 'empty', status: 200, message: 'empty reply' }],
    [200, '{"choices":[{"finish_reason":"content_filter"}]}', { kind: 'empty', why: WHY_DECLINED }],
    [
      200,
      `${event('I thi')}data: {"choices":[{"finish_reason":"content_filter"}]}`,
      { kind: 'empty', why: WHY_DECLINED },
    ],
    [
      429,
      'Rate limit exceeded. Limit type: requests',
      { throttled: true, perMinute: true, fatal: false, waitMs: 7000 },
    ],
    [429, 'Rate limit exceeded: reroll_limit', { throttled: false, fatal: true }],
    [500, '{"error":{"code":1}}', { message: 'HTTP 500: {"code":1}' }],
    [
      401,
      `{"error":{"message":"bad key sk-${'a1'.repeat(12)}"}}`,
      { message: expect.not.stringContaining('a1a1a1') },
    ],
    [400, 'max_tokens: use max_completion_tokens', { status: 400 }],
    [400, 'conversation roles must alternate', { status: 400 }],
  ])('of %i %s is a failure', async (status, body, failure) => {
    const outcome = ask(cloud);
    await http.at(0).answer(status, body, { 'Retry-After': '7' });
    expect(await outcome).toMatchObject(failure);
  });

  // The status line said 200 before the error came, so the failure's status is derived. For a
  // `call`, where `bySentence` is true, the error means that the guard held the rest; for a `dm`
  // it counts as a passing fault. Both keep the text that had already come.
  it.each([
    ['call', { kind: 'http', status: 400, message: 'held', guard: true, partial: 'Well.' }],
    ['dm', { kind: 'http', status: 503, why: WHY_BUSY, guard: false, fatal: false, partial: 'Well.' }],
  ])("of an error event inside the service's answer to a %s is a failure", async (tag, failure) => {
    const outcome = ask(cloud, { tag });
    await http.at(0).answer(200, `${event('Well.')}data: {"error":{"message":"held"}}`);
    expect(await outcome).toMatchObject(failure);
  });

  // A numeric code such as 502 becomes the status; a code in words, or none, gives 503. Where
  // `error` is a bare string, the message shows it with its JSON quotation marks.
  it.each<[string, object]>([
    [
      `${event('We')}data: {"error":{"code":"server_error","message":"Provider disconnected"},"choices":[{"delta":{"content":""}}]}`,
      { status: 503, message: 'HTTP 503: Provider disconnected', partial: 'We' },
    ],
    [
      'data: {"type":"error","error":{"type":"overloaded_error","message":"Overloaded"}}',
      { status: 503, message: 'HTTP 503: Overloaded' },
    ],
    [
      '{"code":"The service is currently unavailable","error":"Timed out waiting for first token"}',
      { status: 503, message: 'HTTP 503: "Timed out waiting for first token"' },
    ],
    ['data: {"error":{"code":502,"message":"Bad gateway"}}', { status: 502 }],
  ])("inside another provider's answer, %s, may pass", async (body, failure) => {
    const outcome = ask(own);
    await http.at(0).answer(200, body);
    expect(await outcome).toMatchObject({
      ...failure,
      fatal: false,
      guard: false,
      why: expect.stringContaining('trouble right now'),
    });
  });

  // A 404 would normally be fatal. It counts as a gateway giving up only if both hold: at least
  // 25,000 ms have passed and the body is blank. One millisecond less, or any words, makes it an
  // ordinary 404.
  it.each([
    [24_999, ' ', false],
    [25_000, ' ', true],
    [25_000, 'oops', false],
  ])('after %i ms with the body %j is a gateway failure: %s', async (ms, body, gateway) => {
    const outcome = ask(own);
    await vi.advanceTimersByTimeAsync(ms);
    await http.at(0).answer(404, body);
    expect(await outcome).toMatchObject({ gateway, fatal: !gateway });
  });

  it('has words for silence only from the service', async () => {
    // The service is asked first, so its request has index 0 and the own provider's has index 1.
    const outcomes = Promise.all([ask(cloud), ask(own)]);
    await http.at(0).fail('ontimeout');
    await http.at(1).fail('onerror');
    expect(await outcomes).toEqual([
      { kind: 'timeout', message: 'timed out', why: WHY_DOWN },
      { kind: 'network', message: 'network error' },
    ]);
  });

  // The quoted words contain escaped quotation marks. `QUOTED_CHAT` has to step over each
  // backslash pair, or it would stop before `hate` and leave the rest in the log. The fields
  // around the quote stay readable.
  it('keeps the chat that a moderator quotes out of the log', async () => {
    const logged = vi.spyOn(log, 'error');
    ask(own);
    await http
      .at(0)
      .answer(403, { error: { metadata: { flagged_input: 'I "hate" him', provider_name: 'x' } } });
    expect(logged.mock.lastCall?.[2]).toMatchObject({
      body: '{"error":{"metadata":{"flagged_input":"","provider_name":"x"}}}',
    });
    expect(JSON.stringify(logged.mock.calls)).not.toContain('hate');
  });

  const escaped = (words: string) =>
    words.replace(/[^ -~]/g, (letter) => `\\u${letter.charCodeAt(0).toString(16)}`);

  // The same chat comes back at three depths of escaping, and `lettersOf` must reduce each to the
  // letters that were sent. In ASCII a Hangul letter takes six characters, so 20 letters take 120
  // plus the marks between them, which fits the 160 of `QUOTE_REACH`.
  it.each<[string, (sent: Record<string, unknown>) => object | string]>([
    ['whole', (sent) => ({ detail: [{ msg: 'Field required', input: sent }] })],
    ['in its words', (sent) => ({ error: { message: `Field required in ${JSON.stringify(sent)}` } })],
    ['in ASCII', ({ messages }) => escaped(`Field required in ${JSON.stringify([messages].flat().pop())}`)],
  ])('keeps a request that its refusal quotes %s out of the log', async (_, refusal) => {
    const logged = vi.spyOn(log, 'error');
    const outcome = ask(own, {}, [
      { role: 'system', content: 'You are Mia.\nYou text as she does, in short texts.' },
      { role: 'user', content: '나는 어젯밤에 "요나스"와 키스했어. 아무에게도 말하지 마! I "hate" him' },
    ]);
    await http.at(0).answer(422, refusal(http.at(0).body));
    // The outcome is checked along with the log, because a failure's message carries the server's
    // words too. `Field required` must remain, as an excerpt that is always empty would pass
    // otherwise; `ud0a4` is the escaped form of 키.
    const told = JSON.stringify([logged.mock.calls, await outcome]);
    expect(told).toContain('Field required');
    expect(told).not.toMatch(/as she does|hate|키스|ud0a4/);
  });

  // The field names stay, so the log still shows the shape of the answer, while the text of the
  // thoughts is emptied.
  it("keeps a model's thoughts out of the log of an empty answer", async () => {
    const logged = vi.spyOn(log, 'error');
    ask(cloud);
    await http.at(0).answer(200, { choices: [{ message: { reasoning: 'she is lying' } }] });
    expect(logged.mock.lastCall?.[2]).toEqual({ body: '[{"choices":[{"message":{"reasoning":""}}]}]' });
  });
});

describe('asking again', () => {
  // The first refusal puts the model into `learned.mctModels`. The second finds it there, so
  // `renameTheCap` gives null and the failure stands; without that check the two would go round
  // forever.
  it('learns max_completion_tokens once', async () => {
    const outcome = ask(own, { maxTokens: 40 });
    await http.at(0).answer(400, "'max_tokens' is out: use 'max_completion_tokens'");
    await http.at(1).answer(400, "'max_tokens' is out: use 'max_completion_tokens'");
    expect(http.at(1).sent).toBe(`{"model":"plain",${HI},"stream":false,"max_completion_tokens":40}`);
    expect(await outcome).toMatchObject({ status: 400 });
  });

  // Two asks make four requests. The first is refused and goes out again with one system message
  // and joined turns. The second starts in that form, is refused, and moves the system text inside
  // the user's turn. After that `alternateTheTurns` has nothing left to offer. The last row brings
  // its refusal inside a 200 answer, which must count as a server error for the remedy to apply.
  it.each([
    [400, 'After the optional system message, conversation roles must alternate user/assistant'],
    [500, 'System message must be at the beginning.'],
    [500, 'Only user, assistant and tool roles are supported, got system.'],
    [400, 'Invalid message role'],
    [422, "Unexpected role 'system' after role 'assistant'"],
    [400, "last message role must be 'user'"],
    [400, 'After the system message, user and assistant messages should alternate'],
    [400, 'The model does not support successive user or assistant messages'],
    [400, 'Error rendering prompt with jinja template: "No user query found in messages."'],
    [200, 'data: {"error":{"message":"No user query found in messages."}}'],
  ])('learns once that turns must alternate from %i %s', async (status, words) => {
    const qwen = { ...own, model: 'qwen3' };
    const chat: ChatMessage[] = [
      { role: 'system', content: 'Be Mia.' },
      ...hi,
      ...hi,
      { role: 'system', content: 'Be brief.' },
    ];
    const alternating = [
      { role: 'system', content: 'Be Mia.\n\nBe brief.' },
      { role: 'user', content: 'hi\n\nhi' },
    ];
    const reply = ask(qwen, {}, chat);
    await http.at(0).answer(status, words);
    await http.at(1).reply('hey');
    const refusedAgain = ask(qwen, {}, chat);
    // A 500 keeps `nextThinkingSetting` out of it. With a 400, `Invalid message role` would also
    // match `EFFORT_REFUSED` and cause further requests once the forms run out.
    await http.at(2).answer(500, words);
    await http.at(3).answer(500, words);
    const noSystem = [{ role: 'user', content: 'Be Mia.\n\nBe brief.\n\nhi\n\nhi' }];
    expect(http.requests.map(({ body }) => body.messages)).toEqual([
      chat,
      alternating,
      alternating,
      noSystem,
    ]);
    // The setting is still the first one, so a refusal of roles has not used up a step of the
    // effort ladder.
    expect(http.at(1).body.reasoning_effort).toBe('minimal');
    expect([await reply, await refusedAgain]).toMatchObject(['hey', { status: 500 }]);
  });

  // `minimal` is refused and `none` accepted, so the second ask begins at `none`. Two more
  // refusals lead through `low` to no setting at all. With no effort left to change, the last 422
  // is final.
  it('walks down the effort ladder and starts at the accepted step next time', async () => {
    const qwen = { ...own, model: 'Qwen3-32B' };
    ask(qwen);
    await http.at(0).answer(400, 'unsupported reasoning_effort');
    await http.at(1).reply('hi');
    const outcome = ask(qwen);
    for (const index of [2, 3, 4]) await http.at(index).answer(422, 'invalid');
    expect(http.requests.map(({ body }) => body.reasoning_effort)).toEqual([
      'minimal',
      'none',
      'none',
      'low',
      undefined,
    ]);
    expect(await outcome).toMatchObject({ status: 422 });
  });

  // Each body contains `invalid`, which alone would send the request down the effort ladder.
  // `refusesEffort` exempts talk of an API key and words that `DECLINED` knows, so one request is
  // all there is.
  it.each([
    '{"code":"Client specified an invalid argument","error":"Incorrect API key provided: na***ys."}',
    '{"error":{"code":"invalid_prompt","message":"Invalid prompt: your prompt was flagged"}}',
    '{"error":{"code":"invalid_request_error","message":"Content Exists Risk"}}',
  ])('does not blame the thinking setting for %s', async (body) => {
    const outcome = ask({ ...own, model: 'grok-4' });
    await http.at(0).answer(400, body);
    expect([await outcome, http.requests.length]).toMatchObject([{ fatal: true }, 1]);
  });

  // A refusal of system text goes straight to `inside`, without trying one system message first.
  it('puts the system text into a turn for a model that refuses it, also behind a router', async () => {
    const refused = 'Developer instruction is not enabled for models/gemma-3-27b-it';
    const chat: ChatMessage[] = [{ role: 'system', content: 'Be Mia.' }, ...hi];
    const reply = ask(
      { url: 'https://generativelanguage.googleapis.com', model: 'gemma-3-27b-it' },
      {},
      chat,
    );
    await http.at(0).answer(400, refused);
    expect(http.at(1).body).toEqual({ contents: [{ role: 'user', parts: [{ text: 'Be Mia.\n\nhi' }] }] });
    await http.at(1).answer(200, { candidates: [{ content: { parts: [{ text: 'hey' }] } }] });
    expect(await reply).toBe('hey');

    // The router's name for the model is a different key in `learned.alternatingModels`, so this
    // ask learns afresh. The refusal lies deep in the error's metadata and is found because the
    // pattern searches the whole body.
    ask({ url: 'https://openrouter.ai/api', model: 'google/gemma-3-27b-it' }, {}, chat);
    await http.at(2).answer(400, { error: { metadata: { raw: refused } } });
    expect(http.at(3).body.messages).toEqual([{ role: 'user', content: 'Be Mia.\n\nhi' }]);
  });

  // The code `unsupported_value` also matches `EFFORT_REFUSED`. As `askForItWhole` is tried
  // earlier, only `stream` changes and the effort remains `minimal`.
  it('asks for the whole answer where the account may not stream the model', async () => {
    const reply = ask({ url: 'https://api.openai.com', model: 'gpt-5' }, { stream: true });
    await http.at(0).answer(400, {
      error: {
        message: 'Your organization must be verified to stream this model.',
        code: 'unsupported_value',
      },
    });
    await http.at(1).reply('hey');
    expect([await reply, http.at(1).body]).toMatchObject([
      'hey',
      { stream: false, reasoning_effort: 'minimal' },
    ]);
  });

  // The caller set no cap here. Thinking is recognized by its token count in the first row and by
  // the `reasoning` text in the second, and both are asked again with 8192.
  it.each<[Settings, object, (number | undefined)[]]>([
    [
      { url: 'https://api.anthropic.com', model: 'c' },
      {
        content: [{ type: 'text', text: 'He' }],
        stop_reason: 'max_tokens',
        usage: { output_tokens: 4096, output_tokens_details: { thinking_tokens: 4000 } },
      },
      [4096, 8192],
    ],
    [
      own,
      { choices: [{ message: { content: 'He', reasoning: 'hm' }, finish_reason: 'length' }] },
      [undefined, 8192],
    ],
  ])("gives more room once thinking has used up the service's usual cap (%#)", async (cfg, cutOff, caps) => {
    ask(cfg);
    await http.at(0).answer(200, cutOff);
    expect(http.requests.map(({ body }) => body.max_tokens)).toEqual(caps);
  });

  // The first cut-off adds 5000 to the 40; the second is final, and whatever text there is becomes
  // the reply, even if cut short. The model is then known as a thinker, so a later ask starts with
  // the usual 2500 extra.
  it.each([
    ['', { kind: 'empty', status: 200, message: 'empty reply' }],
    ['hel', 'hel'],
  ])('gives thinking that left %j double room, once', async (content, result) => {
    const cutOff = { choices: [{ message: { content, reasoning: 'hm' }, finish_reason: 'length' }] };
    const outcome = ask(own, { maxTokens: 40 });
    for (const index of [0, 1]) await http.at(index).answer(200, cutOff);
    expect(await outcome).toEqual(result);
    ask(own, { maxTokens: 40 });
    expect(http.requests.map(({ body }) => body.max_tokens)).toEqual([40, 5040, 2540]);
  });

  it('knows thinkers by name', () => {
    const thinkers = [
      'o3-mini',
      'gpt-5',
      'deepseek-r1-distill',
      'openai/gpt-oss-120b',
      'x-Reasoner',
      'z/glm-4.6',
    ];
    // Near misses: `o10`, `r10` and `solo1` contain the letters of a thinker's name, but not as a
    // word of their own.
    const others = ['gpt-4.1-mini', 'llama-3.3-70b-versatile', 'o10', 'r10', 'gemini-2.0-flash', 'solo1'];
    expect([...thinkers, ...others].filter((model) => thinks(own, model))).toEqual(thinkers);
  });
});

describe('the message limit', () => {
  // Without a reset time the player's own chat is limited for 1800 seconds. An automatic ask sets
  // no limit, here shown as undefined, unless the answer gives the player as the reason.
  it.each<[ChatOptions, string, number | undefined]>([
    [{}, 'daily_message_limit "resets_in_s": 5400', 5400],
    [{}, 'daily_message_limit', 1800],
    [{ auto: true }, 'daily_message_limit', undefined],
    [{ auto: true }, 'auto_limit', undefined],
    [{ auto: true }, 'auto_limit "reason":"player" "resets_in_s": 60', 60],
  ])('after %j meets %s', async (opts, body, secs) => {
    ask(cloud, opts);
    await http.at(0).answer(429, body);
    expect(limit()?.secs).toBe(secs);
  });

  it("is lifted only by a reply to the player's own chat, and runs out silently", async () => {
    const heard: boolean[] = [];
    onLimit(() => heard.push(limit() !== null));
    // Takes the newest request, because each call adds one. The promise it returns is for the
    // answer, so the limit is settled before the next step.
    const meet = (opts: ChatOptions, limited = false) => {
      ask(cloud, opts);
      return limited ? http.at(-1).answer(429, 'daily_message_limit') : http.at(-1).reply('hi');
    };
    await meet({}, true);
    await meet({ auto: true });
    await meet({ role: 'summary' });
    // Neither the automatic reply nor the summary has lifted the limit, so the listener has heard
    // of its start alone.
    expect(heard).toEqual([true]);
    await meet({});
    await meet({}, true);
    // Exactly the 1800 seconds of the default limit. `limit()` is null afterwards, but the
    // listener gets no fourth call.
    await vi.advanceTimersByTimeAsync(1_800_000);
    expect([limit(), heard]).toEqual([null, [true, false, true]]);
  });
});
