/** The other end of the companion's socket, relay and game in one, played by the test. */
import { vi } from 'vitest';
import type { OpName } from '../../../src/companion/link/protocol/ops';
import type { KeptParts, Snapshot } from '../../../src/companion/link/protocol/snapshot';
import { emptyReplica } from '../../../src/companion/replica/record';
import { convKey } from '../../../src/conversations/pair';
import { emptyChat } from '../../../src/conversations/records';
import type { Conversation, Message } from '../../../src/core/records/conversation';
import { JUN, LIO, MINA, SORA } from '../cast';

const TRIP_MS = 10;
/** For so long the line still carries what was on its way to a closed socket. */
const CLOSING_MS = 10_000;

/** Timers know no fractions, and by them an answer could overtake the snapshot before it. */
const now = (): number => Math.floor(performance.now());

// biome-ignore lint/suspicious/noExplicitAny: a test reads whichever arguments it expects
type Args = any;
/** The result, or a function that gives it, at once or as a promise. What it throws is the error word. */
export type OpAnswers = { [Name in OpName]?: ((args: Args) => unknown) | object | boolean | null };

export const chatOf = (other: string, ...msgs: Message[]): Record<string, Conversation> => ({
  [convKey(MINA, other)]: { ...emptyChat(MINA, other), msgs, last: 1 },
});

/** Mina is played, on a Tuesday at 13:05, and has one text from Sora. */
const firstState = (): KeptParts & Snapshot => ({
  ...emptyReplica(),
  session: {
    ownerId: MINA,
    saveId: 'S1',
    ownerName: 'Mina Park',
    place: 'Corner Cafe',
    clock: { hour: 13, minute: 5, dayNum: 8, day_of_week: 'Tuesday', weather: 'Sunny' },
    contacts: [
      { entity_id: Number(SORA), first_name: 'Sora', last_name: 'Kim' },
      { entity_id: Number(JUN), first_name: 'Jun', last_name: 'Park' },
    ],
    known: {},
  },
  cfg: { playerName: 'Robin', tourSeen: true },
  threads: chatOf(SORA, { id: 'm1', from: SORA, k: 'text', t: 'Lunch?', ai: true, rc: 'read' }),
  talk: { chats: [], unread: false, historyLength: 0, history: [] },
  people: { young: { [LIO]: true }, gone: {} },
  caps: { calendar: true, knows: true, memAnyZoi: true },
  aiReady: true,
});

interface Socket {
  readyState: number;
  onopen?(): void;
  onclose?(): void;
  onmessage?(event: { data: string }): void;
}

export type FarGame = ReturnType<typeof farGame>;

/**
 * It stores the texts that it is sent, under ids of its own, and answers every other request with null unless told
 * otherwise. One that `keepsIds` stores each once, under the phone's. `snapshotMs` is how long the line takes to carry
 * a snapshot; whatever comes after it waits behind it.
 */
export function farGame({ keepsIds = false, snapshotMs = 0 } = {}) {
  const wire = { socket: null as Socket | null, relay: true, game: true, freeAt: 0 };
  const requests: { op: string; args: Args }[] = [];
  const state = firstState();

  /** The line is one, whatever the socket, and brings everything in order. */
  function bring(ms: number, arrive: (socket: Socket) => void): void {
    const { socket } = wire;
    wire.freeAt = Math.max(wire.freeAt, now()) + ms;
    setTimeout(() => socket && socket === wire.socket && arrive(socket), wire.freeAt - now() + TRIP_MS);
  }

  function sendRaw(data: string): void {
    if (wire.socket?.readyState !== 1) return;
    bring(data.includes('"threads":') ? snapshotMs : 0, (socket) => socket.onmessage?.({ data }));
  }
  const send = (frame: object): void => sendRaw(JSON.stringify(frame));
  const pushRaw = (msg: unknown): void => send({ t: 'push', msg });

  /** Lays the parts over the game's state, and tells the phone all of it. */
  function push(parts: Snapshot = {}): void {
    Object.assign(state, parts);
    if (wire.game) pushRaw({ type: 'snapshot', data: state });
  }

  function store<Text extends { id?: string }>(chat: Text[] | undefined, text: Text): void {
    if (!keepsIds) chat?.push({ ...text, id: `own${chat.length}` });
    else if (!chat?.some(({ id }) => id === text.id)) chat?.push(text);
    push();
  }

  const answers: OpAnswers = {
    hello: () => ({ snapshot: state }),
    'talk.send': ({ id, text }) =>
      store(state.talk.history, { id, role: 'user', content: text, rc: 'delivered' }),
    'threads.send'({ id, other, text, context: { ownerId: from } }) {
      const key = convKey(from, other);
      state.threads[key] ??= emptyChat(from, other);
      store(state.threads[key].msgs, { id, from, k: 'text', t: text, rc: 'delivered' });
    },
  };

  async function carryOut(op: OpName, args: Args): Promise<unknown> {
    if (!wire.game) throw 'game_offline';
    requests.push({ op, args });
    const { saveId, ownerId } = state.session;
    const fits =
      args.context?.saveId === saveId && (args.context.ownerId === ownerId || op.startsWith('memory.'));
    if (args.context && !fits) throw 'conversation_changed';
    const answer = answers[op];
    return (typeof answer === 'function' ? answer(args) : answer) ?? null;
  }

  function heard({ t, id, op, args }: Args): void {
    if (t === 'hello') send({ t: 'presence', game: wire.game });
    if (t === 'ping') send({ t: 'pong', id });
    if (t !== 'req') return;
    carryOut(op, args).then(
      (result) => send({ t: 'res', id, result }),
      (error) => send({ t: 'res', id, error }),
    );
  }

  function openSocket(): Socket {
    const socket: Socket = Object.assign(
      { readyState: 0, OPEN: 1, close() {} },
      {
        send: (data: string) => setTimeout(() => socket === wire.socket && heard(JSON.parse(data)), TRIP_MS),
      },
    );
    Object.assign(wire, { socket, freeAt: Math.min(wire.freeAt, now() + CLOSING_MS) });
    bring(0, () => {
      if (!wire.relay) return cut();
      socket.readyState = 1;
      socket.onopen?.();
    });
    return socket;
  }

  /** Drops the socket, and whatever is on its way. */
  function cut(): void {
    const { socket } = wire;
    wire.socket = null;
    socket?.onclose?.();
  }

  return {
    /** What the next snapshot says. */
    state,
    push,
    pushRaw,
    sendRaw,
    cut,
    /** Changes the session, as a swap or a load does, and pushes. */
    session: (fields: KeptParts['session'], parts?: Snapshot) =>
      push({ ...parts, session: { ...state.session, ...fields } }),
    /** Gives the answers that stood before, to put them back with. */
    answer(more: OpAnswers): OpAnswers {
      const before = Object.keys(more).map((op) => [op, answers[op as OpName]]);
      Object.assign(answers, more);
      return Object.fromEntries(before);
    },
    /** The arguments of each request of that name that reached the game. */
    sent: (name: OpName): Args[] => requests.filter(({ op }) => op === name).map(({ args }) => args),
    /** The names of the requests that reached the game, in order. */
    ops: (like = /./): string[] => requests.map(({ op }) => op).filter((op) => like.test(op)),
    setOpen(game: boolean): void {
      wire.game = game;
      send({ t: 'presence', game });
    },
    setRelay(relay: boolean): void {
      wire.relay = relay;
      if (!relay) cut();
    },
    /** Becomes the page's WebSocket. */
    plugIn(): void {
      Object.assign(wire, { socket: null, freeAt: 0 });
      vi.stubGlobal('WebSocket', new Proxy(Object, { construct: openSocket }));
    },
  };
}

/** An answer that refuses with that error word. */
export const failWith = (word: string) => () => Promise.reject(word);

/** An answer that never comes. */
export const silence = () => new Promise(() => {});
