import type { Later } from '../../../core/brain/later';

/** The answer of a brain read that may fail without harm: a throw, a rejection and no answer all give `fallback`. */
export async function orElse<T>(read: () => Later<T | null | undefined>, fallback: T): Promise<T> {
  try {
    return (await read()) ?? fallback;
  } catch {
    return fallback;
  }
}
