import { vi } from 'vitest';

const GLANCE_MS = 10;
const PATIENCE_MS = 60_000;

/** Moves the fake clock, and with it the game, the brain, the AI service and the product. */
export const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/** Lets time pass until `reached` gives something true. After a minute the test fails. */
export async function until(reached: () => unknown, patienceMs = PATIENCE_MS): Promise<void> {
  for (let ms = 0; !reached(); ms += GLANCE_MS) {
    if (ms > patienceMs) throw new Error(`never reached: ${reached}`);
    await pass(GLANCE_MS);
  }
}

/** An answer that takes `ms` to come. */
export const slowly = <T>(ms: number, answer: T): Promise<T> =>
  new Promise((arrive) => setTimeout(arrive, ms, answer));

/** Lets time pass until the product has answered, and gives that answer. */
export async function settled<T>(answer: T | Promise<T>): Promise<T> {
  let done = false;
  const end = () => {
    done = true;
  };
  Promise.resolve(answer).then(end, end);
  await until(() => done);
  return answer;
}
