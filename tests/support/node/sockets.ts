import { vi } from 'vitest';
import { relayAt } from '../../../sandbox/relay/frames';
import type { Relay } from '../../../sandbox/relay/relay';
import { type Received, readFrame } from '../../../src/companion/link/protocol/frames';
import { ORIGIN } from './network';

export const RELAY_URL = relayAt(ORIGIN);

const [CONNECTING, OPEN, CLOSED] = [0, 1, 3];
/** Each way takes this long, on the fake clock. */
const TRAVEL_MS = 5;

const later = (arrive: () => unknown): void => void setTimeout(arrive, TRAVEL_MS);

/** A socket to the relay's rules. No other address can be reached. */
function socketTo(relay: Relay, url: string) {
  let end: ReturnType<Relay['accept']> = null;
  const socket = {
    ...({} as { onopen?(): void; onmessage?(event: { data: string }): void; onclose?(): void }),
    OPEN,
    readyState: CONNECTING,
    send: (text: string) => later(() => end?.heard(text)),
    close(): void {
      if (socket.readyState === CLOSED) return;
      socket.readyState = CLOSED;
      later(() => end?.closed());
      later(() => socket.onclose?.());
    },
  };
  const wire = {
    send: (data: string) => later(() => socket.readyState === OPEN && socket.onmessage?.({ data })),
    close: () => later(socket.close),
  };
  later(() => {
    end = url === RELAY_URL && socket.readyState === CONNECTING ? relay.accept(wire) : null;
    if (!end) return socket.close();
    socket.readyState = OPEN;
    socket.onopen?.();
  });
  return socket;
}

/** Gives the page a `WebSocket` that leads to this relay. */
export function connectRelay(relay: Relay): void {
  vi.stubGlobal('WebSocket', new Proxy(Object, { construct: (_, [url]) => socketTo(relay, url) }));
}

/** One end of a link that the test plays itself: it says `hello`, and keeps what it hears. */
export function playEnd(relay: Relay, hello: object, hear?: (frame: Received) => void) {
  const heard: Received[] = [];
  const socket = socketTo(relay, RELAY_URL);
  const say = (frame: unknown) => socket.send(JSON.stringify(frame));
  socket.onopen = () => say({ t: 'hello', ...hello });
  socket.onmessage = ({ data }) => {
    const frame = readFrame(data) ?? {};
    heard.push(frame);
    hear?.(frame);
  };
  return { heard, say, socket, last: (type: string) => heard.filter(({ t }) => t === type).at(-1) };
}
