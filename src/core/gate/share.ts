import type { Params } from '../host-env';
import type { Job } from './line';
import { steadyNow } from './time';

const GATE_SHARE_MOST = 400;

interface SharedRead {
  answer: Promise<unknown>;
  /** The job while it waits; null once it is answered. */
  job: Job | null;
  answeredAt: number;
}

const reads = new Map<string, SharedRead>();
let entered = 0;

export function forgetShared(): void {
  reads.clear();
  entered = 0;
}

/** Null for parameters that have no JSON text. */
export function shareKey(command: string, params: Params): string | null {
  try {
    return `${command}|${JSON.stringify(params)}`;
  } catch {
    return null;
  }
}

/** The same read, still on its way or answered less than `windowMs` ago. */
export function findShared(key: string, windowMs: number): SharedRead | null {
  const read = reads.get(key);
  return read && (read.job || steadyNow() - read.answeredAt < windowMs) ? read : null;
}

export function share(key: string, job: Job, answer: Promise<unknown>): void {
  if (entered >= GATE_SHARE_MOST) forgetShared();
  const read: SharedRead = { answer, job, answeredAt: 0 };
  reads.set(key, read);
  entered++;
  answer.then(
    () => Object.assign(read, { job: null, answeredAt: steadyNow() }),
    () => {
      if (reads.get(key) === read && reads.delete(key)) entered--;
    },
  );
}

/** No asker can change another's answer. */
export function privateCopy(answer: unknown): unknown {
  try {
    return typeof answer === 'object' ? JSON.parse(JSON.stringify(answer)) : answer;
  } catch {
    return answer;
  }
}
