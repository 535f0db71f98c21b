import { convKey } from '../src/conversations/pair';
import { emptyChat } from '../src/conversations/records';
import { MINA } from '../tests/support/cast';
import { startGame } from '../tests/support/game';
import { manyTexts } from '../tests/support/long-chat';
import { type Bench, medians } from './figure';

const CHATS = 50;
const TEXTS = 300;
const ROUNDS = 31;

function bigSnapshot() {
  const others = Array.from({ length: CHATS }, (_, n) => String(200 + n));
  const chats = others.map((id) => ({ ...emptyChat(MINA, id), msgs: manyTexts(TEXTS, `${id}-`) }));
  return {
    session: { ownerId: MINA, saveId: 'S1', ownerName: 'Mina Park', clock: { hour: 13, minute: 0 } },
    threads: Object.fromEntries(chats.map((chat) => [convKey(...chat.ids), chat])),
  };
}

/** Runs in the app's frame. Each frame comes in as the socket would hand it over, so its parsing is counted. */
async function takeTurns([data, count, eveningMs]: readonly [
  ReturnType<typeof bigSnapshot>,
  number,
  number,
]) {
  const socket = { onmessage(_event: { data: string }) {}, close() {} };
  Object.assign(globalThis, { WebSocket: new Proxy(Object, { construct: () => socket }) });
  Reflect.get(globalThis, 'HalcyraLink').newCode();
  const texts = Object.values(data.threads).pop()?.msgs ?? [];

  async function time(work: (frame: string) => unknown): Promise<number> {
    const frame = JSON.stringify({ t: 'push', msg: { type: 'snapshot', data } });
    await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)));
    const start = performance.now();
    work(frame);
    return performance.now() - start;
  }

  const rounds = [];
  for (let minute = 0; minute < count; minute++) {
    texts.push({ id: `new${minute}`, from: '200', k: 'text', t: 'One more thing' });
    const oneNew = await time((frame) => socket.onmessage({ data: frame }));
    const cached = await time(() => dispatchEvent(new Event('pagehide')));
    data.session.clock.minute++;
    const clockOnly = await time((frame) => socket.onmessage({ data: frame }));
    rounds.push({
      oneNew,
      cached,
      clockOnly,
      floor: await time((frame) => JSON.stringify(JSON.parse(frame))),
    });
  }
  if (!localStorage.getItem('hc_snapshot')?.includes(`new${count - 1}`))
    throw new Error('nothing was cached');

  // An evening in which texts never stop.
  let writes = 0;
  const { setItem } = Storage.prototype;
  Storage.prototype.setItem = function count(key, value) {
    if (key.endsWith('hc_snapshot')) writes++;
    setItem.call(this, key, value);
  };
  const began = performance.now();
  while (performance.now() - began < eveningMs) {
    texts.push({ id: `late${texts.length}`, from: '200', k: 'text', t: 'And another' });
    await time((frame) => socket.onmessage({ data: frame }));
    await new Promise((later) => setTimeout(later, 300));
  }
  return { rounds, writesInASecond: (writes / eveningMs) * 1000 };
}

export default {
  title: `A snapshot of ${CHATS} chats of ${TEXTS} texts on the phone, from the socket's frame on`,
  async measure() {
    const game = await startGame();
    try {
      const phone = await game.companion({ paired: false });
      await phone.code();
      const asked = [bigSnapshot(), ROUNDS, 20_000] as const;
      const { rounds, writesInASecond } = await phone.app.evaluate(takeTurns, asked);
      const usual = medians(rounds);
      const floor = { what: 'JSON.parse and JSON.stringify of it', value: usual('floor') };
      return [
        { what: 'One text is new: applied and drawn', value: usual('oneNew'), unit: 'ms', floor },
        { what: 'Its cached copy', value: usual('cached'), unit: 'ms', floor },
        {
          what: 'Time that the copies take while texts come in',
          value: (writesInASecond * usual('cached')) / 10,
          unit: '%',
          floor: { what: 'a fiftieth', value: 2 },
        },
        { what: 'Only the clock moved', value: usual('clockOnly'), unit: 'ms', floor },
      ];
    } finally {
      await game.close();
    }
  },
} satisfies Bench;
