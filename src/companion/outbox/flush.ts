import { gameWasAway } from '../link';
import { samePhone } from '../replica/compare';
import { replica } from '../replica/record';
import type { Applying } from '../replica/steps';
import { askAgain, originNow, redraw, zoiChanged } from './ask';
import { settle } from './bubbles';
import { notDone } from './not-done';
import { withKnownWords } from './old-edits';
import { dequeue, isEarly, isInLine, outbox, relink, storeOutbox } from './queue';
import { type Entry, isReady, isText, isUnsaid, sameZoi, turnsStrict } from './rules';
import { isOnUnsent } from './unsent';
import { keptChangeWords, timedOut } from './words';

/** Something came in during a pass that it may have missed, so one more follows it. */
const passes = { again: false };

function givenUp(entry: Entry, failure: unknown): void {
  if (isText(entry)) settle(entry, 'failed');
  else if (!isUnsaid(entry)) notDone(keptChangeWords(failure));
}

function passedOver(entry: Entry): void {
  if (!turnsStrict(entry, originNow(), replica.caps?.memAnyZoi)) return;
  entry.strict = true;
  storeOutbox();
}

async function send(entry: Entry): Promise<'gone' | 'game away' | 'another Zoi'> {
  try {
    await askAgain(withKnownWords(entry));
    if (isText(entry)) settle(entry, 'sent');
  } catch (failure) {
    if (gameWasAway(failure) || (isText(entry) && timedOut(failure))) return 'game away';
    if (zoiChanged(failure)) return 'another Zoi';
    givenUp(entry, failure);
  }
  dequeue(entry);
  return 'gone';
}

/** True when an entry has left. It looks from the front after every answer: texts may have joined meanwhile. */
async function pass(): Promise<boolean> {
  const refused: Entry[] = [];
  // What comes behind it for the same Zoi stays behind it, should the game be back with them by now.
  const isHeldUp = ({ origin }: Entry) => refused.some((entry) => sameZoi(entry.origin, origin));
  const mustWait = (entry: Entry) => isOnUnsent(entry) || isEarly(entry) || isInLine(entry);
  const mayGo = (entry: Entry) => isReady(entry, originNow()) && !isHeldUp(entry) && !mustWait(entry);
  const next = () => outbox.entries.find(mayGo);
  let anyGone = false;
  for (let entry = next(); entry; entry = next()) {
    const outcome = await send(entry);
    anyGone ||= outcome === 'gone';
    outbox.retry ||= outcome !== 'gone';
    if (outcome === 'game away') break;
    if (outcome === 'gone') continue;
    refused.push(entry);
    passedOver(entry);
  }
  outbox.retry ||= outbox.entries.some(mustWait);
  return anyGone;
}

/** Sends what waits, one entry at a time. */
export async function flush(): Promise<void> {
  passes.again = outbox.passing;
  if (outbox.passing) return;
  outbox.passing = true;
  relink();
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
