import { host, type Params, saveHandedOver } from '../host-env';
import { log } from '../log';
import { forgetMissing, noteFailure, refusalFromMemory } from './failures';
import { GATE_INFLIGHT, type Job, leaveSave, moveUp, sendThrough, status, submit } from './line';
import { forgetJobNames, noMissing } from './missing-text';
import { front, frontOn, GATE_MAX_RATE } from './pace';
import { CLASS, changesNothing, classOf, shareWindow } from './rules';
import { findShared, forgetShared, privateCopy, share, shareKey } from './share';

const asking = { background: false, first: false };
let answeredWithoutSending = 0;

/** The flag holds only for what `work` asks before it returns. */
const askingAs =
  (flag: keyof typeof asking) =>
  <T>(work: () => T): T => {
    const before = asking[flag];
    asking[flag] = true;
    try {
      return work();
    } finally {
      asking[flag] = before;
    }
  };

const asBg = askingAs('background');

const readCareer = (entity_id: number) =>
  asBg(() => run('entity.reflect', { entity_id, component: 'Career' }));

function runOne(command: string, params: Params) {
  const sent = submit(command, params, classOf(command, params, { ...asking, frontWindow: frontOn() }));
  const answer = sent.answer.then((raw) => noMissing(raw, readCareer));
  answer.catch((failure) => noteFailure(command, params, failure));
  return { job: sent.job, answer };
}

/** A read that somebody now waits on must not stay where a timer left it. */
function hurry(job: Job): void {
  if (!asking.background) moveUp(job, asking.first ? CLASS.first : CLASS.ordinary);
}

function answerFor(command: string, params: Params): Promise<unknown> {
  const refusal = refusalFromMemory(command, params);
  if (refusal) {
    answeredWithoutSending++;
    return Promise.reject(refusal);
  }
  if (!changesNothing(command)) forgetShared();
  const windowMs = shareWindow(command, params);
  const key = windowMs ? shareKey(command, params) : null;
  if (!key) return runOne(command, params).answer;
  const shared = findShared(key, windowMs);
  if (shared) {
    answeredWithoutSending++;
    if (shared.job) hurry(shared.job);
    return shared.answer.then(privateCopy);
  }
  const { job, answer } = runOne(command, params);
  share(key, job, answer);
  return answer.then(privateCopy);
}

function run(command: string, params?: Params | null): Promise<unknown> {
  const answer = answerFor(command, params ?? {});
  // Many callers never look at the result.
  answer.catch(() => {});
  return answer;
}

/** Takes the game's executor's place, so that every command of the mod passes here, the brain's too. */
function install(): boolean {
  const commands = host.inzoi?.cli;
  if (typeof commands?.execute !== 'function' || commands.__hcGated) return false;
  const execute = commands.execute.bind(commands);
  if (!Reflect.set(commands, 'execute', run)) return false;
  sendThrough(execute);
  commands.__hcGated = true;
  return true;
}

/**
 * The one line in which every game command waits, published as `HalcyraGate`. The game refuses a mod
 * that asks too fast and now and then never answers, and many modules poll it without knowing of each other.
 */
export const gate = {
  install,
  run,
  status,
  /** A developer's tool, which no shipped build has. */
  testDrop: (_count: number): number => 0,
  front,
  frontOn,
  asBg,
  first: askingAs('first'),
  saved: (): number => answeredWithoutSending,
};

export function startGate(): void {
  const earlier = host._onStateLoaded;
  host._onStateLoaded = (state) => {
    saveHandedOver();
    forgetShared();
    forgetMissing();
    forgetJobNames();
    leaveSave(() => earlier?.(state));
  };
  if (install())
    log.info('gate', 'game commands go through the gate', {
      inflight: GATE_INFLIGHT,
      max_rate: GATE_MAX_RATE,
    });
}

declare module '../services' {
  interface Services {
    HalcyraGate: typeof gate;
  }
}
