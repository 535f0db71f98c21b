import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { withHead } from './head';

type Read = (key: string, stored: () => Promise<unknown>) => Promise<unknown>;
let files: Record<string, string>;
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/** A new page on the same settings store. */
async function startPage(read: Read = (_, stored) => stored()) {
  vi.resetModules();
  vi.clearAllTimers();
  const cli = async (command: string, { key, value }: { key: string; value: string }) => {
    if (command === 'uimod.cfg_save') return Object.assign(files, { [key]: value });
    const now = files[key];
    return read(key, async () =>
      now === undefined ? Promise.reject(new Error('Key not found')) : { data: { value: now } },
    );
  };
  vi.stubGlobal('wf', { MOD_ID: 'mod', cli });
  const { log } = await import('.');
  void (await import('./load')).loadOldFiles();
  await pass(0);
  return log;
}

beforeEach(() => {
  files = {};
  vi.useFakeTimers({ now: new Date('2026-11-11T09:14:03.512Z') });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('counts repeats across chatter, which never reaches the files', async () => {
  const log = await startPage();
  log.setClock(() => 'Tuesday 21:15');
  for (let i = 0; i < 40; i++) {
    log.info('dm', 'same', null);
    log.debug('input', 'press');
  }
  log.warn('dm', 'other', { key: 'plain' });
  await pass(1000);
  expect(files.debug_log?.split('\n').slice(-3)).toEqual([
    '2026-11-11 09:14:03.512 [game Tuesday 21:15] INFO dm: same | null',
    '    (previous line repeated 39 more times)',
    '2026-11-11 09:14:03.512 [game Tuesday 21:15] WARN dm: other | {"key":"***"}',
  ]);
  expect(files.debug_log).not.toMatch(/press|WARN log/);
});

it('survives a reload under one head, and rolls older sessions out first', async () => {
  const fill = (log: Awaited<ReturnType<typeof startPage>>, name: string) => {
    for (let i = 0; i < 300; i++) log.info('test', `${name} ${i} ${'.'.repeat(40)}`);
    log.flush();
  };
  fill(await startPage(), 'first');
  const log = await startPage();
  fill(log, 'second');
  expect(files.debug_log?.match(/^Nimbla version|^========/gm)).toEqual(['Nimbla version', '========']);
  expect(files.debug_log).toMatch(/second 0 .*second 299/s);
  expect(files.debug_log_prev).toContain('first 0 ');
  expect(log.text().match(/ test: /g)).toHaveLength(600);
});

it('never writes over a file it could not read, until it gives up; a late answer is kept in front', async () => {
  files = { debug_log: 'old current', debug_log_prev: 'old previous' };
  const log = await startPage((_, stored) => new Promise((answer) => setTimeout(answer, 230_000, stored())));
  log.error('test', 'this session');
  await pass(224_000);
  expect(files.debug_log).toBe('old current');
  await pass(3000);
  expect(files.debug_log).toMatch(/a fresh file.*this session.*could not be read in 8 tries/s);
  expect(files.debug_log_prev).toBe('old previous');
  await pass(300_000);
  expect(files.debug_log_prev).toMatch(/\n\nold previous\nold current$/);
});

it('leaves an unread previous file alone', async () => {
  files = { debug_log: `${'old line\n'.repeat(6000)}`, debug_log_prev: 'old previous' };
  const log = await startPage((key, stored) =>
    key === 'debug_log' ? stored() : Promise.resolve({ success: false }),
  );
  log.flush();
  expect(files.debug_log_prev).toBe('old previous');
  expect(log.text()).toContain('it is left alone this session');
});

it('writes the previous file again after the game has refused it', async () => {
  const log = await startPage();
  const { cli, ...game } = (globalThis as unknown as { wf: Record<string, (...asked: unknown[]) => unknown> })
    .wf;
  const refuseOnce = vi.fn(cli).mockResolvedValueOnce({ success: false });
  vi.stubGlobal('wf', { ...game, cli: refuseOnce });
  for (let i = 0; i < 600; i++) log.info('test', `line ${i} ${'.'.repeat(40)}`);
  log.flush();
  await pass(0);
  expect(files.debug_log_prev).toBeUndefined();
  log.flush();
  expect(files.debug_log_prev).toContain('line 0 ');
});

it('shortens the copy to whole lines, with the older warnings in front', async () => {
  const log = await startPage();
  log.warn('test', 'early trouble');
  for (let i = 0; i < 100; i++) log.info('test', `line ${i}`);
  expect(log.text(200)).toMatch(
    /\n\n\(older warnings and errors:\)\n2026.* early trouble\n\n\(older lines left out.*\)\n(2026.* line 9\d\n?)+$/,
  );
});

it('ignores an old file that comes after the player cleared the log', async () => {
  files = { debug_log: 'old current' };
  const log = await startPage(
    (_, stored) =>
      new Promise((answer) =>
        setTimeout(
          answer,
          3000,
          stored().catch(() => ({})),
        ),
      ),
  );
  log.clear();
  await pass(10_000);
  expect(Object.values(files).join()).not.toContain('old current');
});

it.each([
  ['2026-11-11', '2026-11-11', 'Covers Nov. 11th, 2026'],
  ['2026-03-02', '2026-09-23', 'Covers March 2nd to Sept. 23rd, 2026'],
  ['2025-12-31', '2026-01-01', 'Covers Dec. 31st, 2025 to Jan. 1st, 2026'],
])('says which days it covers: %s to %s', (first, last, covers) => {
  const localNoon = (day: string) => new Date(`${day}T12:00`).toISOString().replace('T', ' ');
  expect(withHead(`${localNoon(first)} a\n${localNoon(last)} b`).split('\n')[2]).toBe(covers);
});
