/*
 * Stands in for `XMLHttpRequest` and runs the sandbox's services in the same process. `send`
 * schedules `deliver`, which picks a service by address and hands it a request and a response made
 * of plain objects. What the service writes lands in `answer` and on `xhr`, whose handlers then
 * run. A load, error, timeout or abort all finish through `end`.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Connect } from 'vite';
import { vi } from 'vitest';

export const ORIGIN = 'http://sandbox.test';

type Service = Connect.NextHandleFunction;
type Ending = 'load' | 'error' | 'timeout' | 'abort';
type Listeners = { [Event in `on${Ending | 'progress' | 'loadend'}`]?: () => void };

/** The page's HTTP client. It calls a service of the sandbox without a socket, so all waits are on the fake clock. */
function httpClient(services: Map<string, Service>) {
  const asked = { method: '', url: '', headers: {} as Record<string, string> };
  const answer = { headers: new Headers(), bytes: Buffer.alloc(0), ended: false };

  // The first ending wins. A timeout timer that fires after a load, or a service that still writes
  // after an abort, changes nothing the page reads as text.
  function end(how: Ending): void {
    if (answer.ended) return;
    answer.ended = true;
    xhr[`on${how}`]?.();
    xhr.onloadend?.();
  }

  const response = {
    setHeaders() {},
    writeHead(status: number, headers?: Record<string, string>) {
      xhr.status = status;
      answer.headers = new Headers(headers);
      return response;
    },
    write(piece: string | Buffer = '') {
      if (answer.ended) return;
      answer.bytes = Buffer.concat([answer.bytes, Buffer.from(piece)]);
      // All bytes are decoded afresh, and `stream` holds back a character that is cut in two.
      // After the first two of the three bytes of "€" the text lacks it, and the third brings it
      // whole.
      xhr.responseText = new TextDecoder().decode(answer.bytes, { stream: true });
      xhr.onprogress?.();
    },
    end(piece?: string | Buffer) {
      response.write(piece);
      end('load');
    },
    destroy: () => end('error'),
  };

  function deliver(body: string): void {
    const [address, service] = [...services].find(([start]) => asked.url.startsWith(start)) ?? [];
    const notFound = () => response.writeHead(404).end();
    if (!address || !service) return asked.url.startsWith(ORIGIN) ? notFound() : end('error');
    // A service mounted at `/ai` sees `/ai/chat` as `/chat`.
    const request = {
      ...asked,
      url: asked.url.slice(address.length),
      async *[Symbol.asyncIterator]() {
        yield body;
      },
    };
    service(request as unknown as IncomingMessage, response as unknown as ServerResponse, (failure) => {
      if (failure) throw failure;
      notFound();
    });
  }

  const xhr = {
    ...({} as Listeners),
    status: 0,
    timeout: 0,
    responseText: '',
    open: (method: string, url: string) => Object.assign(asked, { method, url: new URL(url, ORIGIN).href }),
    setRequestHeader: (name: string, value: string) =>
      Object.assign(asked.headers, { [name.toLowerCase()]: value }),
    getResponseHeader: (name: string) => answer.headers.get(name),
    abort: () => end('abort'),
    send(body?: string | null): void {
      if (xhr.timeout) setTimeout(end, xhr.timeout, 'timeout');
      // Even without delay the service runs in a later timer, so `send` returns first and nothing
      // arrives until the clock moves.
      setTimeout(deliver, 0, body ?? '');
    },
  };
  return xhr;
}

/** Gives the page these services, each under the start of its address. Any other host cannot be reached. */
export function connectNetwork(services: Record<string, Service>): void {
  const mounted = new Map(Object.entries(services));
  vi.stubGlobal('XMLHttpRequest', new Proxy(Object, { construct: () => httpClient(mounted) }));
}
