import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import type { Plugin, PreviewServer, ViteDevServer } from 'vite';
import { type WebSocket, WebSocketServer } from 'ws';
import { pullLever } from '../ai/service';
import { RELAY_PATH } from './frames';
import { createRelay, type KnownLinks, type Relay } from './relay';

/** So that a paired phone is still paired the next time the sandbox is started. The file holds hashes only. */
function linksKeptIn(file: string): KnownLinks {
  mkdirSync(dirname(file), { recursive: true });
  const links = new Set(readFileSync(file, { encoding: 'utf8', flag: 'a+' }).split('\n').filter(Boolean));
  const store = () => writeFileSync(file, [...links].join('\n'));
  return {
    has: (link) => links.has(link),
    add: (link) => links.add(link) && store(),
    delete: (link) => links.delete(link) && store(),
  };
}

function carry(relay: Relay, socket: WebSocket): void {
  socket.on('error', () => socket.terminate());
  const end = relay.accept({ send: (text) => socket.send(text), close: () => socket.close() });
  if (end) socket.on('message', (data) => end.heard(String(data))).on('close', end.closed);
  else socket.terminate();
}

/** Any other page that is open on this PC could use up the guesses at a code. Programs send no origin. */
const isOwnPage = (origin?: string): boolean =>
  !origin || /^https?:\/\/(localhost|127\.0\.0\.1)(:\d+)?$/.test(origin);

function serve({ httpServer, middlewares }: ViteDevServer | PreviewServer, relay: Relay): void {
  const sockets = new WebSocketServer({ noServer: true });
  middlewares.use(RELAY_PATH, (request, response, next) => pullLever(request, response, relay).catch(next));
  httpServer?.on('upgrade', (request, socket, head) => {
    if (request.url !== RELAY_PATH) return;
    if (relay.levers.status().down || !isOwnPage(request.headers.origin)) socket.destroy();
    else sockets.handleUpgrade(request, socket, head, (opened) => carry(relay, opened));
  });
}

/** The relay as a real WebSocket server, on the sandbox's own port. */
export const relayServer = (): Plugin => ({
  name: 'sandbox-relay',
  configureServer: (server) =>
    serve(server, createRelay(linksKeptIn(`${server.config.cacheDir}/relay-links`))),
  configurePreviewServer: (server) => serve(server, createRelay()),
});
