/** The relay's rules. They know no socket: server.ts gives them real ones, and the tests in Node pretend ones. */
import { createHash, randomBytes, randomInt } from 'node:crypto';
import { type Received, readFrame } from '../../src/companion/link/protocol/frames';
import { asText } from '../../src/core/basics/text';
import { createFaults, type Role } from './faults';
import type { Said } from './frames';

const CODE_LIFE_S = 600;
const WRONG_CODES_ALLOWED = 10;
const WRONG_CODE_COUNTS_MS = 60_000;

export interface Wire {
  send(text: string): void;
  close(): void;
}

interface End {
  wire: Wire;
  /** Empty until its hello. */
  role: Role | '';
  /** The hash of its link's secret; empty while it is on none. */
  link: string;
  code?: { text: string; endsAt: number };
}

/** The links that exist, by the hash of their secret. */
export type KnownLinks = Pick<Set<string>, 'has'> & Record<'add' | 'delete', (link: string) => unknown>;

const hashOf = (secret: string): string => createHash('sha256').update(secret).digest('hex');

const say = (end: End | undefined, frame: Said): void => end?.wire.send(JSON.stringify(frame));

export function createRelay(known: KnownLinks = new Set()) {
  const ends = new Set<End>();
  /** Requests that a game has yet to answer, under numbers of the relay's own: two phones may use the same id. */
  const asked = new Map<unknown, { phone: End; game: End; id: string; op: string }>();
  const counts = { requests: 0, wrongCodesAt: [] as number[] };
  const faults = createFaults();

  const on = (link: string, role: Role): End[] =>
    [...ends].filter((end) => link && end.link === link && end.role === role);

  function tellPresence(link: string): void {
    const [phones, [game]] = [on(link, 'phone'), on(link, 'game')];
    for (const phone of phones) say(phone, { t: 'presence', game: game !== undefined });
    say(game, { t: 'presence', phone: phones.length > 0 });
  }

  function leave(end: End): void {
    if (!ends.delete(end)) return;
    for (const [number, { phone, game, id }] of asked) {
      if (game === end) say(phone, { t: 'res', id, error: 'game_offline' });
      if (game === end || phone === end) asked.delete(number);
    }
    tellPresence(end.link);
  }

  function dismiss(end: End, error?: string): void {
    if (error !== undefined) say(end, { t: 'error', error });
    leave(end);
    end.wire.close();
  }

  function join(end: End, secret: string): void {
    const link = hashOf(secret);
    if (!known.has(link)) return dismiss(end, 'unpaired');
    if (end.role === 'game') for (const earlier of on(link, 'game')) dismiss(earlier, 'replaced');
    end.link = link;
    say(end, { t: 'ready' });
    tellPresence(link);
  }

  const holderOf = (code: string): End | undefined => [...ends].find((end) => end.code?.text === code);

  function giveCode(phone: End): void {
    const text = String(randomInt(100_000, 1_000_000));
    if (holderOf(text)) return giveCode(phone);
    phone.code = { text, endsAt: Date.now() + 1000 * CODE_LIFE_S };
    say(phone, { t: 'code', code: text, ttl: CODE_LIFE_S });
  }

  function redeem(game: End, code: string): void {
    counts.wrongCodesAt = counts.wrongCodesAt.filter((at) => Date.now() - at < WRONG_CODE_COUNTS_MS);
    if (counts.wrongCodesAt.length >= WRONG_CODES_ALLOWED) return dismiss(game, 'rate_limited');
    const phone = holderOf(code);
    if (!phone?.code) {
      counts.wrongCodesAt.push(Date.now());
      return dismiss(game, 'bad_code');
    }
    if (phone.code.endsAt <= Date.now()) {
      for (const end of [game, phone]) dismiss(end, 'code_expired');
      return;
    }
    const secret = randomBytes(24).toString('base64url');
    phone.code = undefined;
    known.add(hashOf(secret));
    for (const end of [game, phone]) say(end, { t: 'paired', secret });
    join(game, secret);
  }

  function hello(end: End, { role, secret, code, pair }: Received): void {
    if (role !== 'game' && role !== 'phone') return dismiss(end, 'refused');
    end.role = role;
    const planted = faults.refusals.get(`hello:${role}`)?.shift();
    if (planted !== undefined) dismiss(end, planted);
    else if (typeof secret === 'string') join(end, secret);
    else if (role === 'phone' && pair === true) giveCode(end);
    else if (role === 'game' && typeof code === 'string') redeem(end, code);
    else dismiss(end, 'refused');
  }

  function request(phone: End, { id, op, args }: Received): void {
    if (typeof id !== 'string' || typeof op !== 'string') return;
    const [game] = on(phone.link, 'game');
    const planted = faults.refusals.get(op)?.shift();
    if (planted || !game) return say(phone, { t: 'res', id, error: planted || 'game_offline' });
    asked.set(++counts.requests, { phone, game, id, op });
    say(game, { t: 'req', id: counts.requests, op, args });
  }

  function answer(game: End, { id: number, result, error }: Received): void {
    const found = asked.get(number);
    if (found?.game !== game) return;
    asked.delete(number);
    const pass = () =>
      say(found.phone, { t: 'res', id: found.id, result, error: error ? asText(error) : undefined });
    if (found.op !== faults.holding) return pass();
    faults.holding = '';
    faults.held.push(pass);
  }

  function push({ link }: End, { msg }: Received): void {
    for (const phone of on(link, 'phone')) say(phone, { t: 'push', msg });
  }

  function unpair(asker: End): void {
    const { link } = asker;
    const linked = [...on(link, 'game'), ...on(link, 'phone')];
    known.delete(link);
    for (const end of linked) end.link = '';
    for (const end of linked) if (end !== asker) dismiss(end, 'unpaired');
  }

  const pong = (end: End, { id }: Received) => faults.pongs && say(end, { t: 'pong', id: asText(id) });

  /** By who says it and the frame's type. Anything else is ignored. */
  const HEARD = new Map<string, (end: End, frame: Received) => unknown>([
    [' hello', hello],
    ['phone ping', pong],
    ['phone req', request],
    ['phone unpair', unpair],
    ['game res', answer],
    ['game push', push],
    ['game unpair', unpair],
  ]);

  const having = (role?: Role): End[] => [...ends].filter((end) => !role || end.role === role);

  /** Arguments and results are plain data: they travel over HTTP. */
  const levers = {
    /** Closes the sockets of one end, or all of them as a restart does. The links stay. */
    cut(role?: Role): void {
      for (const end of having(role)) dismiss(end);
    },
    /** Nobody gets in until `down(false)`. */
    down(on = true): void {
      faults.down = on;
      if (on) levers.cut();
    },
    withholdPongs: (on = true): void => void Object.assign(faults, { pongs: !on }),
    /** The next requests of that op, or the next "hello:game" or "hello:phone", get these error words. */
    refuse: (op: string, ...words: string[]): void => void faults.refusals.set(op, words),
    /** The game does the next request of that op, but its answer waits for `release()`. */
    hold: (op: string): void => void Object.assign(faults, { holding: op }),
    release(): void {
      for (const pass of faults.held.splice(0)) pass();
    },
    expireCodes(): void {
      for (const { code } of ends) if (code) code.endsAt = 0;
    },
    /** Any text at all, as a frame from the relay. */
    inject(role: Role, text: string): void {
      for (const end of having(role)) end.wire.send(text);
    },
    /** What the ends said, oldest first. */
    frames: () => faults.frames,
    /** The arguments of each request of that op. */
    requests: (op: string) => faults.frames.flatMap(({ frame }) => (frame.op === op ? [frame.args] : [])),
    status: () => ({ down: faults.down, phones: having('phone').length, games: having('game').length }),
  };

  return {
    levers,
    /** Null while the relay is down. */
    accept(wire: Wire) {
      if (faults.down) return null;
      const end: End = { wire, role: '', link: '' };
      ends.add(end);
      return {
        closed: () => leave(end),
        heard(text: string): void {
          const frame = readFrame(text);
          if (typeof frame?.t !== 'string' || !ends.has(end)) return;
          faults.note(end.role, frame);
          HEARD.get(`${end.role} ${frame.t}`)?.(end, frame);
        },
      };
    },
  };
}

export type Relay = ReturnType<typeof createRelay>;
