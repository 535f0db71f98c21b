/*
 * Checks how a raw game answer becomes a value or a list, and how the command wrapper turns each
 * kind of failure into a result and a log line. The tests put their own `wf.cli` in place of the
 * mod host and read what was logged from one shared spy, which is emptied after each test. The
 * function at the end is checked by the compiler alone.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { findList, unwrap } from './answer';
import { callAny, copyText } from './command';
import { log } from './log';

const warn = vi.spyOn(log, 'warn');
const gameAnswers = (cli: () => unknown) => vi.stubGlobal('wf', { cli });

afterEach(() => {
  vi.unstubAllGlobals();
  warn.mockClear();
});

// A `result` wins over `data` even when it is null. JSON has no escape for a single quote, so that
// backslash is dropped, while an escaped backslash stays. Text that cannot be parsed comes back
// unchanged, blank included.
it.each([
  [{ success: true, data: '{"result":{"hour":7}}' }, { hour: 7 }],
  [{ message: ' {"hour":7}' }, { hour: 7 }],
  [{ message: '[1]' }, { message: '[1]' }],
  [{ result: null, data: 1 }, null],
  [' [{"data":1}] ', [{ data: 1 }]],
  [String.raw`{"name":"O\'Neil \\'"}`, { name: "O'Neil \\'" }],
  [' {broken', ' {broken'],
])('unwraps %j', (answer, value) => expect(unwrap(answer)).toEqual(value));

// Null entries are not counted, and a refusal gives undefined, so it cannot pass for an empty
// list.
it.each([
  [[{ ref: 'a' }, null], 1],
  [{ matches: [{ ref: 'a' }] }, 1],
  ['2 found: [{"ref":"Mina\\\'s"},{"ref":"b"}]', 2],
  [{ success: true, message: 'found [{"ref":"a"},null]' }, 1],
  [{ success: false, message: '[Error] no window' }, undefined],
  [null, undefined],
])('finds the list in %j', (answer, count) => expect(findList(answer, 'matches')?.length).toBe(count));

describe('call', () => {
  const refusal = { success: false, message: 'no' };

  // The first word must match the one in the log line. Only a refusal comes back as the answer
  // itself; the other two give null.
  it.each([
    ['failed', async () => refusal, refusal],
    ['rejected', () => Promise.reject(new Error('no')), null],
    ['threw', () => JSON.parse('{'), null],
  ])('never rejects, and logs one line for a command that %s', async (how, cli, result) => {
    gameAnswers(cli);
    expect(await callAny('entity.possess')).toEqual(result);
    expect(warn.mock.calls).toMatchObject([['cli', `entity.possess ${how}`, { params: {} }]]);
  });

  it('logs the same refusal once in five minutes, and anew in a cleared log', async () => {
    vi.useFakeTimers();
    const refuse = async (message: string) => {
      gameAnswers(async () => ({ success: false, message }));
      await callAny('entity.get_possessed');
      vi.advanceTimersByTime(100_000);
    };
    // Calls are 100 seconds apart. "busy" is logged at 0, left out at 100 and logged again at 300
    // with one left out; "gone" has its own line at 200. The "busy" at 400 is left out, and the
    // one at 500 is logged only because the log was cleared.
    for (const message of ['busy', 'busy', 'gone', 'busy', 'busy']) await refuse(message);
    log.clear();
    await refuse('busy');
    vi.useRealTimers();
    expect(warn.mock.calls.map(([, , data]) => data)).toMatchObject([
      { reply: expect.stringContaining('busy') },
      { reply: expect.stringContaining('gone') },
      { reply: expect.stringContaining('busy'), left_out: 1 },
      { reply: expect.stringContaining('busy') },
    ]);
  });

  it('takes a setting that was never written as an ordinary answer', async () => {
    gameAnswers(() => Promise.reject(new Error('Key not found: x')));
    expect(await callAny('uimod.cfg_load')).toBeNull();
    expect(warn).not.toHaveBeenCalled();
  });
});

it('does not claim a copy that failed, and keeps its words out of the log', async () => {
  // Both answers must reject, but only the refusal leaves a log line. It shows 13, the length of
  // "private words".
  for (const answer of [{ _failed: true }, { success: false, data: { busy: true } }]) {
    gameAnswers(async () => answer);
    await expect(copyText({ text: 'private words' })).rejects.toThrow('not copied');
  }
  expect(warn.mock.calls).toMatchObject([['cli', 'clipboard.copy failed', { params: { text: 13 } }]]);
});

/** Never run: the type check is the test. */
void async function misuses(): Promise<unknown> {
  // An expected error that no longer occurs is itself a compile error, so loosening the command
  // types fails the type check.
  const { call } = await import('./command');
  // @ts-expect-error: no such command
  void call('entity.get_charactr_info', { entity_id: 1 });
  // @ts-expect-error: the id is a number
  void call('entity.get_character_info', { entity_id: '1' });
  // @ts-expect-error: the answer has no such field
  return (await call('entity.get_possessed'))?.id;
};
