/*
 * Checks when the AI client sends its requests, and to which model, by reading what reaches a fake
 * HTTP layer. The tests ask without awaiting, answer or fail requests by their place in sending
 * order, and move the clock by hand. Slots and noted starts live in module variables, so each test
 * imports the client afresh.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { type FakeHttp, fakeHttp } from '../../../tests/support/fake-http';
import type { Settings } from '../../core/records/settings-record';
import type { ChatOptions } from '../chat-options';
import type { ChatMessage } from '../messages';

const own: Settings = { url: 'http://localhost:1234/v1', model: 'plain' };
const cloud: Settings = { ...own, provider: 'cloud', model: 'nimbla-chat', key: 'k' };

let client: typeof import('./index');
let http: FakeHttp;
beforeEach(async () => {
  vi.resetModules();
  client = await import('./index');
  http = fakeHttp();
});

/**
 * A failure comes back as a value, so a request may be left unawaited without an unhandled
 * rejection.
 */
const ask = (cfg: Settings, opts: ChatOptions = {}) =>
  client.chat(cfg, [{ role: 'user', content: 'hi' }], opts).catch((failure: unknown) => failure);
const modelsAsked = () => http.requests.map(({ body }) => body.model);
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

it("hands a freed slot to the player's reply first, then to the oldest", async () => {
  const queue: ChatOptions[] = [{}, {}, { auto: true }, { role: 'summary' }, {}];
  for (const [index, opts] of queue.entries()) ask(own, { ...opts, model: `m${index}` });
  expect(client.aiStats()).toEqual({ busy: 2, waiting: 3 });
  // Places count requests as sent, so place 2 will be m4, not m2. The slot is passed on directly:
  // busy stays 2.
  await http.at(0).fail('onerror');
  expect(client.aiStats()).toEqual({ busy: 2, waiting: 2 });
  for (const index of [1, 2, 3, 4]) await http.at(index).reply('ok');
  expect(modelsAsked()).toEqual(['m0', 'm1', 'm4', 'm2', 'm3']);
  expect(client.aiStats()).toEqual({ busy: 0, waiting: 0 });
});

it('lets a host that hangs hold up nobody else, and a test nowhere', async () => {
  for (const model of ['m0', 'm1', 'm2']) ask(own, { model });
  ask({ ...own, url: 'https://other.example' }, { model: 'm3' });
  ask(own, { model: 'test', atOnce: true });
  expect([modelsAsked(), client.aiStats()]).toEqual([['m0', 'm1', 'm3', 'test'], { busy: 4, waiting: 1 }]);
  // The test request made three busy on a host that allows two, so its slot is given up, not
  // handed on. Only the next one freed starts m2.
  await http.at(3).reply('hi');
  expect([http.requests.length, client.aiStats()]).toEqual([4, { busy: 3, waiting: 1 }]);
  await http.at(0).fail('ontimeout');
  expect(modelsAsked()[4]).toBe('m2');
});

it('waits for no answer, and no slot, of a model that the player has left, unless it is being tested', async () => {
  // Imported after the reset, to get the instance that the fresh client uses. A static import
  // would be an older copy.
  const { nowInUse } = await import('../providers/in-use');
  const outcomes = [1, 2, 3, 4].map(() => ask(own));
  ask(own, { atOnce: true });
  nowInUse({ url: 'https://other.example', model: '' });
  await pass(0);
  expect(client.aiStats()).toEqual({ busy: 3, waiting: 2 });
  // Ends the two requests sent and the two waiting; the one sent at once keeps its slot.
  nowInUse({ ...own, model: 'other' });
  expect(await Promise.all(outcomes)).toEqual(Array(4).fill(expect.objectContaining({ left: true })));
  expect([http.requests.length, client.aiStats()]).toEqual([3, { busy: 1, waiting: 0 }]);
});

it('frees the slot of a request that cannot be built', async () => {
  // A slot kept after this failure would be lost to its host for good.
  await expect(client.chat(own, [null as unknown as ChatMessage])).rejects.toEqual({
    kind: 'network',
    message: expect.stringMatching(/^could not build the request: ./),
  });
  expect(client.aiStats().busy).toBe(0);
});

it('stops background work at seven starts a minute and the player at ten', async () => {
  const finish = async (count: number, opts: ChatOptions) => {
    for (let done = 0; done < count; done++) {
      ask(cloud, opts);
      await http.at(-1).reply('ok');
    }
  };
  await finish(7, { auto: true });
  await pass(10_000);
  const onStart = vi.fn(() => JSON.parse(''));
  ask(cloud, { auto: true, onStart });
  await finish(3, {});
  ask(cloud, { onStart });
  // The seven starts at 0 s are in the way until 60,050 ms, a minute and the margin. At 10 s that
  // leaves 50,050 ms, during which neither held request takes a slot.
  await pass(50_049);
  expect([http.requests.length, onStart.mock.calls.length, client.aiStats().busy]).toEqual([10, 0, 0]);
  await pass(1);
  expect([http.requests.length, onStart.mock.calls.length]).toEqual([12, 2]);
});

it("does not count starts that lie ahead, once the computer's clock was set back", async () => {
  for (let done = 0; done < 10; done++) {
    ask(cloud);
    await http.at(-1).reply('ok');
  }
  vi.setSystemTime(Date.now() - 3_600_000);
  ask(cloud);
  // Ten starts fill the player's limit, yet the eleventh goes out before any time passes.
  expect(http.requests.length).toBe(11);
});

describe('an alias', () => {
  const denied = { error: { message: 'key not allowed to access model' } };

  it.each<[ChatOptions, string, number, unknown]>([
    [{ auto: true, role: 'decision' }, 'nimbla-auto', 403, denied],
    [{ role: 'decision', stream: true }, 'nimbla-events', 404, { error: { message: 'model x not found' } }],
    [{ role: 'decision' }, 'nimbla-events', 524, ''],
    [{ role: 'summary' }, 'nimbla-summary', 500, 'oops'],
    [{ role: 'summary' }, 'nimbla-summary', 401, denied],
  ])('for %j, %s, rests ten minutes after %i', async (opts, alias, status, body) => {
    const reply = ask(cloud, opts);
    // The delay shows that the rest runs from the failure. Counted from the ask, it would be over
    // before the third request, which still goes to the plain model.
    await pass(30_000);
    await http.at(0).answer(status, body);
    expect(client.aiStats().busy).toBe(1);
    // The alias is asked without streaming even when the caller wants a stream; only the fallback
    // streams.
    expect(http.requests.map((request) => request.body.stream)).toEqual([false, Boolean(opts.stream)]);
    await http.at(1).reply('ok');
    expect(await reply).toBe('ok');
    for (const ms of [599_999, 1]) {
      await pass(ms);
      ask(cloud, opts);
    }
    expect(modelsAsked()).toEqual([alias, 'nimbla-chat', 'nimbla-chat', alias]);
  });

  it("rests no longer once the computer's clock was set back", async () => {
    ask(cloud, { role: 'summary' });
    await http.at(0).answer(500, 'oops');
    await http.at(1).reply('ok');
    vi.setSystemTime(Date.now() - 3_600_000);
    ask(cloud, { role: 'summary' });
    expect(modelsAsked()).toEqual(['nimbla-summary', 'nimbla-chat', 'nimbla-summary']);
  });

  // The status alone does not decide. A 500 makes a summary fall back but not an auto request, and
  // a 403 about the budget is final, unlike the one about model access above.
  it.each<[ChatOptions, number, string]>([
    [{ auto: true }, 500, 'model'],
    [{ role: 'decision' }, 400, 'bad'],
    [{ role: 'summary' }, 400, 'content_guardrail'],
    [{ role: 'summary' }, 403, 'budget'],
  ])('for %j leaves %i %s standing', async (opts, status, message) => {
    const outcome = ask(cloud, opts);
    await http.at(0).answer(status, { error: { message } });
    expect([await outcome, http.requests.length]).toMatchObject([{ status }, 1]);
  });
});

describe('a refused decision', () => {
  it('is asked again after 5, 15 and 45 s, holding no slot', async () => {
    const outcome = ask(own, { role: 'decision' });
    // Each wait runs from the latest refusal, so the fourth and last try comes after 65 s.
    for (const [index, ms] of [5000, 15_000, 45_000].entries()) {
      await http.at(index).answer(429);
      await pass(ms - 1);
      expect([http.requests.length, client.aiStats().busy]).toEqual([index + 1, 0]);
      await pass(1);
    }
    await http.at(3).answer(429);
    expect(await outcome).toMatchObject({ status: 429 });
  });

  it('waits as the server says, unless that is too long', async () => {
    const outcome = ask(own, { role: 'decision' });
    await http.at(0).answer(429, '', { 'Retry-After': '2' });
    await pass(2000);
    // The first header shortened the 5 s step to 2 s. This one asks for too much, so the failure
    // returns at once.
    await http.at(1).answer(429, '', { 'Retry-After': '120' });
    expect(await outcome).toMatchObject({ waitMs: 120_000 });
  });
});
