import type { Page } from 'playwright-core';

/** Only ends a wait that hangs, so a busy machine must never reach it. */
export const WAIT_MS = 60_000;
export const POLL = { polling: 25 };

/** The functions of the object at `path` in the page, each called there. */
export const leversIn = (page: Page, path: string): unknown =>
  new Proxy(
    {},
    {
      get: (_, name) =>
        name === 'then'
          ? undefined
          : (...args: unknown[]) =>
              page.evaluate(
                ([steps, lever, values]) =>
                  Reflect.get(
                    steps.reduce<object>((at, step) => Reflect.get(at, step), globalThis),
                    lever,
                  )(...values),
                [path.split('.'), String(name), args] as const,
              ),
    },
  );

/** tsx wraps named functions in a helper of its own, which must exist wherever they are sent. */
export const TSX_HELPER = 'globalThis.__name = (named) => named';
