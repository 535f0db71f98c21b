/*
 * Runs the link machine on fake sockets, fake timers and a storage map, so that pairing, retries
 * and time-outs can be followed to the millisecond. A test starts a link, plays the relay through
 * the newest socket's `open`, `hear` and `close`, and then reads the sent frames, the status and
 * what was stored. The link replaces its socket after a loss or a pairing, so `newest()` has to be
 * asked again after each such step.
 */
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { pass } from '../../../tests/support/node/time';
import { createLink } from './machine';
import { type LinkStatus, refusalOf } from './status';

const sockets: FakeSocket[] = [];
const stored = new Map<string, string>();

class FakeSocket {
  /**
   * The connection compares `readyState` with the socket's own `OPEN`, so the fake must carry it.
   */
  OPEN = 1;
  readyState = 0;
  sent: Record<string, unknown>[] = [];
  madeAt = Date.now();
  onopen?: () => void;
  onclose?: () => void;
  onmessage?: (event: { data: string }) => void;
  constructor() {
    sockets.push(this);
  }
  send = (text: string) => this.sent.push(JSON.parse(text));
  /**
   * A string goes out as it is, which lets a test send damaged JSON.
   */
  hear = (frame: unknown) =>
    this.onmessage?.({ data: typeof frame === 'string' ? frame : JSON.stringify(frame) });
  open(): this {
    this.readyState = 1;
    this.onopen?.();
    return this;
  }
  /**
   * Calls `onclose` at once, unless the connection has already taken its handlers off; then
   * closing starts no second retry.
   */
  close(): void {
    this.readyState = 3;
    this.onclose?.();
  }
}

const newest = () => sockets.at(-1) as FakeSocket;

/**
 * Listens before the start, so `reports` begins with the status of a link that has no connection
 * yet.
 */
function started(token?: string) {
  const link = createLink();
  const reports: LinkStatus[] = [];
  link.onStatus((status) => reports.push(status));
  link.start({ url: 'wss://relay.test', token });
  return { link, reports };
}

/**
 * The getter is asynchronous, so the secret is still being read when `start` returns.
 */
function withKeystore(value: string) {
  const NimblaSpeech = {
    linkSecretGet: async () => ({ value }),
    linkSecretSet: vi.fn(async () => {}),
    linkSecretClear: vi.fn(async () => {}),
  };
  vi.stubGlobal('NativeBridge', { plugins: { NimblaSpeech } });
  return NimblaSpeech;
}

beforeEach(() => {
  sockets.length = 0;
  stored.clear();
  // The fake clock moves `Date.now()` too, which keeps `madeAt` and the code's remaining time
  // exact.
  vi.useFakeTimers().stubGlobal('WebSocket', FakeSocket);
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: stored.set.bind(stored),
    removeItem: stored.delete.bind(stored),
  });
  onTestFinished(() => void vi.useRealTimers().unstubAllGlobals());
});

it('pairs by a code, comes back with the secret under a new link id, and forgets it again', async () => {
  const { link } = started();
  const firstId = link.status().linkId;
  newest().open().hear({ t: 'code', code: '482913' });
  await pass(1000);
  expect(newest().sent).toEqual([{ t: 'hello', role: 'phone', pair: true }]);
  // Without a `ttl` a code lives 600 s; one second has passed, so 599,000 ms are left.
  expect(link.status()).toMatchObject({ pairing: true, code: '482913', codeMs: 599_000 });

  newest().hear({ t: 'paired', secret: 'S' });
  await pass(0);
  expect(newest().open().sent).toEqual([{ t: 'hello', role: 'phone', secret: 'S' }]);
  expect(link.status()).toMatchObject({ paired: true, code: '', linkId: stored.get('hc_link_id') });
  expect([link.status().linkId === firstId, stored.get('hc_link_secret')]).toEqual([false, 'S']);

  link.forget();
  // Still the old socket: the next one is opened 300 ms after `forget`.
  expect(newest().sent.at(-1)).toEqual({ t: 'unpair' });
  await pass(300);
  expect([newest().open().sent[0]?.pair, stored.has('hc_link_secret')]).toEqual([true, false]);
});

it('retries ever more slowly, and after "rate_limited" waits half a minute once', async () => {
  async function waits(drops: number): Promise<number[]> {
    const waited = [];
    for (let drop = 0; drop < drops; drop++) {
      const closedAt = Date.now();
      newest().close();
      await vi.advanceTimersToNextTimerAsync();
      waited.push((newest().madeAt - closedAt) / 1000);
    }
    return waited;
  }
  started();
  // The wait doubles after each loss and stops at ten seconds: 1, 2, 4, 8, then 10 in place of 16.
  expect(await waits(6)).toEqual([1, 2, 4, 8, 10, 10]);
  newest().open().hear({ t: 'error', error: 'rate_limited' });
  // Opening reset the wait to 1 s, and the error then raised it to 30. Doubling gives 60, which
  // the cap cuts to 10.
  expect(await waits(2)).toEqual([30, 10]);
});

it('ends every request: with its answer, its word, its time-out, or the drop', async () => {
  const { link } = started();
  const outcome = (op: 'usage' | 'provider.test') => link.request(op).catch((error) => error.message);
  // Fails before the socket is open and uses up no number, so the next request is still `q1`.
  const early = outcome('usage');
  const socket = newest().open();
  const asked = [outcome('usage'), outcome('usage'), outcome('usage'), outcome('provider.test')];
  expect(socket.sent[1]).toEqual({ t: 'req', id: 'q1', op: 'usage', args: {} });
  // None of these may throw or settle a request: the last has an id nobody waits for, and
  // "constructor" is not a key of the frame map.
  for (const damaged of ['{', 'null', '[]', { t: 'constructor' }, { t: 'res', id: {} }]) socket.hear(damaged);
  socket.hear({ t: 'res', id: 'q1', result: 7, error: '' });
  socket.hear({ t: 'res', id: 'q2', error: 'game_offline' });
  // Long enough for `usage` to time out but not `provider.test`, which is left for the close to
  // end. The late answer to `q3` then finds no request.
  await pass(44_000);
  socket.hear({ t: 'res', id: 'q3', result: 'late' });
  socket.close();
  expect(await Promise.all([early, ...asked])).toEqual(['offline', 7, 'game_offline', 'timeout', 'offline']);
});

it('replaces a socket on which nothing comes after a ping, and hears no more of it', async () => {
  const { link, reports } = started();
  const first = newest().open();
  link.resume();
  // The pong waits behind a long snapshot.
  first.hear({ t: 'push', msg: { type: 'snapshot' } });
  // The push has already answered the first ping, so its timer is gone and the socket stays. The
  // second ping hears nothing for 5 s, and the socket is replaced.
  await pass(5000);
  link.resume();
  await pass(5000);
  first.hear({ t: 'pong', id: 'k2' });
  first.hear({ t: 'presence', game: true });
  expect([sockets.length, reports.filter(({ resumed }) => resumed).length]).toEqual([2, 1]);
  expect(link.status()).toMatchObject({ relay: false, game: false });
});

// The same word can differ with the secret: "unpaired" ends an existing link and pairs afresh, but
// without a secret it is a plain refusal with no next step.
it.each([
  ['unpaired', true, { problem: 'unpaired', next: 'pair afresh' }],
  ['refused', true, { problem: '', next: 'pair afresh' }],
  ['unpaired', false, { problem: 'refused' }],
  ['code_expired', false, { problem: '', next: 'new code' }],
  ['room_full', true, { problem: 'room_full' }],
])('takes the word %s, holding a secret: %s', (word, holdsSecret, refusal) => {
  expect(refusalOf(word, holdsSecret)).toEqual(refusal);
});

it("neither pairs nor heeds errors on a development relay's token", () => {
  const { link } = started('T');
  const socket = newest().open();
  // One frame carries the fields of all three kinds; token mode drops each before its handler
  // runs.
  for (const t of ['code', 'paired', 'error']) socket.hear({ t, code: '1', secret: 'S', error: 'refused' });
  link.forget();
  expect(socket.sent).toEqual([{ t: 'hello', role: 'phone', token: 'T' }]);
  expect(link.status()).toMatchObject({ relay: true, pairing: false, paired: false, error: '' });
});

it.each([
  ['its own secret wins', 'K', true, { secret: 'K', copy: undefined, error: '' }],
  ['an older copy moves in', '', true, { secret: 'OLD', copy: undefined, error: '' }],
  ['a copy that cannot move stays', '', false, { secret: 'OLD', copy: 'OLD', error: 'securely' }],
])('with a Keystore, %s', async (_, inKeystore, takes, { secret, copy, error }) => {
  stored.set('hc_link_secret', 'OLD');
  const keystore = withKeystore(inKeystore);
  if (!takes) keystore.linkSecretSet.mockRejectedValue(new Error('locked'));
  const { link } = started();
  // No socket and no pairing while the secret is being read, or the phone would ask for a code it
  // may not need.
  expect([sockets.length, link.status().pairing]).toEqual([0, false]);
  await pass(0);
  expect([newest().open().sent[0]?.secret, stored.get('hc_link_secret')]).toEqual([secret, copy]);
  expect(link.status().error).toEqual(error && expect.stringContaining(error));
});

// Only the first write fails. The link lives on the secret in memory meanwhile, and no plain copy
// goes to `localStorage`.
it('goes on with a secret that could not be stored, and says so until a write succeeds', async () => {
  withKeystore('').linkSecretSet.mockRejectedValueOnce(new Error('locked'));
  const { link } = started();
  await pass(0);
  newest().open().hear({ t: 'paired', secret: 'S' });
  await pass(0);
  expect(link.status()).toMatchObject({ paired: true, error: expect.stringContaining('Keep the app open') });
  await link.retrySave();
  expect([link.status().error, stored.has('hc_link_secret')]).toEqual(['', false]);
});
