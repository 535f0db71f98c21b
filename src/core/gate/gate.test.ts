/*
 * Runs the real gate against a pretend game on a fake clock, and checks which commands reach the
 * game, when, and what each asker gets back. `gateOn` installs a fresh gate over a recording
 * executor; a test then asks through `gate.run`, moves time with `pass`, and compares the record.
 * Nothing timed in the gate happens until a test moves the clock, so the order of asking and
 * passing time is part of each case.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Params } from '../host-env';
import { idWords } from './missing-text';
import { isOverLimit } from './rules';

type Game = (command: string, params: Params) => unknown;
/**
 * Stands for a command that the game leaves without an answer.
 */
const never = () => new Promise(() => {});
const delayed = (ms: number, answer: unknown = {}) =>
  new Promise((resolve) => setTimeout(resolve, ms, answer));
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/**
 * The globals must be stubbed before the import and `startGate`, which puts the gate in the place
 * of `execute`. The gate keeps the recording function as its way to the game, so `sent` holds what
 * really went out, resends included, and not what was asked.
 */
async function gateOn(game: Game) {
  const sent: { command: string; params: Params; at: number }[] = [];
  const execute: Game = (command, params) => {
    sent.push({ command, params, at: Date.now() });
    return game(command, params);
  };
  const wf = { state: {} };
  vi.stubGlobal('wf', wf);
  vi.stubGlobal('inzoi', { cli: { execute } });
  vi.stubGlobal('_onStateLoaded', undefined);
  const { gate, startGate } = await import('.');
  const { host } = await import('../host-env');
  startGate();
  // Acts as the game does at a load: a new state object, then the handler that `startGate` has put
  // in place.
  const loadSave = () => {
    wf.state = {};
    host._onStateLoaded?.(wf.state);
  };
  return { gate, sent, loadSave, commands: () => sent.map(({ command }) => command) };
}

// The line, the shared answers and the remembered ids live in module variables, so each test needs
// its modules loaded anew.
beforeEach(() => {
  vi.resetModules();
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

describe('the line', () => {
  it("goes on at its own pace when the computer's clock is set back", async () => {
    const { gate, commands } = await gateOn(async () => ({}));
    gate.front(300);
    void gate.run('ui.click', {});
    // An hour back. Waits measured by this clock would last an hour longer, and the one second
    // passed below would not be enough for the three commands.
    vi.setSystemTime(Date.now() - 3_600_000);
    void gate.run('toast.show', {});
    void gate.asBg(() => gate.run('contacts.get_all', {}));
    await pass(1000);
    expect(commands()).toEqual(['ui.click', 'toast.show', 'contacts.get_all']);
  });

  it('settles a thousand commands in class order, none lost and none carried out twice', async () => {
    const refusedOnce = new Set<unknown>();
    const carriedOut: number[] = [];
    let out = 0;
    let mostOut = 0;
    const { gate, sent } = await gateOn(async (_, { n }) => {
      // Leaves before the count below, so `mostOut` covers the answered commands alone.
      if (Number(n) % 97 === 5) return never();
      mostOut = Math.max(mostOut, ++out);
      // Answers come back out of order: n = 1 takes 37 ms, while n = 11 takes 407 % 400 = 7 ms.
      await delayed((Number(n) * 37) % 400);
      out--;
      if (Number(n) % 41 === 7) throw new Error('no');
      // A refusal comes once for each such n and in both shapes the game may use: 3 is odd and
      // throws, 56 is even and gets an answer with `success: false`. Both must be sent again
      // without the asker noticing.
      if (Number(n) % 53 === 3 && !refusedOnce.has(n)) {
        refusedOnce.add(n);
        if (Number(n) % 2) throw new Error('요청 제한');
        return { success: false, message: 'Rate limit' };
      }
      carriedOut.push(Number(n));
      return { n };
    });
    const askers = [
      (n: number) => gate.first(() => gate.run('test.first', { n })),
      (n: number) => gate.run('ui.find', { n }),
      (n: number) => gate.run('test.ordinary', { n }),
      (n: number) => gate.asBg(() => gate.run('test.background', { n })),
    ];
    const all = Array.from({ length: 1000 }, (_, n) => n);
    // `allSettled` takes hold of every answer before time moves, so the planned failures do not
    // end the test.
    const results = Promise.allSettled(all.map((n) => askers[n % 4]?.(n)));
    await vi.runAllTimersAsync();

    const outcomes = (await results).map((r) =>
      r.status === 'fulfilled' ? r.value : (r.reason.code ?? r.reason.message),
    );
    expect(outcomes).toEqual(all.map((n) => (n % 97 === 5 ? 'NO_ANSWER' : n % 41 === 7 ? 'no' : { n })));
    // A set keeps the place of the first sending, so resends do not disturb the order. Sorting by
    // n % 4 and then by n gives 0, 4, 8 and so on, then 1, 5, 9: class first, and order of asking
    // within a class.
    expect([...new Set(sent.map(({ params }) => params.n))]).toEqual(
      [...all].sort((a, b) => (a % 4) - (b % 4) || a - b),
    );
    expect(new Set(carriedOut).size).toBe(carriedOut.length);
    // One more sending for each refusal and none for the unanswered: a command without an answer
    // may still have been carried out.
    expect(sent).toHaveLength(1000 + refusedOnce.size);
    expect(mostOut).toBeLessThanOrEqual(6);
    expect(gate.status()).toMatchObject({ queued: 0, inflight: 0 });
  });

  it('keeps spare slots for the front classes, and frees a slot that is never answered', async () => {
    const { gate, commands } = await gateOn(never);
    for (let n = 0; n < 5; n++) gate.run('test.slow', { n });
    await pass(1000);
    gate.run('ui.find');
    gate.run('ui.click');
    await pass(1000);
    gate.first(() => gate.run('test.first'));
    await pass(1000);
    // Four slow commands hold all that ordinary ones may take, and the fifth waits. `ui.find` gets
    // the fifth slot, `ui.click` finds no more room for its class, and the sixth is left for
    // `test.first`.
    expect(commands().slice(4)).toEqual(['ui.find', 'test.first']);
    await pass(20_000);
    // Once the unanswered commands have timed out, `ui.click` goes ahead of the slow command that
    // was asked before it.
    expect(commands().slice(6)).toEqual(['ui.click', 'test.slow']);
  });

  it('holds background work while the front window is open', async () => {
    const { gate, commands } = await gateOn(() => ({}));
    gate.front(4000);
    gate.asBg(() => gate.run('test.timer'));
    await pass(3900);
    expect(commands()).toEqual([]);
    await pass(200);
    expect(commands()).toEqual(['test.timer']);
  });

  it('gives up a read that the polls keep waiting, but no background read and nothing that the player changes', async () => {
    const { gate } = await gateOn(() => delayed(1500));
    // Imported after `gateOn` and without a reset between, so it works on the same gate.
    const { watchGame } = await import('../../game/session/game-watch');
    const [refused, refusedInBackground, refusedChange] = [vi.fn(), vi.fn(), vi.fn()];
    const ask = () => gate.run('contacts.get_all');
    const change = () => gate.run('relationships.set_value_between');
    for (let second = 0; second < 25; second++) {
      for (let n = 0; n < 5; n++) void gate.run('ui.find', { n });
      if (second === 1) {
        ask().catch(refused);
        // The change stands between the two reads on purpose: it drops shared answers, so the
        // background read gets its own place in the line and not the first one's fate.
        change().catch(refusedChange);
        gate.asBg(ask).catch(refusedInBackground);
      }
      await pass(1000);
      watchGame();
    }
    expect(refused).toHaveBeenCalledWith(expect.objectContaining({ code: 'NO_ANSWER' }));
    expect(refusedInBackground).not.toHaveBeenCalled();
    expect(refusedChange).not.toHaveBeenCalled();
  });

  it('resends four times at a halved rate, gives up on the fifth refusal, and recovers', async () => {
    let busy = true;
    const { gate, sent } = await gateOn(() => (busy ? { success: false, message: 'rate-limit hit' } : {}));
    const answer = gate.run('test.read');
    // The answer fails during this wait, before `expect` looks at it. `run` has put its own catch
    // on it, so that does not count as an unhandled rejection.
    await pass(3000);
    await expect(answer).rejects.toEqual({ code: 'RATE_LIMITED', message: 'rate-limit hit' });
    // The waits between sendings grow by 250 ms each time: 250, 500, 750, 1000.
    expect(sent.map(({ at }) => at - (sent[0]?.at ?? 0))).toEqual([0, 250, 750, 1500, 2500]);
    expect(gate.status().rate).toBe(4);
    busy = false;
    await pass(5000);
    await gate.run('test.read');
    expect(gate.status().rate).toBe(6);
  });

  // The words alone do not decide. An answer that reports success may carry them as its value, and
  // the last text, 280 characters long, is too long to be a refusal.
  it.each([
    ['요청 제한', true],
    ['{"success":false,"message":"rate limit"}', true],
    ['{"success":true,"value":"rate limit"}', false],
    [`rate limit${' and more'.repeat(30)}`, false],
  ])('takes the text "%s" for a refusal: %s', (text, refuses) => {
    expect(isOverLimit(text)).toBe(refuses);
  });

  it("refuses the old save's commands at a load, but still stores settings", async () => {
    const { gate, loadSave, commands } = await gateOn(() => delayed(1000));
    const results = Promise.allSettled([
      gate.run('test.out'),
      gate.run('test.queued'),
      gate.run('uimod.cfg_save'),
    ]);
    // No time has passed, so just `test.out` has been sent. Its answer is still refused, since it
    // belongs to the old save; `test.queued` is never sent at all.
    loadSave();
    await pass(2000);
    const stale = { reason: { code: 'SESSION_CHANGED' } };
    expect(await results).toMatchObject([stale, stale, { status: 'fulfilled' }]);
    expect(commands()).toEqual(['test.out', 'uimod.cfg_save']);
  });
});

describe('writes to the same thing', () => {
  const setting = (key: string, value: string) => ({ mod_id: 'm', section: 's', key, value });

  it('wait for the earlier one, two seconds at most; other keys do not', async () => {
    const { gate, sent } = await gateOn(never);
    // Each string is taken apart into its two characters, so "a1" writes the value "a1" under the
    // key "a". The first two share a key, the third does not.
    for (const [key, value] of ['a1', 'a2', 'b1'])
      gate.run('uimod.cfg_save', setting(`${key}`, `${key}${value}`));
    await pass(1900);
    expect(sent.map(({ params }) => params.value)).toEqual(['a1', 'b1']);
    await pass(700);
    expect(sent.map(({ params }) => params.value)).toEqual(['a1', 'b1', 'a2']);
  });

  it('stay in order when the newer one is more urgent', async () => {
    const { gate, sent } = await gateOn(() => ({}));
    // Takes the first turn, so that the old write is still waiting when the front window opens and
    // holds background work.
    gate.run('test.ahead');
    gate.asBg(() => gate.run('uimod.cfg_save', setting('a', 'old')));
    gate.front(1000);
    gate.run('uimod.cfg_save', setting('a', 'new'));
    await pass(3000);
    expect(sent.slice(1).map(({ params }) => params.value)).toEqual(['old', 'new']);
  });
});

describe('answers without a command', () => {
  it('shares a read within its window, a copy each, until something changes the game', async () => {
    const { gate, commands } = await gateOn(() => ({ list: [] }));
    const read = async (then: number) => {
      const answer = gate.run('relationships.list', { owner_id: 1 });
      await pass(then);
      return answer;
    };
    const [first, second] = [await read(1000), await read(1500)];
    expect(second).toEqual(first);
    expect(second).not.toBe(first);
    expect(commands()).toHaveLength(1);
    // Asked at 2500 ms, when the first answer is too old to share, so it is sent. The read after
    // the toast is sent too, though the last answer is then just 100 ms old.
    await read(100);
    gate.run('toast.show');
    await read(200);
    expect(commands()).toEqual([
      'relationships.list',
      'relationships.list',
      'toast.show',
      'relationships.list',
    ]);
  });

  it('moves a background read up when somebody waits on it', async () => {
    const { gate, commands } = await gateOn(() => ({}));
    gate.front(10_000);
    gate.asBg(() => [gate.run('test.timer'), gate.run('ui.get_blocking')]);
    // The clock does not move here, so the answer can come only if the waiting read leaves the
    // background at once. Both askers share that one command, and `test.timer` stays held.
    await gate.run('ui.get_blocking');
    expect(commands()).toEqual(['ui.get_blocking']);
  });

  it('believes "not found" for five minutes, about that id only', async () => {
    const { gate, sent } = await gateOn((_, { target_id }) =>
      target_id === 9 ? Promise.reject(new Error('Not found: 9')) : {},
    );
    const ask = async (target_id: number) => {
      const answer = gate
        .run('test.get_tie', { owner_id: 1, target_id })
        .catch((failure) => failure.code ?? 'game');
      await pass(100);
      return answer;
    };
    // The game's error has no code and becomes "game"; the second refusal comes from memory.
    // Asking about 2 still goes out, although owner 1 was also named in the failed read, because
    // the note is kept under the 9 in the message.
    expect([await ask(9), await ask(9), await ask(2)]).toEqual(['game', 'CLI_FAILED', {}]);
    await pass(300_000);
    expect(await ask(9)).toBe('game');
    expect(sent).toHaveLength(3);
  });
});

describe('texts the game could not give', () => {
  it('blanks the marker and names the job from its id from the next answer on', async () => {
    const marker = '<MISSING STRING TABLE ENTRY>';
    const { gate } = await gateOn((command) =>
      command === 'entity.reflect'
        ? { success: true, data: { careerSlots: { a: {}, b: { JobDtId: 'TVHost_A' } } } }
        : { people: [{ entity_id: 7, job_name: marker }], words: [marker] },
    );
    // The first answer does not wait for the career to be read. It carries a blank name with a
    // note in `_notext`, while the bare string in `words` is blanked without one.
    const blanked = { entity_id: 7, job_name: '', _notext: { job_name: 1 } };
    expect(await gate.run('contacts.get_all')).toEqual({ people: [blanked], words: [''] });
    await pass(1000);
    expect(await gate.run('contacts.get_all')).toMatchObject({
      people: [{ ...blanked, job_name: 'TV Host', job_named_from_id: true }],
    });
  });

  // The ending goes, and so does a leading part in capitals; the rest is split where a new word
  // begins.
  it.each([
    ['CityPoliceStation_Company', 'City Police Station'],
    ['ABCD_FilmDirector_B', 'Film Director'],
  ])('reads %s as words', (id, words) => expect(idWords(id)).toBe(words));
});
