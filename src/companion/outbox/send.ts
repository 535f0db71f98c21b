import { gameWasAway, link } from '../link';
import type { ArgsOf, OpName } from '../link/protocol/ops';
import { samePhone } from '../replica/compare';
import { replica } from '../replica/record';
import type { Applying } from '../replica/steps';
import { ask, originNow, redraw, zoiChanged } from './ask';
import { noteOthers, settle } from './bubbles';
import { argsOf, sameText } from './card-edits';
import { notDone } from './not-done';
import { dequeue, enqueue, isEarly, isWaitedFor, outbox, storeOutbox, wait, waiting } from './queue';
import { type Entry, isReady, isText, isUnsaid, sameZoi, type TextEntry, turnsStrict } from './rules';
import { failureWords, keptChangeWords, timedOut } from './words';

type Outcome = 'gone' | 'game away' | 'another Zoi';

/** Something came in during a pass that it may have missed, so one more follows it. */
const passes = { again: false };

/** Requests arrive in order, so the game has had the earlier changes too, and again they would undo this one. */
const undoes = (other: Entry, answered: Entry): boolean =>
  !isText(other) && other.at < answered.at && (!other.waits || sameText(other, answered));

function leave(entry: Entry, failure: unknown): void {
  const gone = failure === null ? outbox.entries.filter((other) => undoes(other, entry)) : [];
  if (isText(entry)) settle(entry, failure === null ? 'sent' : 'failed');
  else {
    gone.push(entry);
    if (failure !== null && !isUnsaid(entry))
      notDone(entry.waits ? keptChangeWords(failure) : failureWords(failure));
  }
  dequeue(...gone);
}

function stay(entry: Entry, outcome: Outcome): void {
  wait(entry);
  if (outcome === 'another Zoi' && turnsStrict(entry, originNow(), replica.caps?.memAnyZoi))
    entry.strict = true;
  outbox.retry = true;
  storeOutbox();
}

/**
 * Only a game that is away is worth waiting out. After a time-out it may have acted: a text can go again, for a
 * snapshot shows first whether it has arrived, but an edit would put an old value back over a newer one.
 */
function outcomeOf(entry: Entry, failure: unknown): Outcome {
  if (gameWasAway(failure) || (isText(entry) && timedOut(failure))) return 'game away';
  return zoiChanged(failure) ? 'another Zoi' : 'gone';
}

/** A tapback on a text that the game has yet to store would be lost. */
function isOnUnsent(entry: Entry): boolean {
  const { args } = entry;
  if (isText(entry) || !('id' in args)) return false;
  return outbox.entries.some((text) => isText(text) && text.id === args.id && text.msg.rc !== 'failed');
}

const failureOf = (entry: Entry): Promise<unknown> =>
  ask(entry.op, argsOf(entry) as ArgsOf<OpName>).then(
    () => null,
    (error: unknown) => error,
  );

async function failureOfText(text: TextEntry): Promise<unknown> {
  const { others } = text;
  noteOthers(text);
  storeOutbox();
  const failure = await failureOf(text);
  // It has not come to the game this time, but may have before.
  if (zoiChanged(failure)) text.others = others;
  // Whether it has arrived is for the answer to a new hello to say.
  if (timedOut(failure) && outbox.greeted) {
    outbox.greeted = false;
    link.resume();
  }
  return failure;
}

async function deliver(entry: Entry): Promise<Outcome> {
  const failure = await (isText(entry) ? failureOfText(entry) : failureOf(entry));
  // A snapshot has held the text meanwhile, or its chat was cleared.
  if (isText(entry) && !outbox.entries.includes(entry)) return 'gone';
  const outcome = outcomeOf(entry, failure);
  if (outcome === 'gone') leave(entry, failure);
  else stay(entry, outcome);
  return outcome;
}

/** What has just been made here goes at once, unless something waits for the same Zoi: then the next pass takes it. */
export async function send(entry: Entry): Promise<void> {
  if (!outbox.greeted || isWaitedFor(entry.origin) || isOnUnsent(entry)) wait(entry);
  enqueue(entry);
  await (entry.waits ? flush() : deliver(entry));
  if (isText(entry)) redraw();
}

/** True when an entry has left. It looks from the front after every answer: texts may have joined meanwhile. */
async function pass(): Promise<boolean> {
  const refused: Entry[] = [];
  // What comes behind it for the same Zoi stays behind it, should the game be back with them by now.
  const isHeldUp = ({ origin }: Entry) => refused.some((entry) => sameZoi(entry.origin, origin));
  const mustWait = (entry: Entry) => isOnUnsent(entry) || isEarly(entry);
  const mayGo = (entry: Entry) => isReady(entry, originNow()) && !isHeldUp(entry) && !mustWait(entry);
  const next = () => waiting().find(mayGo);
  let anyGone = false;
  for (let entry = next(); entry && outbox.greeted; entry = next()) {
    const outcome = await deliver(entry);
    anyGone ||= outcome === 'gone';
    if (outcome === 'game away') break;
    if (outcome === 'another Zoi') refused.push(entry);
  }
  outbox.retry ||= waiting().some(mustWait);
  return anyGone;
}

/** Sends what waits, one entry at a time. */
export async function flush(): Promise<void> {
  passes.again = outbox.passing;
  if (outbox.passing || !outbox.greeted) return;
  outbox.passing = true;
  const anyGone = await pass().finally(() => {
    outbox.passing = false;
  });
  if (passes.again) setTimeout(flush, 0);
  passes.again = false;
  if (anyGone) redraw();
}

/** The pass starts once the whole snapshot has been applied. */
export function planPass({ before }: Applying): void {
  if (outbox.entries.length === 0 || (!outbox.retry && samePhone(before.session, replica.session))) return;
  outbox.retry = false;
  setTimeout(flush, 0);
}
