import { expect, onTestFinished, vi } from 'vitest';

const FRAME_MS = 16;

/** What the mod host, the brain and the product put among the globals. */
const LEFT_BEHIND = /^(Halcyra|_onStateLoaded$|(wf|inzoi|engine)$)/;

export function clearGlobals(): void {
  // Until a window is closed, happy-dom keeps it, and with it every module that ran there.
  void Reflect.get(globalThis, 'closePage')?.();
  vi.unstubAllGlobals();
  for (const name of Object.keys(globalThis))
    if (LEFT_BEHIND.test(name)) Reflect.deleteProperty(globalThis, name);
}

/**
 * Kills whatever ran before, as closing a page does: its timers never fire and its globals are gone.
 * Modules that are imported from now on are new, so a test imports the product's with `await import()`.
 */
export function freshRealm(): void {
  const now = vi.isFakeTimers() ? Date.now() : undefined;
  vi.useRealTimers();
  clearGlobals();
  vi.resetModules();
  vi.useFakeTimers(now ? { now } : undefined);
  vi.stubGlobal('requestAnimationFrame', (draw: FrameRequestCallback) =>
    setTimeout(() => draw(performance.now()), FRAME_MS - (performance.now() % FRAME_MS)),
  );
  vi.stubGlobal('cancelAnimationFrame', clearTimeout);
  // A start at the top of a file lasts for all of its tests.
  if (!expect.getState().currentTestName) return;
  onTestFinished(() => {
    vi.useRealTimers();
    clearGlobals();
  });
}
