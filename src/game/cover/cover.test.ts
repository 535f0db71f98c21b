// @vitest-environment happy-dom
import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { mouse, pass } from '../../../tests/support/node';
import { startPanel } from '../../../tests/support/panel';
import { $, isHidden } from '../../core/basics/dom';
import type { BootBrain, BootStep } from '../../core/brain/mod/boot';
import { publish } from '../../core/services';
import { view } from '../../core/view';
import { bootGoing, bootStep } from '../boot-steps';
import { bootCheck, bootRestart, installCover } from '.';

/**
 * A registry held in memory. Steps are keyed by kind, so a later write replaces the state of its
 * row.
 */
function fakeRegistry(): BootBrain {
  const steps = new Map<string, BootStep>();
  let since = 0;
  let changed = () => {};
  const write = (state: string) => (kind: string) => {
    // Only the first write after a restart sets the time, and the cover's age counts from it.
    since ||= Date.now();
    steps.set(kind, { kind, state });
    changed();
  };
  return {
    begin: write('going'),
    done: write('done'),
    skipped: write('skipped'),
    kept: write('kept'),
    going: (kind) => steps.get(kind)?.state === 'going',
    steps: () => [...steps.values()],
    since: () => since,
    // An empty list counts as finished too.
    finished: () => [...steps.values()].every(({ state }) => state !== 'going'),
    restart() {
      steps.clear();
      since = 0;
    },
    onChange(handler) {
      changed = handler;
    },
    draw() {},
  };
}

const registry = fakeRegistry();
const covered = () => !isHidden($('boot'));

async function tap(): Promise<void> {
  mouse($('boot'), 'mousedown');
  mouse(document, 'mouseup');
  await pass(600);
}

beforeAll(() => {
  // The registry must be published first, because installCover hangs its change handler on the one
  // it finds.
  publish('HalcyraBoot', registry);
  startPanel({}, installCover);
  view.appReady = true;
});

/** Every case is the start after a save load, with the panel opened straight away. */
beforeEach(() => {
  view.panelOpen = false;
  // bootRestart does nothing while the panel is open or a start is still going, so the panel is
  // closed and each row ended before the call.
  for (const { kind } of registry.steps()) registry.done(kind);
  bootRestart();
  Object.assign(view, { mode: 'panel', panelOpen: true });
});

it('is never drawn on a quick start', async () => {
  await pass(900);
  // At 900 ms this is still within the first second, so the start ends without a cover.
  bootStep('done', 'zoi');
  await pass(200);
  expect([covered(), view.coverReload]).toEqual([false, false]);
});

it('comes up with the panel, and goes when the last row is written off', async () => {
  view.mode = 'tile';
  await pass(5000);
  expect([covered(), view.coverReload]).toEqual([false, true]);
  view.mode = 'panel';
  bootCheck();
  expect([covered(), $('boot-name').textContent]).toEqual([true, 'NIMBLA']);
  // Together with the 5 s before, this passes the 8 s cap on the zoi row.
  await pass(3500);
  expect([covered(), bootGoing('zoi')]).toEqual([false, false]);
});

it('stays up when one row ends just before the next begins', async () => {
  await pass(2000);
  // The list looks finished between these two writes, but the check they cause runs only after
  // both.
  bootStep('done', 'zoi');
  bootStep('begin', 'contacts', 'Reading your contacts');
  await pass(1000);
  expect(covered()).toBe(true);
});

it('opens by hand only on a long wait', async () => {
  registry.begin('keys', 'Putting the keys back');
  await pass(3000);
  await tap();
  expect(covered()).toBe(true);
  // With the 3 s and the tap's 600 ms this makes 9 s, past the 8 s from which a tap opens the
  // cover. The keys row has no cap here and keeps the cover waiting.
  await pass(5400);
  expect($('boot-hint').className).not.toContain('unlit');
  await tap();
  expect(covered()).toBe(false);
});

it('outlasts a registry that cannot draw, and gives up after 30 s', async () => {
  // Parsing this throws, so each drawing of the rows fails.
  vi.spyOn(registry, 'draw').mockImplementation(() => JSON.parse('{'));
  registry.begin('keys', 'Putting the keys back');
  await pass(29_000);
  expect(covered()).toBe(true);
  await pass(2500);
  expect(covered()).toBe(false);
});
