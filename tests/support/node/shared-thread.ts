/** Runs before each of the test files that share a thread, so that none finds what an earlier one left. */
import { afterAll, expect, vi } from 'vitest';
import { clearGlobals } from './realm';

const VITESTS_OWN = /^__vitest/i;
const before = new Set(Object.keys(globalThis));

vi.resetModules();
expect.setState({ currentTestName: undefined });

afterAll(() => {
  vi.restoreAllMocks().useRealTimers().unstubAllEnvs();
  clearGlobals();
  for (const name of Object.keys(globalThis))
    if (!before.has(name) && !VITESTS_OWN.test(name)) Reflect.deleteProperty(globalThis, name);
});
