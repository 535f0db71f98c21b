import { readdirSync, readFileSync } from 'node:fs';
import { normalizePath } from 'vite';
import { defineConfig } from 'vitest/config';

// Tests count time on fake clocks. These only end one that hangs, so a busy machine must never reach them.
const PATIENCE = { testTimeout: 240_000, hookTimeout: 240_000 };

// Tests run as the shipped full edition, whatever the shell says. A file chooses another mode with
// `vi.hoisted(() => vi.stubEnv('NIMBLA_SHIPPING', 'false'))`, a journey with `startGame({ mode })`.
const env = { NIMBLA_SHIPPING: 'true', NIMBLA_EDITION: 'full' };

const IN_NODE = {
  // A start of the whole product loads some thousand modules, which a thread fetches faster than a process.
  pool: 'threads',
  fakeTimers: { now: new Date('2026-11-11T12:00:00Z') },
  env,
  ...PATIENCE,
};
const IN_A_BROWSER = {
  // The product runs in the browser, so these files have nothing to keep from each other.
  isolate: false,
  setupFiles: 'tests/support/one-browser.ts',
  expect: { poll: { timeout: 60_000 } },
  ...PATIENCE,
};
const WIRING = 'tests/wiring.test.ts';
const SAME_LUCK = 'tests/support/same-luck.ts';

const STARTS_A_HOST = /support\/(node|texting|dm-scene|call-scene)\b/;
const NEEDS_OWN_THREAD = /vi\.mock\(|@vitest-environment/;

// Fetching and compiling the product costs ten times what one more start does, so these files share threads.
const hostTests = ['src', 'sandbox']
  .flatMap((top) => readdirSync(top, { recursive: true }).map((file) => normalizePath(`${top}/${file}`)))
  .filter((file) => {
    const text = file.endsWith('.test.ts') ? readFileSync(file, 'utf8') : '';
    return STARTS_A_HOST.test(text) && !NEEDS_OWN_THREAD.test(text);
  });

export default defineConfig({
  test: {
    silent: 'passed-only',
    // The usual one fewer would leave half of a small machine idle.
    maxWorkers: '100%',
    projects: [
      {
        test: {
          name: 'unit',
          include: ['{src,sandbox,tools,tests/support}/**/*.test.ts', WIRING],
          exclude: hostTests,
          setupFiles: SAME_LUCK,
          ...IN_NODE,
        },
      },
      {
        test: {
          name: 'unit with a host',
          include: hostTests,
          isolate: false,
          setupFiles: [SAME_LUCK, 'tests/support/node/shared-thread.ts'],
          ...IN_NODE,
        },
      },
      {
        test: {
          name: 'journeys',
          include: ['tests/**/*.test.ts'],
          exclude: ['tests/support/**', WIRING],
          env,
          ...IN_A_BROWSER,
        },
      },
      {
        test: {
          // The same stories, while whatever stands around the product does only what is promised of it.
          name: 'journeys among literal surroundings',
          include: ['tests/{evening,pairing,talk}.test.ts'],
          env: { ...env, NIMBLA_LITERAL: 'true' },
          ...IN_A_BROWSER,
        },
      },
    ],
  },
});
