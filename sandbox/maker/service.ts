/*
 * Serves the maker's hosts over HTTP from a single set of books. Each request is read in full and
 * recorded, then meets a scripted answer if one is queued, then the outage check, and only then
 * the chat or the route tables. The levers work on the same books, so what they change holds from
 * the next check that reads it.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { text } from 'node:stream/consumers';
import type { Connect } from 'vite';
import { jsonOf } from '../../src/ai/json';
import { REFUSALS } from '../ai/refusals';
import { LEVERS_PATH } from '../ai/remote';
import { isChatRequest, kindOf } from '../ai/request';
import { respond, send, sleep } from '../ai/respond';
import { BACKGROUND, type Script } from '../ai/script';
import { modelList, pullLever } from '../ai/service';
import { ACCOUNT, countedToday, isOverLimit, refusalOf } from './account';
import { isTurnedOff, newBooks } from './books';
import type { MakerHost } from './hosts';
import { leversOf } from './levers';
import { STATUS_PAGE, WEBSITE } from './pages';
import type { Call, Routes } from './route';
import { SIGN_IN } from './sign-in';

const REQUESTS_KEPT = 500;
const CHAT = 'POST /v1/chat/completions';
const MODELS = ['chat', 'altavo', 'summary', 'auto', 'events', 'stt', 'tts'].map((name) => `nimbla-${name}`);

/** The sandbox's AI, behind the checks of the key, the tier and the limit. */
function chat(call: Call, response: ServerResponse, script: Script): unknown {
  const { books } = call;
  const body = jsonOf(call.body);
  // The order decides which refusal is seen when several apply. This check comes first and also
  // makes a working key the member's.
  if (refusalOf(call)) return send(response, REFUSALS.key);
  if (isTurnedOff(books)) return send(response, REFUSALS.denied);
  if (!isChatRequest(body)) return send(response, REFUSALS.malformed);
  if (body.model === 'nimbla-altavo' && books.tier !== 'altavo-voice') return send(response, REFUSALS.model);
  // Background requests are neither limited nor counted.
  if (!BACKGROUND.includes(kindOf(body))) {
    if (isOverLimit(books)) return send(response, REFUSALS.dailyLimit);
    // Writing back only the messages of the last day keeps the list from growing without end.
    books.messages = [...countedToday(books), Date.now()];
  }
  return respond(body, response, script);
}

/** The maker's three hosts, with one member. Their chat follows `script`. */
export function createMaker(script: Script) {
  // The levers and the answers hold this same object, so a reset must fill it anew and not replace
  // it.
  const books = newBooks();
  const levers = leversOf(books);
  const routes: Record<MakerHost, Routes> = {
    ai: {
      ...SIGN_IN,
      ...ACCOUNT,
      'GET /v1/models': (call) => (refusalOf(call) ? REFUSALS.key : modelList(script, MODELS)),
    },
    status: STATUS_PAGE,
    site: WEBSITE,
  };

  async function answer(
    host: MakerHost,
    request: IncomingMessage,
    response: ServerResponse,
  ): Promise<unknown> {
    const { method = '', url: path = '', headers } = request;
    // The request has only a path, and URL needs some base to parse it.
    const { pathname, searchParams: query } = new URL(path, 'http://maker');
    const key = headers.authorization?.replace(/^Bearer /, '') ?? '';
    const call = { books, query, key, body: await text(request) };
    const name = `${method} ${pathname}`;
    // The AI's own record has the chats.
    const asked = {
      method,
      path,
      key,
      client: String(headers['x-nimbla-client'] ?? ''),
      body: name === CHAT ? '' : call.body,
    };
    // A push returns the new length, so at 501 the oldest drops out and 500 remain.
    if (books.asked.push({ ...asked, at: Date.now() }) > REQUESTS_KEPT) books.asked.shift();

    // Each request uses up one queued answer. The queue goes by path alone, whatever the method or
    // host.
    const { waitMs, hangUp, status, ...scripted } = books.scripted.get(pathname)?.shift() ?? {};
    // The wait comes first, so a connection can also be cut after a delay.
    if (waitMs) await sleep(waitMs);
    if (hangUp) return response.destroy();
    if (status) return send(response, { status, ...scripted });
    // Only the AI goes down; the status page must still be able to report it.
    if (host === 'ai' && books.health !== 'ok') return send(response, REFUSALS.outage);
    if (host === 'ai' && name === CHAT) return chat(call, response, script);
    return send(response, routes[host][name]?.(call) ?? { status: 404 });
  }

  return {
    levers,
    serve:
      (host: MakerHost): Connect.NextHandleFunction =>
      (request, response, next) =>
        void answer(host, request, response).catch(next),
    serveLevers: ((request, response, next) =>
      request.url?.startsWith(LEVERS_PATH)
        ? void pullLever(request, response, { levers }).catch(next)
        : next()) as Connect.NextHandleFunction,
  };
}
