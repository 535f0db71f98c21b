/** One socket at a time, kept open: the retries, the pings, and the requests that wait for an answer. */
import { asText } from '../../core/basics/text';
import { type PhoneFrame, type Received, readFrame } from './protocol/frames';
import { timeoutOf } from './protocol/ops';

const RETRY_FIRST_MS = 1000;
const RETRY_MAX_MS = 10_000;

type Timer = ReturnType<typeof setTimeout>;

interface ConnectionHooks {
  /** Empty while there is nowhere to connect to yet. */
  address(): string;
  opened(): void;
  /** Every frame but the answers to requests. */
  heard(frame: Received): void;
  /** The socket closed, or was thrown away. */
  lost(): void;
}

export function createConnection(hooks: ConnectionHooks) {
  const state = {
    socket: null as WebSocket | null,
    /** Numbers requests and pings together. */
    counter: 0,
    retryMs: RETRY_FIRST_MS,
    retry: undefined as Timer | undefined,
  };
  const requests = new Map<unknown, { timer: Timer; settle(error: unknown, result?: unknown): void }>();
  const pings = new Map<unknown, { timer: Timer; alive?(): void }>();

  const isOpen = (): boolean => state.socket !== null && state.socket.readyState === state.socket.OPEN;

  /** False when the frame did not go out. */
  function send(frame: PhoneFrame): boolean {
    if (!isOpen()) return false;
    try {
      state.socket?.send(JSON.stringify(frame));
      return true;
    } catch {
      return false;
    }
  }

  function take<Waiting extends { timer: Timer }>(waiting: Map<unknown, Waiting>, id: unknown) {
    const found = waiting.get(id);
    waiting.delete(id);
    clearTimeout(found?.timer);
    return found;
  }

  function receive({ data }: MessageEvent): void {
    const frame = readFrame(data);
    for (const [id, { alive }] of pings) if (alive || frame?.id === id) take(pings, id)?.alive?.();
    if (frame?.t === 'res') take(requests, frame.id)?.settle(frame.error, frame.result);
    else if (frame) hooks.heard(frame);
  }

  /** From here on nothing of the socket counts, not even a pong that was on its way. */
  function letGo(): void {
    const { socket } = state;
    state.socket = null;
    if (socket) Object.assign(socket, { onopen: null, onmessage: null, onclose: null, onerror: null });
    socket?.close();
    for (const id of pings.keys()) take(pings, id);
    for (const id of requests.keys()) take(requests, id)?.settle('offline');
    hooks.lost();
  }

  function connectLater(): void {
    state.retry = setTimeout(connect, state.retryMs);
  }

  function drop(): void {
    letGo();
    connectLater();
    state.retryMs = Math.min(2 * state.retryMs, RETRY_MAX_MS);
  }

  function opened(): void {
    state.retryMs = RETRY_FIRST_MS;
    hooks.opened();
  }

  function connect(): void {
    if (state.socket || !hooks.address()) return;
    clearTimeout(state.retry);
    try {
      const socket = new WebSocket(hooks.address());
      const onerror = () => socket.close();
      state.socket = Object.assign(socket, { onopen: opened, onmessage: receive, onclose: drop, onerror });
    } catch {
      connectLater();
    }
  }

  /** Throws the connection away without waiting for it to close. */
  function reconnect(): void {
    letGo();
    state.retryMs = RETRY_FIRST_MS;
    connect();
  }

  /**
   * A socket whose pong takes longer than `pongMs` is replaced, or a full line would fall ever further behind. Any frame
   * will do for whoever only asks whether it is `alive`.
   */
  function check(pongMs: number, alive?: () => void): void {
    if (!isOpen()) return reconnect();
    const id = `k${++state.counter}`;
    pings.set(id, { timer: setTimeout(reconnect, pongMs), alive });
    if (!send({ t: 'ping', id })) reconnect();
  }

  function request(op: string, args: unknown): Promise<unknown> {
    if (!isOpen()) return Promise.reject(new Error('offline'));
    const id = `q${++state.counter}`;
    const fail = (word: string) => take(requests, id)?.settle(word);
    return new Promise((resolve, reject) => {
      requests.set(id, {
        timer: setTimeout(fail, timeoutOf(op), 'timeout'),
        settle: (error, result) => (error ? reject(new Error(asText(error))) : resolve(result)),
      });
      if (!send({ t: 'req', id, op, args: args ?? {} })) fail('offline');
    });
  }

  return {
    connect,
    reconnect,
    /** Throws the connection away. The next one is opened as after any loss. */
    drop,
    check,
    send,
    request,
    exists: (): boolean => state.socket !== null,
    /** The next retry waits this long. */
    holdOff(ms: number): void {
      state.retryMs = ms;
    },
  };
}
