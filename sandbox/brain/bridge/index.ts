/** The game's end of the phone link. It follows the `phoneLink` setting, and serves the phone while one is there. */
import { PHONE_RELAY } from '../../../src/ai/providers/hosts';
import { type Received, readFrame } from '../../../src/companion/link/protocol/frames';
import { errorText } from '../../../src/core/basics/text';
import type { BridgeBrain } from '../../../src/core/brain/mod/bridge';
import { type GameFrame, relayAt } from '../../relay/frames';
import { phoneLeft } from '../calls/line';
import { settings } from '../settings/record';
import { globals } from '../surroundings';
import { perform } from './perform';
import { createPushes } from './pushes';

const LOOK_MS = 250;
const RETRY_MS = 2000;
const REPLACED_MS = 180_000;
/** Asked again and again, and the phone changes nothing of its copy for them. */
const ONLY_ASK = ['portrait', 'cli', 'provider.info', 'call.alert', 'threads.hold', 'talk.hold'];

/** After these the code or the secret is worth nothing. */
const FINAL = ['bad_code', 'code_expired', 'refused', 'unpaired', 'room_full'];

const state = {
  socket: null as WebSocket | null,
  /** The code or the secret that the socket was opened with. */
  pass: '',
  accepted: false,
  phoneThere: false,
  problem: '',
  notBefore: 0,
};

function send(frame: GameFrame): void {
  if (state.socket && state.socket.readyState === state.socket.OPEN) state.socket.send(JSON.stringify(frame));
}

const pushNews = createPushes((msg) => send({ t: 'push', msg }));

function hangUp(waitMs: number): void {
  const { socket } = state;
  Object.assign(state, { socket: null, accepted: false, phoneThere: false, notBefore: Date.now() + waitMs });
  if (socket) Object.assign(socket, { onopen: null, onmessage: null, onclose: null }).close();
}

function refused(word: string): void {
  state.problem = word;
  hangUp(word === 'replaced' ? REPLACED_MS : RETRY_MS);
  const typedTooOften = word === 'rate_limited' && !settings.getCfg().phoneLink?.secret;
  if (FINAL.includes(word) || typedTooOften) settings.update({ phoneLink: { on: false, url: '' } });
}

function paired(secret: string): void {
  state.pass = secret;
  settings.update({ phoneLink: { on: true, url: settings.getCfg().phoneLink?.url ?? '', secret } });
}

async function serve({ id, op, args }: Received): Promise<void> {
  const askedOn = state.socket;
  const outcome = await perform(op, args).then(
    (result) => ({ result }),
    (failure) => ({ error: errorText(failure) }),
  );
  if (state.socket !== askedOn) return;
  send({ t: 'res', id, ...outcome });
  // What the phone has changed in its own copy may have come to nothing here, so it is told everything again.
  if (!ONLY_ASK.includes(String(op))) pushNews.startOver();
}

function heard(frame: Received | null): void {
  if (frame?.t === 'req') void serve(frame);
  else if (frame?.t === 'ready') Object.assign(state, { accepted: true, problem: '' });
  else if (frame?.t === 'presence') state.phoneThere = frame.phone === true;
  else if (frame?.t === 'paired' && typeof frame.secret === 'string') paired(frame.secret);
  else if (frame?.t === 'error' && typeof frame.error === 'string') refused(frame.error);
}

function connect(url: string, pass: { code: string } | { secret: string }): void {
  try {
    state.socket = Object.assign(new WebSocket(url === PHONE_RELAY ? relayAt(location.origin) : url), {
      onopen: () => send({ t: 'hello', role: 'game', ...pass }),
      onmessage: ({ data }: MessageEvent) => heard(readFrame(data)),
      onclose: () => hangUp(RETRY_MS),
    });
  } catch {
    hangUp(RETRY_MS);
  }
}

/** Before that, a snapshot would tell the phone of an empty town. */
const hasStarted = (): boolean =>
  globals.wf?.stateReady?.() !== false && Boolean(globals.HalcyraPhone?.owner());

function look(): void {
  const { on, url = '', token = '', secret = '' } = settings.getCfg().phoneLink ?? {};
  const pass = on ? secret || token : '';
  if (pass !== state.pass) hangUp(0);
  state.pass = pass;
  if (state.phoneThere) return pushNews.look();
  phoneLeft();
  if (pass && !state.socket && Date.now() >= state.notBefore && hasStarted())
    connect(url, secret ? { secret } : { code: token });
}

export function startBridge(): BridgeBrain {
  setInterval(look, LOOK_MS);
  return {
    running: {
      state: () => (state.accepted ? 'connected' : 'connecting'),
      problem: () => state.problem,
      clearProblem: () => void Object.assign(state, { problem: '' }),
      unlink() {
        send({ t: 'unpair' });
        state.problem = '';
        hangUp(0);
      },
    },
  };
}
