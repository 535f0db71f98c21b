/*
 * Runs whole exchanges on a fake clock, with `Math.random` held at 0.5 unless a test sets it, and
 * checks what the caller hears, in which order and at which millisecond. Drawn pauses then last
 * the middle of their span, so the hold after "sent", 1000 to 2000 ms, takes 1500. `walk` starts
 * an exchange and records its hooks, and `walked` also runs the clock until no timer is left. The
 * last scenes cancel or overtake an exchange at many moments and compare what was heard with an
 * undisturbed run.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { sleep } from '../../core/async';
import type { Failure } from '../failures/failure';
import { failWhy } from '../failures/limits';
import type { Answer, ExchangeHooks } from './hooks';
import { planTyping } from './times';
import { run } from './walk';

/**
 * The two lengths reach both limits of the typing time: 400 + 45 * 3 = 535 ms is raised to 1000,
 * and 400 + 45 * 120 = 5800 ms is cut to 5000.
 */
const twoTexts = async (): Promise<Answer> => ({ status: 'reply', texts: ['hey', 'x'.repeat(120)] });
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/** Starts a walk and writes down all that it tells its caller, and when. */
function walk(given: Partial<ExchangeHooks> = {}, onEvent?: (count: number) => void) {
  const startedAt = Date.now();
  const events: string[] = [];
  const timeline: string[] = [];
  const askedAt: number[] = [];
  // `onEvent` runs inside the hook that is being told, after the event is stored, so its count
  // includes that event.
  const note = (event: string) => {
    events.push(event);
    timeline.push(`${Date.now() - startedAt} ${event}`);
    onEvent?.(events.length);
  };
  const handle = run({
    tag: 'dm',
    receipt: (state) => note(state),
    typing: (on, pause) => note(on ? 'dots' : pause ? 'pause' : 'no dots'),
    text: (_, index) => note(`text ${index}`),
    finish: (result) => note(`finish ${result.status}${'guard' in result ? ' by the guard' : ''}`),
    gathered: () => note('gathered'),
    cancelled: () => note('cancelled'),
    ...given,
    // Stands after `...given`, so that a test's own `ask` is still counted and timed before it is
    // called.
    ask(attempt) {
      askedAt.push(Date.now() - startedAt);
      note(`ask ${attempt}`);
      return (given.ask ?? twoTexts)(attempt);
    },
  });
  return { handle, events, timeline, askedAt };
}

async function walked(given: Partial<ExchangeHooks> = {}) {
  const exchange = walk(given);
  await vi.runAllTimersAsync();
  return exchange;
}

const failing = (failure: Partial<Failure>) => () =>
  Promise.reject({ kind: 'http', message: 'no', ...failure });
const throwing = (): never => {
  throw new Error('a bug');
};

beforeEach(() => {
  vi.useFakeTimers();
  // At 0.5 no text breaks into pieces, as the highest chance is 0.35, and the spread of a piece is
  // 0.7 + 0.6 * 0.5 = 1, so the typing time stays exact.
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

// The AI answers at 0 ms, yet "delivered" waits for the 1500 ms hold. Then come 4000 to "read",
// 1050 to the first dots, 1000 of typing and 250 to send, which makes 7800 for the first text.
it('shows every state once and in order, however quick the AI is', async () => {
  expect((await walked()).timeline).toEqual([
    '0 sent',
    '0 ask 1',
    '1500 delivered',
    '5500 read',
    '6550 dots',
    '7550 pause',
    '7800 no dots',
    '7800 text 0',
    '8650 dots',
    '13650 pause',
    '13900 no dots',
    '13900 text 1',
    '13900 no dots',
    '13900 finish reply',
  ]);
});

// The read pause drops to 1000 ms and the lead-in to 350. "hey" would take 40% of 1000 ms, but a
// piece lasts at least 600, so it shows at 2500 + 350 + 600 + 120 = 3570.
it('comes out faster while a newer text waits', async () => {
  const { timeline } = await walked({ hurry: () => true });
  expect(timeline.filter((line) => /read|text/.test(line))).toEqual([
    '2500 read',
    '3570 text 0',
    '6040 text 1',
  ]);
});

it('is half as likely to hesitate right after it has', () => {
  vi.mocked(Math.random).mockReturnValue(0.05);
  // A rushed text is typed in one piece, which clears the hesitation that an earlier test may have
  // left in the module.
  planTyping('', true);
  // With luck at 0.05, the first 61 letters pass both 0.35 and 0.07. The next chances are halved
  // to 0.175 and 0.035, so only one passes; 25 letters then fail at 0.035, and pass at 0.07 once
  // the halving is gone.
  expect([61, 61, 25, 25].map((length) => planTyping('x'.repeat(length), false).pieces)).toEqual([
    3, 2, 1, 2,
  ]);
});

it.each<[Answer | undefined, string[]]>([
  [{ status: 'unread', texts: [] }, ['finish unread']],
  [{ status: 'read', texts: ['unsent'] }, ['read', 'finish read']],
  [{ status: 'reply', texts: ['...'] }, ['read', 'finish reply']],
  [undefined, ['read', 'finish reply']],
])('ends early on %j', async (answer, ending) => {
  expect((await walked({ ask: async () => answer })).events).toEqual([
    'sent',
    'ask 1',
    'delivered',
    ...ending,
  ]);
});

// The strict comparison matters: a `thought` left as undefined would fail it, while the unknown
// field `feel` has to come through.
it("finishes with the caller's own answer, less what has no words", async () => {
  const finish = vi.fn();
  await walked({
    ask: async () => ({ status: 'call', texts: ['…', 'hi'], thought: '...', feel: 'shy' }),
    finish,
  });
  expect(finish.mock.calls).toStrictEqual([[{ status: 'call', texts: ['hi'], feel: 'shy' }]]);
});

describe('a burst', () => {
  it('makes one request of several texts, and takes none after that', async () => {
    const { handle, timeline } = walk({ quiet: 5000 });
    for (const ms of [3000, 4000]) {
      await pass(ms);
      expect(handle.absorb()).toBe(true);
    }
    // The last text joined at 7000, so the quiet spell ends at 12000. The hold after "sent" is
    // long over by then, and the answer counts as delivered at once.
    await pass(5000);
    expect(handle.absorb()).toBe(false);
    expect(timeline).toEqual([
      '0 sent',
      '1150 delivered',
      '3000 sent',
      '4150 delivered',
      '7000 sent',
      '8150 delivered',
      '12000 gathered',
      '12000 ask 1',
      '12000 delivered',
    ]);
  });

  // Each hold comes 4 s after the last, inside the 5 s quiet spell, so only the cap of 30 s can
  // close this burst.
  it('closes at its cap while the player keeps typing', async () => {
    const { handle, askedAt } = walk({ quiet: 5000 });
    for (let held = 0; held < 10; held++) await pass(4000).then(handle.hold);
    await vi.runAllTimersAsync();
    expect(askedAt).toEqual([30_000]);
  });
});

describe('a failed request', () => {
  const slow = [20, 60, 180];

  // Seven waits for a gateway time-out: the slow count grows on every second one and reaches 3 at
  // the sixth. The seventh leaves it there, and the eighth failure would make it 4, so the walk
  // gives up.
  it.each<[Partial<Failure>, boolean, number[], string]>([
    [{}, false, slow, 'failed, finish failed'],
    [{}, true, slow, 'finish unread'],
    [{ gateway: true }, false, Array(7).fill(3), 'failed, finish failed'],
    [{ throttled: true }, false, [3.5, 3.5, 3.5, 3.5, ...slow], 'failed, finish failed'],
    [{ throttled: true, perMinute: true }, false, [20, 20, 20, 20, ...slow], 'failed, finish failed'],
    [{ throttled: true }, true, [], 'finish unread'],
    [{ keyRefused: true, fatal: true }, false, [3, 15], 'failed, finish failed'],
    [{ keyRefused: true, fatal: true }, true, [], 'finish unread'],
    [{ guard: true }, false, [], 'failed, finish failed by the guard'],
    [{ kind: 'setup' }, false, [], 'finish setup'],
  ])('%j (optional: %s) is asked again after %j s', async (failure, optional, waits, ending) => {
    const { askedAt, events } = await walked({ ask: failing(failure), optional });
    expect(askedAt.slice(1).map((at, index) => (at - (askedAt[index] ?? 0)) / 1000)).toEqual(waits);
    expect(events.filter((event) => !event.startsWith('ask')).join(', ')).toBe(`sent, no dots, ${ending}`);
  });

  // The key is retried after 3 and 15 s, hence 18 s. A check that never answers adds its limit of
  // 6 s, and the failure's own words stay.
  it.each([
    ['answers', async () => 'Your membership ended.', 'Your membership ended.', 18_000],
    ['throws', throwing, 'Key refused.', 18_000],
    ['never answers', () => new Promise(() => {}), 'Key refused.', 24_000],
  ])('gives its words when the account check %s', async (_, check, words, at) => {
    vi.stubGlobal('HalcyraKeyWhy', check);
    const { timeline } = await walked({
      ask: failing({ keyRefused: true, fatal: true, why: 'Key refused.' }),
    });
    expect([failWhy(), timeline.at(-1)]).toEqual([words, `${at} finish failed`]);
  });
});

// A throw from `text` or `stage` does not disturb the walk, while one from the other three ends it
// as failed. An outright throw from `ask` is not retried, unlike a rejection.
describe('a hook that throws', () => {
  it.each<[keyof ExchangeHooks, string]>([
    ['text', 'finish reply'],
    ['stage', 'finish reply'],
    ['ask', 'finish failed'],
    ['hurry', 'finish failed'],
    ['superseded', 'finish failed'],
  ])('%s ends in %s, never before the caller has its handle', async (hook, ending) => {
    const { events, askedAt } = walk({ [hook]: throwing });
    expect(events).toEqual(['sent', 'ask 1']);
    await vi.runAllTimersAsync();
    expect([events.filter((event) => event.startsWith('finish')), askedAt]).toEqual([[ending], [0]]);
  });
});

describe.each<[string, Partial<ExchangeHooks>]>([
  [
    'a retry and a reply',
    { ask: (attempt) => sleep(700).then(attempt > 1 ? twoTexts : failing({ gateway: true })) },
  ],
  ['a refused key', { ask: failing({ keyRefused: true, fatal: true }) }],
])('on the way through a burst and %s', (_, scene) => {
  const hooks = { ...scene, quiet: 2000 };
  beforeEach(() => void vi.stubGlobal('HalcyraKeyWhy', () => sleep(1000).then(() => 'Too late.')));

  it('a cancel at any moment is the last thing heard', async () => {
    const whole = (await walked(hooks)).events;
    // Undisturbed, the reply finishes at 18800 ms and the refused key at 21000, so these steps
    // also cover a cancel after the end, which must add nothing.
    for (let ms = 0; ms <= 23_000; ms += 50) {
      const { handle, events } = walk(hooks);
      await pass(ms);
      const expected = events.length < whole.length ? [...events, 'cancelled'] : whole;
      handle.cancel();
      handle.cancel();
      expect(handle.absorb()).toBe(false);
      // The scene's own sleeps last 1000 ms at most, so a timer still pending after this would
      // belong to the exchange.
      await pass(1000);
      expect([events, vi.getTimerCount()]).toEqual([expected, 0]);
    }
  });

  it('so is a cancel from inside any hook', async () => {
    const whole = (await walked(hooks)).events;
    // Starts at 2 because "sent" is told before `run` has returned, when `handle` does not exist
    // yet. The last event is left out, since a cancel from within `finish` comes after the end.
    for (let count = 2; count < whole.length; count++) {
      const { handle, events } = walk(hooks, (heard) => heard === count && handle.cancel());
      await vi.runAllTimersAsync();
      expect(events).toEqual([...whole.slice(0, count), 'cancelled']);
    }
  });

  it('no text is shown after a newer one of the player, and it finishes once', async () => {
    // Stops short of 18800 ms, where the quicker scene finishes, so the newer text always finds
    // the exchange open.
    for (let ms = 0; ms < 19_000; ms += 250) {
      let newer = false;
      const { events } = walk({ ...hooks, superseded: () => newer });
      await pass(ms);
      newer = true;
      const heard = events.length;
      await vi.runAllTimersAsync();
      expect(events.slice(heard).filter((event) => /^(text|read|fail|finish)/.test(event))).toEqual([
        'finish superseded',
      ]);
    }
  });
});
