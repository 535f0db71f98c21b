/*
 * Bundles the AI client, loads it into a Chromium page and lets a local server decide what bytes
 * come back. A test sets `answer`, and for a stream `onPartial` too, then calls `ask`, which runs
 * HalcyraNet.chat in the page and hands back its result or failure. Server, page and both handlers
 * are shared by the tests here, so these must run one after another.
 */
import { readFileSync } from 'node:fs';
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { fileURLToPath } from 'node:url';
import type { Browser, Page } from 'playwright-core';
import { build } from 'vite';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { WireKind } from '../src/core/records/settings-record';
import type { Services } from '../src/core/services';
import { launchBrowser } from './support/chromium';

/** The published AI client in a real browser, against a real server: what a scripted HTTP client cannot show. */

const fromRoot = (path: string) => new URL(`../${path}`, import.meta.url);
/**
 * The fixtures are read with \n and sent with \r\n, so the client has to split its events at CRLF
 * line ends.
 */
const stream = (name: string) =>
  Buffer.from(readFileSync(fromRoot(`src/ai/request/fixtures/${name}.sse`), 'utf8').replaceAll('\n', '\r\n'));
const openStream = (response: ServerResponse) =>
  response.writeHead(200, { 'Content-Type': 'text/event-stream' });

let answer: (response: ServerResponse) => unknown;
/**
 * Nothing resets this between tests. The handler of the last stream test stays, and ignores any
 * text but the one it waits for.
 */
let onPartial: (text: string) => void = () => {};
let browser: Browser;
let page: Page;

const server = createServer((request, response) => {
  request.resume();
  // The page's own GET gets an empty 200, which is enough to give the page this origin. Only the
  // client's POST reaches the scene of the test.
  if (request.method === 'POST') answer(response);
  else response.end();
});

async function bundle(): Promise<string> {
  const lib = { entry: fileURLToPath(fromRoot('src/ai/index.ts')), name: 'ai', formats: ['iife' as const] };
  const built = await build({ configFile: false, logLevel: 'error', build: { write: false, lib } });
  // Vite gives one result or an array of them, and flat() makes a list of either.
  const [result] = [built].flat();
  return result && 'output' in result ? `${result.output[0].code}; ai.publishNet();` : '';
}

beforeAll(async () => {
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));
  browser = await launchBrowser();
  page = await browser.newPage();
  await page.exposeFunction('heard', (text: string) => onPartial(text));
  // The script goes in after this, since a navigation would throw its globals away; an exposed
  // function outlives one.
  await page.goto(`http://127.0.0.1:${(server.address() as AddressInfo).port}`);
  await page.addScriptTag({ content: await bundle() });
});

afterAll(async () => {
  await browser.close();
  // close() alone would wait for connections that are still open.
  server.closeAllConnections();
  server.close();
});

/** The reply or the failure. Either way the slot must be free again. */
async function ask(kind: WireKind, options: { timeout?: number; key?: string } = {}): Promise<unknown> {
  const { outcome, busy } = await page.evaluate(
    async ({ kind, key, timeout }) => {
      const { HalcyraNet, heard } = globalThis as unknown as Services & { heard(text: string): void };
      const cfg = { url: location.origin, kind, key, model: 'm' };
      // A rejection would leave evaluate as a generic Error, so the failure is caught in the page
      // and comes back as a value with its fields.
      const outcome = await HalcyraNet.chat(cfg, [], { stream: true, timeout, onPartial: heard }).catch(
        (failure) => failure,
      );
      return { outcome, busy: HalcyraNet.aiStats().busy };
    },
    { kind, ...options },
  );
  expect(busy).toBe(0);
  return outcome;
}

it.each(['openai', 'anthropic', 'gemini'] as const)(
  'follows a stream of the %s kind cut inside a character',
  async (kind) => {
    const bytes = stream(`${kind}-text`);
    // indexOf on a Buffer counts bytes. The emoji takes four in UTF-8, so two bytes more cut it in
    // half, and the client has to keep the first half until the second arrives.
    const cut = bytes.indexOf('😊') + 2;
    answer = (response) => {
      openStream(response).write(bytes.subarray(0, cut));
      // The rest comes only once the page has shown the words before the cut.
      onPartial = (text) =>
        text === 'café at 8? ' && !response.writableEnded && response.end(bytes.subarray(cut));
    };
    expect(await ask(kind)).toBe('café at 8? 좋아 😊');
  },
);

it('times out on a body that never ends', async () => {
  answer = (response) => {
    openStream(response);
    // A line that starts with a colon is a comment in an event stream. Bytes thus keep coming
    // about every 20 ms but never an event, and the 400 ms must run out all the same.
    const drip = setInterval(() => response.write(': still here\n\n'), 20);
    response.on('close', () => clearInterval(drip));
  };
  expect(await ask('openai', { timeout: 400 })).toEqual({ kind: 'timeout', message: 'timed out' });
});

// The failures carry more than the reply's first line tells: the 503 is read from the body of a
// 200, with the words so far kept as `partial`, and a Retry-After of 7 seconds becomes 7000 ms.
// The cut connection is destroyed only in the callback of write, after its bytes have been handed
// on.
it.each<[string, typeof answer, object]>([
  [
    'an error inside a 200',
    (response) => openStream(response).end(stream('anthropic-overloaded')),
    { kind: 'http', status: 503, message: 'HTTP 503: Overloaded', guard: false, partial: 'Well, ' },
  ],
  ['an empty body', (response) => response.end(), { kind: 'empty', status: 200 }],
  [
    'a connection cut in mid-answer',
    (response) => openStream(response).write('data: {', () => response.destroy()),
    { kind: 'network', message: 'network error' },
  ],
  [
    'a refusal with a wait',
    (response) => response.writeHead(429, { 'Retry-After': '7' }).end(),
    { status: 429, waitMs: 7000, fatal: false },
  ],
])('fails on %s', async (_, scene, failure) => {
  answer = scene;
  expect(await ask('anthropic')).toMatchObject(failure);
});

it('sends a pasted key without what no header can carry', async () => {
  answer = (response) => {
    const content = response.req.headers.authorization;
    // The server sends the Authorization header back as the model's answer, so the reply shows
    // what was really sent: the curly quotes, the line break and the zero-width space are gone.
    response.end(JSON.stringify({ choices: [{ message: { content } }] }));
  };
  expect(await ask('openai', { key: '“pasted\n\u200bkey”' })).toBe('Bearer pastedkey');
});
