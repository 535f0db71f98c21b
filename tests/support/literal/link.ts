import { emptyReplica } from '../../../src/companion/replica/record';
import { only } from './only';
import { REQUESTS, SESSION } from './promised';
import { whenPublished } from './published';

// biome-ignore lint/suspicious/noExplicitAny: any JSON travels
type Frame = Record<string, any>;

const { cfg: _cfg, caps: _caps, aiReady: _aiReady, ...NOBODY_PLAYED } = emptyReplica();

const game = {
  /** All that the phone was told. */
  snapshot: {} as Frame,
  /** The typed code, which is tried once, and what came of it. */
  code: '',
  problem: '',
};

/** The bridge tells what is new, and the phone gets all of it. */
function whole({ session, cfg, ...parts }: Frame): Frame {
  Object.assign(game.snapshot, { status: undefined }, parts);
  if (session) game.snapshot.session = only(SESSION, session);
  if (cfg) game.snapshot.cfg = { ...cfg, planGo: undefined };
  return game.snapshot;
}

function answerTo(op: string, result: Frame): unknown {
  const [, answers] = REQUESTS[op] ?? [];
  if (!answers || !result || answers === 'anything') return answers && result;
  if (answers === 'a refusal') return result.ok === false ? only('ok error', result) : undefined;
  if (op === 'hello') return { snapshot: whole(result.snapshot) };
  // A picture need not say that it is one.
  if (op === 'portrait') result.data = result.data?.replace(/^data:[^;,]*/, 'data:');
  return only(answers, result);
}

/** Stands between the bridge and its socket. */
function literalSocket(socket: WebSocket): WebSocket {
  const asked = new Map<unknown, string>();
  const send = (frame: Frame): void => socket.send(JSON.stringify(frame));
  const push = (data: Frame): void => send({ t: 'push', msg: { type: 'snapshot', data } });
  const tellFromMainMenu = (): void => push({ ...game.snapshot, ...NOBODY_PLAYED });

  function say(frame: Frame): void {
    if (frame.code && frame.code === game.code) return;
    if (frame.t === 'hello') game.code = frame.code ?? '';
    if (frame.msg?.type === 'snapshot') push(whole(frame.msg.data));
    else if (frame.t !== 'res') send(frame);
    else send({ ...frame, result: answerTo(asked.get(frame.id) ?? '', frame.result) });
  }

  /** Gives what the bridge hears of it. */
  function hear(frame: Frame): Frame | null {
    const { t, id, op, args } = frame;
    if (t === 'error' && game.code) {
      // The bridge would switch the link off.
      game.problem = frame.error;
      return null;
    }
    if (t === 'ready') {
      game.code = '';
      tellFromMainMenu();
      addEventListener('beforeunload', tellFromMainMenu);
    }
    if (t !== 'req') return frame;
    asked.set(id, op);
    const [takes] = REQUESTS[op] ?? [];
    // A text without an id gets one of the game's own.
    const taken = { id: '', ...only(`${takes} context`, args) };
    return { ...frame, op: takes === undefined ? '' : op, args: taken };
  }

  return new Proxy(socket, {
    get(_, name) {
      if (name === 'send') return (text: string) => say(JSON.parse(text));
      const member = Reflect.get(socket, name);
      return typeof member === 'function' ? member.bind(socket) : member;
    },
    set(_, name, listener) {
      const heard = ({ data }: MessageEvent) => {
        const frame = hear(JSON.parse(data));
        if (frame) listener({ data: JSON.stringify(frame) });
      };
      return Reflect.set(socket, name, name === 'onmessage' && listener ? heard : listener);
    },
  });
}

/**
 * The game's end of the link, held to its word at its socket, the only one in the game's page. Texts get ids of the
 * game's own, every snapshot is a whole one, also from the main menu, and nothing is known that was not promised.
 */
export function literalLink(): void {
  globalThis.WebSocket = new Proxy(WebSocket, {
    construct: (Socket, [url]) => literalSocket(new Socket(url)),
  });
  whenPublished('HalcyraBridge', ({ running, ...bridge }) => ({
    ...bridge,
    running: running && {
      ...running,
      problem: () => game.problem || running.problem(),
      clearProblem() {
        game.problem = '';
        running.clearProblem();
      },
    },
  }));
}
