/** The link on top of its connection: the hello, pairing by code, the secret, and the reports. */
import { guarded } from '../../core/async';
import { asText } from '../../core/basics/text';
import { device } from '../../core/host-env';
import type { RelayConfig } from './config';
import { createConnection } from './connection';
import { linkEnded } from './ended';
import type { Hello, Received } from './protocol/frames';
import type { ArgsOf, OpName, ResultOf } from './protocol/ops';
import { createSecretStore } from './secret';
import { type LinkState, type LinkStatus, refusalOf, statusOf } from './status';

const LINK_ID_KEY = 'hc_link_id';
/** A sleep has most likely ended the connection. Otherwise a pong may stand behind megabytes of snapshots. */
const PONG_MS = { afterSleep: 5000, usual: 40_000 };
const CODE_LIFE_S = 600;
const RATE_LIMITED_MS = 30_000;
/** Time for the relay to forget the link before it is asked for a new code. */
const FORGET_MS = 300;

export function createLink() {
  const state: LinkState = {
    mode: 'pair',
    reading: true,
    secret: '',
    relay: false,
    game: false,
    code: null,
    problem: '',
  };
  const known = { config: null as RelayConfig | null, linkId: '' };
  const listeners = { push: [] as ((msg: unknown) => void)[], status: [] as ((now: LinkStatus) => void)[] };
  const secrets = createSecretStore();
  const connection = createConnection({
    address: () => (state.reading ? '' : (known.config?.url ?? '')),
    opened() {
      connection.send(hello());
      change({ relay: true });
    },
    heard: (frame) => FRAMES.get(frame.t)?.(frame),
    lost: () => change({ relay: false, game: false }),
  });

  function newLinkId(): string {
    known.linkId = `${Date.now().toString(36)}_${Math.random().toString(36).slice(2)}`;
    device.set(LINK_ID_KEY, known.linkId);
    return known.linkId;
  }

  function status(): LinkStatus {
    known.linkId ||= device.get(LINK_ID_KEY) || newLinkId();
    return statusOf(state, known.linkId, secrets.error());
  }

  const tell = <T>(listener: (news: T) => void, news: T) =>
    guarded('link', 'a listener', () => listener(news));

  function report(resumed = false): void {
    for (const listener of [...listeners.status]) tell(listener, { ...status(), resumed });
  }

  function change(fields: Partial<LinkState>): void {
    Object.assign(state, fields);
    report();
  }

  function hello(): Hello {
    const token = known.config?.token;
    if (token) return { t: 'hello', role: 'phone', token };
    return { t: 'hello', role: 'phone', ...(state.secret ? { secret: state.secret } : { pair: true }) };
  }

  async function saveSecret(): Promise<void> {
    if (await secrets.write(state.secret)) report();
  }

  /** An empty secret ends the link. */
  function takeSecret(secret: string): void {
    const wasLinked = state.secret !== '';
    Object.assign(state, { secret, code: null, problem: '' });
    void saveSecret();
    if (wasLinked && !secret) linkEnded.run();
  }

  function gotCode({ code, ttl }: Received): void {
    const endsAt = Date.now() + 1000 * (Number(ttl) || CODE_LIFE_S);
    change({ code: { text: asText(code ?? ''), endsAt }, problem: '' });
  }

  function paired({ secret }: Received): void {
    if (!secret) return;
    newLinkId();
    takeSecret(asText(secret));
    connection.reconnect();
  }

  function renewCode(): void {
    state.code = null;
    connection.reconnect();
  }

  function refused({ error }: Received): void {
    const { problem, next } = refusalOf(asText(error || ''), state.secret !== '');
    if (next === 'pair afresh') takeSecret('');
    state.problem = problem;
    if (next === 'wait longer') connection.holdOff(RATE_LIMITED_MS);
    else if (next) renewCode();
    report();
  }

  function pushed({ msg }: Received): void {
    for (const listener of [...listeners.push]) tell(listener, msg);
  }

  const whenPairMode = (act: (frame: Received) => void) => (frame: Received) =>
    void (state.mode === 'pair' && act(frame));

  const FRAMES = new Map<unknown, (frame: Received) => void>([
    ['presence', ({ game }) => change({ game: Boolean(game), problem: '' })],
    ['ready', () => change({ problem: '' })],
    ['push', pushed],
    ['code', whenPairMode(gotCode)],
    ['paired', whenPairMode(paired)],
    ['error', whenPairMode(refused)],
  ]);

  function begin(secret: string): void {
    change({ reading: false, secret: state.secret || secret });
    connection.connect();
  }

  return {
    status,
    mode: () => state.mode,
    started: (): boolean => known.config !== null,

    start(config: RelayConfig): void {
      known.config = config;
      state.mode = config.token ? 'token' : 'pair';
      const saved = config.token ? '' : secrets.read();
      if (typeof saved === 'string') begin(saved);
      else void saved.then(begin);
    },

    /** Rejects with an Error whose message is "offline", "timeout", or the relay's or the game's word. */
    request: <Name extends OpName>(op: Name, args?: ArgsOf<Name>) =>
      connection.request(op, args) as Promise<ResultOf<Name>>,

    /** A push is whatever the game sent: check it before trusting it. */
    onPush: (listener: (msg: unknown) => void): void => void listeners.push.push(listener),

    /** The listener is also called at once. */
    onStatus(listener: (now: LinkStatus) => void): void {
      listeners.status.push(listener);
      tell(listener, status());
    },

    beat: (): void => void (connection.exists() && connection.check(PONG_MS.usual)),

    /** After a sleep: the report makes the replica ask for what it may have missed. */
    resume: (): void => connection.check(PONG_MS.afterSleep, () => report(true)),

    newCode: (): void => void (state.mode === 'pair' && !state.secret && renewCode()),

    /** The secret that is still being read must not be overwritten with none. */
    retrySave: async (): Promise<void> => (state.reading ? undefined : saveSecret()),

    forget(): void {
      if (state.mode !== 'pair') return;
      newLinkId();
      connection.send({ t: 'unpair' });
      takeSecret('');
      // Not left to the relay: a snapshot that is on its way would fill the phone again.
      connection.holdOff(FORGET_MS);
      connection.drop();
    },
  };
}
