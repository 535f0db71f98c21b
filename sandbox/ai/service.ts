import type { IncomingMessage, ServerResponse } from 'node:http';
import { json } from 'node:stream/consumers';
import type { Connect } from 'vite';
import { REFUSALS, type Refusal } from './refusals';
import { LEVERS_PATH } from './remote';
import { isChatRequest } from './request';
import { respond, send } from './respond';
import { createScript, type Script } from './script';

/** Reached at its own address it is somebody's own provider, and the phone hides the maker's model names for those. */
const MODELS = ['linden-large', 'linden-small'];

const CORS = new Map([
  ['Access-Control-Allow-Origin', '*'],
  ['Access-Control-Allow-Methods', 'GET, POST'],
  [
    'Access-Control-Allow-Headers',
    'authorization, content-type, x-nimbla-client, x-api-key, anthropic-version, ' +
      'anthropic-dangerous-direct-browser-access, x-goog-api-key, http-referer, x-title, x-openrouter-title',
  ],
  ['Access-Control-Expose-Headers', 'Retry-After'],
]);

type Route = (request: IncomingMessage, response: ServerResponse, script: Script) => unknown;

const bodyOf = (request: IncomingMessage): Promise<unknown> => json(request).catch(() => null);

const chat: Route = async (request, response, script) => {
  const body = await bodyOf(request);
  return isChatRequest(body) ? respond(body, response, script) : send(response, REFUSALS.malformed);
};

export function modelList({ levers }: Script, names: string[]): Refusal {
  const { down } = levers.status();
  const list = { object: 'list', data: names.map((id) => ({ id, object: 'model' })) };
  return down ? REFUSALS[down] : { status: 200, body: list };
}

const models: Route = (_, response, script) => send(response, modelList(script, MODELS));

const preflight: Route = (_, response) => send(response, { status: 204 });

const ROUTES: Record<string, Route> = {
  'POST /chat/completions': chat,
  'OPTIONS /chat/completions': preflight,
  'GET /models': models,
  'OPTIONS /models': preflight,
};

/** The record holds whole chats, so the levers get no CORS headers and take only JSON, which no form can send. */
export async function pullLever(
  request: IncomingMessage,
  response: ServerResponse,
  { levers }: { levers: object },
): Promise<void> {
  const lever = Object.entries(levers).find(([name]) => request.url === LEVERS_PATH + name)?.[1];
  const args = request.headers['content-type'] === 'application/json' && (await bodyOf(request));
  if (!lever || !Array.isArray(args)) return send(response, { status: 400 });
  send(response, { status: 200, body: { result: Reflect.apply(lever, null, args) } });
}

/** An OpenAI-style chat service that needs no model and takes any key. Its script and record are its own. */
export function aiService(script = createScript()): Connect.NextHandleFunction {
  return async (request, response, next) => {
    const path = request.url?.split('?')[0] ?? '';
    const open = ROUTES[`${request.method} ${path}`];
    const route = path.startsWith(LEVERS_PATH) ? pullLever : open;
    if (!route) return next();
    if (open) response.setHeaders(CORS);
    try {
      await route(request, response, script);
    } catch (failure) {
      next(failure);
    }
  };
}
