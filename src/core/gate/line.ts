import { isRefusal } from '../answer';
import { host, type Params } from '../host-env';
import { log } from '../log';
import { inOutage, noteAnswered, noteAsked } from './outage';
import { calmer, currentRate, slower, takeTurn } from './pace';
import {
  answerWait,
  CLASS,
  changesNothing,
  failureText,
  type GateRefusal,
  isLimit,
  isOverLimit,
  type JobClass,
  outlivesSave,
  thingOf,
} from './rules';
import { steadyNow } from './time';

export const GATE_INFLIGHT = 4;
/** Slots beyond the usual four, so that the head of the line never waits behind slow reads. */
const SPARE_SLOTS: Partial<Record<JobClass, number>> = { [CLASS.first]: 2, [CLASS.front]: 1 };
const RESEND_TRIES = 4;
const HOLD_MOST_MS = 2000;
const SEND_TIMES_KEPT = 200;

type Executor = (command: string, params: Params) => unknown;

export interface Job {
  command: string;
  params: Params;
  class: JobClass;
  /** Its place within its class, kept through resends and holds. */
  seq: number;
  tries: number;
  thing: string;
  askedAt: number;
  outAt: number;
  /** The load and the saved data it was asked under. */
  load: number;
  saveState: unknown;
  resolve(answer: unknown): void;
  reject(failure: unknown): void;
}

const line = {
  execute: (() => {
    throw new Error('the game has no command executor');
  }) as Executor,
  jobs: [] as Job[],
  /** Writes that wait for an earlier write to the same thing. */
  parked: [] as Job[],
  outFor: new Map<string, Job>(),
  inflight: 0,
  seq: 0,
  load: 0,
};
const stats = { sent: 0, resent: 0, unanswered: 0, peak: 0, sendTimes: [] as number[] };
const timers: { pump?: ReturnType<typeof setTimeout>; park?: ReturnType<typeof setTimeout> } = {};

export function sendThrough(execute: Executor): void {
  line.execute = execute;
}

export function status() {
  const { sent, resent, unanswered, peak, sendTimes } = stats;
  const perSecond = sendTimes.filter((at) => steadyNow() - at < 1000).length;
  const { inflight, jobs } = line;
  return {
    rate: currentRate(),
    perSecond,
    queued: jobs.length,
    inflight,
    unanswered,
    sent,
    refused: resent,
    resent,
    peak,
  };
}

const isCurrent = (job: Job): boolean =>
  outlivesSave(job.command) || (job.load === line.load && job.saveState === host.wf?.state);

function freeThing(job: Job): void {
  if (line.outFor.get(job.thing) === job) line.outFor.delete(job.thing);
}

function fail(job: Job, failure: unknown): void {
  freeThing(job);
  job.reject(failure);
}

function refuseStale(job: Job): void {
  const refusal: GateRefusal = {
    code: 'SESSION_CHANGED',
    message: 'the game save changed before this command completed',
  };
  fail(job, refusal);
}

function enqueue(job: Job): void {
  if (!isCurrent(job)) return refuseStale(job);
  const behind = line.jobs.findIndex((other) => (other.class - job.class || other.seq - job.seq) > 0);
  line.jobs.splice(behind < 0 ? line.jobs.length : behind, 0, job);
  stats.peak = Math.max(stats.peak, line.jobs.length);
}

/** Gives a job a better class; one that waits in the line moves to its new place. */
function promote(job: Job, to: JobClass): void {
  if (job.class <= to) return;
  job.class = to;
  const at = line.jobs.indexOf(job);
  if (at < 0) return;
  line.jobs.splice(at, 1);
  enqueue(job);
}

export function moveUp(job: Job, to: JobClass): void {
  promote(job, to);
  pump();
}

export function submit(
  command: string,
  params: Params,
  jobClass: JobClass,
): { job: Job; answer: Promise<unknown> } {
  let settle: Pick<Job, 'resolve' | 'reject'> = { resolve() {}, reject() {} };
  const answer = new Promise((resolve, reject) => {
    settle = { resolve, reject };
  });
  const thing = thingOf(command, params);
  const askedUnder = { load: line.load, saveState: host.wf?.state };
  const job: Job = {
    command,
    params,
    class: jobClass,
    seq: ++line.seq,
    tries: 0,
    thing,
    askedAt: steadyNow(),
    outAt: 0,
    ...askedUnder,
    ...settle,
  };
  // An urgent write takes the earlier writes to its thing along: passing them would let an older value win.
  const earlier = thing ? [...line.jobs, ...line.parked, ...line.outFor.values()] : [];
  for (const other of earlier) if (other.thing === thing) promote(other, jobClass);
  enqueue(job);
  pump();
  return { job, answer };
}

function isHeld(job: Job): boolean {
  const out = line.outFor.get(job.thing);
  return out !== undefined && out !== job && out.load === line.load && steadyNow() - out.outAt < HOLD_MOST_MS;
}

function releaseParked(): void {
  const free = line.parked.filter((job) => !isHeld(job));
  line.parked = line.parked.filter((job) => !free.includes(job));
  for (const job of free) enqueue(job);
}

function pump(): void {
  clearTimeout(timers.pump);
  releaseParked();
  for (let head = line.jobs[0]; head; head = line.jobs[0]) {
    if (line.inflight >= GATE_INFLIGHT + (SPARE_SLOTS[head.class] ?? 0)) break;
    if (isHeld(head)) {
      line.parked.push(...line.jobs.splice(0, 1));
      continue;
    }
    const wait = takeTurn(head.class === CLASS.background);
    if (wait) {
      // An executor may ask for a command itself, and so have pumped within this pump.
      clearTimeout(timers.pump);
      timers.pump = setTimeout(pump, wait);
      break;
    }
    line.jobs.shift();
    send(head);
  }
  if (line.parked.length) timers.park ??= setTimeout(recheckParked, HOLD_MOST_MS / 4);
}

function recheckParked(): void {
  timers.park = undefined;
  pump();
}

function send(job: Job): void {
  if (!isCurrent(job)) return refuseStale(job);
  job.outAt = steadyNow();
  if (job.thing) line.outFor.set(job.thing, job);
  stats.sent++;
  if (stats.sendTimes.push(job.outAt) > SEND_TIMES_KEPT) stats.sendTimes.shift();
  line.inflight++;
  noteAsked();
  try {
    awaitAnswer(job, line.execute(job.command, job.params));
  } catch (thrown) {
    line.inflight--;
    fail(job, thrown);
  }
}

/** Whichever comes first ends the send: the answer, the failure, or the end of the wait. */
function awaitAnswer(job: Job, answer: unknown): void {
  let out = true;
  const end = (outcome: (job: Job, value: unknown) => void) => (value?: unknown) => {
    if (!out) return;
    out = false;
    clearTimeout(guard);
    line.inflight--;
    outcome(job, value);
    pump();
  };
  const guard = setTimeout(end(neverAnswered), answerWait(job.command));
  Promise.resolve(answer).then(end(answered), end(failed));
}

function answered(job: Job, answer: unknown): void {
  if (isOverLimit(answer)) {
    return failed(job, { code: 'RATE_LIMITED', message: failureText(answer) } satisfies GateRefusal);
  }
  calmer();
  if (!isRefusal(answer)) noteAnswered();
  if (!isCurrent(job)) return refuseStale(job);
  freeThing(job);
  job.resolve(answer);
}

function failed(job: Job, failure: unknown): void {
  if (!isCurrent(job)) return refuseStale(job);
  if (!isLimit(failure) || job.tries >= RESEND_TRIES) return fail(job, failure);
  // It stays the write that is out for its thing, so a newer one still waits for it.
  job.tries++;
  stats.resent++;
  slower(job.command, job.tries, line.jobs.length);
  enqueue(job);
}

const waitSeconds = (job: Job): number => answerWait(job.command) / 1000;

function refuseUnanswered(job: Job): void {
  const refusal: GateRefusal = {
    code: 'NO_ANSWER',
    message: `the game did not answer in ${waitSeconds(job)} s`,
  };
  fail(job, refusal);
}

function neverAnswered(job: Job): void {
  stats.unanswered++;
  const words = `the game never answered ${job.command}; its slot is free again`;
  log.warn('gate', words, { waited_s: waitSeconds(job), unanswered: stats.unanswered });
  refuseUnanswered(job);
}

const isOverdueRead = ({ command, askedAt }: Job): boolean =>
  changesNothing(command) && !outlivesSave(command) && steadyNow() - askedAt >= answerWait(command);

/**
 * While the game answers little or nothing, the urgent polls take every slot, and a read behind them would not
 * end for minutes, nor the reply that waits for it. Writes and the settings store keep their place, and so does
 * background work, which is meant to wait, until the game is away.
 */
export function giveUpOverdueReads(): void {
  const overdue = line.jobs.filter(
    (job) => isOverdueRead(job) && (inOutage() || job.class !== CLASS.background),
  );
  line.jobs = line.jobs.filter((job) => !overdue.includes(job));
  for (const job of overdue) refuseUnanswered(job);
}

/** Another save is loaded: what still waits of the old one is refused, now or when it comes back to the line. */
export function leaveSave(then: () => void): void {
  line.load++;
  for (const job of line.jobs.splice(0)) enqueue(job);
  try {
    then();
  } finally {
    pump();
  }
}
