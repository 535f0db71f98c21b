import { errorText } from './basics/text';
import type { Later } from './brain/later';
import { door } from './door';
import { gameLoadSeq } from './host-env';
import { log } from './log';

/**
 * Remembers what a read was asked for (the played Zoi, the load, a token). The function it gives says
 * whether all of that still holds, so that a late answer can be dropped.
 */
export function fresh(askedFor: () => readonly unknown[]): () => boolean {
  const then = askedFor();
  return () => askedFor().every((now, i) => now === then[i]);
}

/** True for as long as no other save has been loaded. */
export const sameLoad = (): (() => boolean) => fresh(() => [gameLoadSeq()]);

/** True for as long as a change would still reach the same Zoi of the same save. */
export function samePlayed(): () => boolean {
  const played = door.people.played();
  return () => played !== '' && door.people.played() === played;
}

export const sleep = (ms: number): Promise<void> => new Promise((wake) => setTimeout(wake, ms));

/** The work's result, or `fallback` when it fails or takes longer than `ms`. The work itself goes on. */
export function within<T>(ms: number, work: Promise<T>, fallback: T): Promise<T> {
  return new Promise((settle) => {
    const timer = setTimeout(settle, ms, fallback);
    work.then(settle, () => settle(fallback)).finally(() => clearTimeout(timer));
  });
}

/** The answer of a read that may fail without harm: a throw, a rejection and no answer all give `fallback`. */
export async function orElse<T>(read: () => Later<T | null | undefined>, fallback: T): Promise<T> {
  try {
    return (await read()) ?? fallback;
  } catch {
    return fallback;
  }
}

/** Runs somebody else's hook: a throw, or a rejection of what it returns, is logged and goes no further. */
export function guarded<T>(source: string, name: string, hook: () => T): T | undefined {
  const report = (error: unknown) => log.error(source, `${name} failed`, { error: errorText(error) });
  try {
    const result = hook();
    if (result instanceof Promise) result.catch(report);
    return result;
  } catch (error) {
    report(error);
    return undefined;
  }
}
