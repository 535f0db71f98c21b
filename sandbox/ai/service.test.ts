/*
 * Runs the AI service behind a real HTTP server and checks it from outside, through chat requests
 * and levers pulled over HTTP. Each test calls serve() for a server and script of its own, so
 * queued steps and recorded bodies never reach another test. Steps have to be queued, and awaited,
 * before the request that is to use them.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { describe, expect, it, onTestFinished } from 'vitest';
import { LOOPBACK } from '../server/config';
import { AI_PATH, aiLevers } from './remote';
import { aiService } from './service';

const REPLY = [
  { role: 'system', content: 'You are Jun Park. Answer as {"status":"reply","texts":[]}.' },
  { role: 'user', content: 'hello' },
];

async function serve() {
  const service = aiService();
  const server = createServer((request, response) => {
    // The service's routes know nothing of the prefix, so '/v1/chat/completions' has to arrive as
    // '/chat/completions'.
    request.url = request.url?.slice(AI_PATH.length);
    service(request, response, () => response.writeHead(404).end());
  });
  // Port 0 has the system pick a free one, which can be read only once the server listens.
  await new Promise<void>((listening) => server.listen(0, LOOPBACK, listening));
  onTestFinished(() => {
    // A connection kept alive by fetch, or a stream still held, would otherwise keep the server
    // from closing.
    server.closeAllConnections();
    server.close();
  });
  const url = `http://${LOOPBACK}:${(server.address() as AddressInfo).port}`;
  const post = (body: object) =>
    fetch(`${url}/v1/chat/completions`, {
      method: 'POST',
      body: JSON.stringify({ messages: REPLY, ...body }),
    });
  const words = async (body = {}): Promise<string> =>
    (await (await post(body)).json()).choices[0].message.content;
  return { url, ai: aiLevers(url), post, words };
}

/**
 * JSON escapes line breaks, so each event's data fits on one line and the dot can take it whole.
 */
const eventsIn = (stream: string): string[] => stream.match(/(?<=^data: ).*/gm) ?? [];

describe("the sandbox's AI service", () => {
  it('streams the words that it would send whole, then the usage and the end mark', async () => {
    const { post, words } = await serve();
    const events = eventsIn(
      await (await post({ stream: true, stream_options: { include_usage: true } })).text(),
    );
    // The end mark is no JSON, so it has to go before the rest is parsed.
    expect(events.pop()).toBe('[DONE]');
    const chunks = events.map((event) => JSON.parse(event));
    expect(chunks.at(-1).usage.completion_tokens).toBeGreaterThan(0);
    // The stop event has an empty delta and the usage event no choices; both join as nothing.
    expect(chunks.map(({ choices }) => choices[0]?.delta.content).join('')).toBe(await words());
  });

  it('fills any schema it is sent', async () => {
    const { words } = await serve();
    const properties = {
      pick: { enum: ['none', 'hug'] },
      days: { type: 'integer', minimum: 1 },
      who: { type: 'array', items: { type: 'string' }, minItems: 1 },
      why: { type: 'string' },
    };
    const schema = { type: 'object', properties, required: ['pick', 'days', 'who'] };
    // This model name makes it a decision, although the system prompt's "texts" is also the sign
    // of a reply.
    const answer = await words({ model: 'nimbla-events', response_format: { json_schema: { schema } } });
    // The first enum entry, the minimum and one empty string fill what is required; the optional
    // "why" stays out.
    expect(JSON.parse(answer)).toEqual({ pick: 'none', days: 1, who: [''] });
  });

  it('plays its script in order, past background requests and outages, and keeps every body', async () => {
    const { ai, post, words } = await serve();
    await ai.next({ refuse: 'brief', times: 2 }, { texts: ['one'] }, { raw: '{broken' });
    // A warm-up is a background kind, so it must leave all four queued steps in place.
    await words({ max_tokens: 1 });
    await ai.down();
    expect((await post({})).status).toBe(502);
    await ai.up();
    expect([(await post({})).status, (await post({})).status]).toEqual([429, 429]);
    expect([await words(), await words()]).toEqual(['{"status":"reply","texts":["one"]}', '{broken']);
    // One 502, two 429s and two answers make five; the warm-up is recorded too, but under its own
    // kind.
    expect(await ai.requests('reply')).toHaveLength(5);
  });

  it('holds a stream part way until it is released', async () => {
    const { ai, post } = await serve();
    await ai.next({ raw: ['a', 'b'], holdAfter: 1, streamError: 'cut off' });
    const body = (await post({ stream: true })).text();
    // release() frees only what is held at that moment; pulled too early, it would leave the
    // stream waiting for good.
    await expect.poll(ai.status).toMatchObject({ held: 1 });
    await ai.release();
    expect(eventsIn(await body).at(-1)).toBe('{"error":{"message":"cut off"}}');
  });

  it('opens the chat to other origins, and not its record', async () => {
    const { url, post } = await serve();
    expect((await post({})).headers.get('Access-Control-Expose-Headers')).toBe('Retry-After');
    // A text body without headers goes out as text/plain, so even a valid list of arguments is
    // turned down.
    const asAForm = await fetch(`${url}/v1/levers/requests`, { method: 'POST', body: '[]' });
    expect([asAForm.status, asAForm.headers.get('Access-Control-Allow-Origin')]).toEqual([400, null]);
  });
});
