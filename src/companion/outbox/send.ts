import { gameWasAway, link } from '../link';
import type { ArgsOf, OpName } from '../link/protocol/ops';
import { replica } from '../replica/record';
import { ask, originNow, redraw, zoiChanged } from './ask';
import { noteOthers } from './bubbles';
import { argsOf, sameText } from './card-edits';
import { notDone } from './not-done';
import { dequeue, enqueue, isEarly, isWaitedFor, outbox, storeOutbox, waiting } from './queue';
import { type Entry, isReady, isText, isUnsaid, sameZoi, type TextEntry, turn, turnsStrict } from './rules';
import { failureWords, keptChangeWords, timedOut } from './words';

type Outcome = 'gone' | 'game away' | 'another Zoi';

/**
 * What this pass has tried while the game played another Zoi. Whatever comes behind it for the same one stays behind,
 * should the game be back with them by now.
 */
const refused: Entry[] = [];

/** Requests arrive in order, so the game has had the earlier changes too, and again they would undo this one. */
const undoes = (other: Entry, answered: Entry): boolean =>
  !isText(other) && other.at < answered.at && (!other.waits || sameText(other, answered));

function leave(entry: Entry, failure: unknown): void {
  const gone = failure === null ? outbox.entries.filter((other) => undoes(other, entry)) : [];
  if (isText(entry)) turn(entry, failure === null ? 'sent' : 'failed');
  else {
    gone.push(entry);
    if (failure !== null && !isUnsaid(entry))
      notDone(entry.waits ? keptChangeWords(failure) : failureWords(failure));
  }
  dequeue(...gone);
}

function stay(entry: Entry, outcome: Outcome): void {
  turn(entry, 'queued');
  if (outcome === 'another Zoi' && turnsStrict(entry, originNow(), replica.caps?.memAnyZoi))
    entry.strict = true;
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
  if (timedOut(failure) && outbox.open) {
    outbox.open = false;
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
  if (!outbox.open || isWaitedFor(entry.origin) || isOnUnsent(entry)) turn(entry, 'queued');
  enqueue(entry);
  await (entry.waits ? flush() : deliver(entry));
  if (isText(entry)) redraw();
}

function mayGo(entry: Entry): boolean {
  const isHeldUp = refused.some(({ origin }) => sameZoi(entry.origin, origin));
  return isReady(entry, originNow()) && !isHeldUp && !isOnUnsent(entry) && !isEarly(entry);
}

/** Sends what waits, one entry at a time. It looks from the front after each answer: more may have joined. */
export async function flush(): Promise<void> {
  // A pass that is under way tries these again, too.
  refused.length = 0;
  if (outbox.passing) return;
  outbox.passing = true;
  const next = () => (outbox.open ? waiting().find(mayGo) : undefined);
  let anyGone = false;
  try {
    for (let entry = next(); entry; entry = next()) {
      const outcome = await deliver(entry);
      anyGone ||= outcome === 'gone';
      if (outcome === 'game away') break;
      if (outcome === 'another Zoi') refused.push(entry);
    }
  } finally {
    outbox.passing = false;
  }
  if (anyGone) redraw();
}
