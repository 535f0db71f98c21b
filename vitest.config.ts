import { defineConfig } from 'vitest/config';

// Tests count time on fake clocks. These only end one that hangs, so a busy machine must never reach them.
const PATIENCE = { testTimeout: 240_000, hookTimeout: 240_000 };

// Tests run as the shipped full edition, whatever the shell says. A file chooses another mode with
// `vi.hoisted(() => vi.stubEnv('NIMBLA_SHIPPING', 'false'))`, a journey with `startGame({ mode })`.
const env = { NIMBLA_SHIPPING: 'true', NIMBLA_EDITION: 'full' };

export default defineConfig({
  test: {
    silent: 'passed-only',
    projects: [
      {
        test: {
          name: 'unit',
          // A start of the whole product loads some thousand modules, which a thread fetches faster than a process.
          pool: 'threads',
          include: ['{src,sandbox,tools,tests/support}/**/*.test.ts'],
          setupFiles: 'tests/support/same-luck.ts',
          fakeTimers: { now: new Date('2026-11-11T12:00:00Z') },
          env,
          ...PATIENCE,
        },
      },
      {
        test: {
          name: 'journeys',
          include: ['tests/**/*.test.ts'],
          exclude: ['tests/support/**'],
          env,
          ...PATIENCE,
        },
      },
    ],
  },
});
