/*
 * Keeps the last strikes record of the linked key and refreshes it through the account host. A
 * refresh takes a number from `stSeq` before it asks, and its answer is stored only while that
 * number is the newest, so a drop or a later refresh overrules it. Readers go through
 * `strikesNow`, which gives null while no key is linked.
 */
import { accountHost, patLinked } from '../host';
import { isOutage } from '../rules/answers';
import { NO_STRIKES, type Strikes, type StrikesAnswer, stClean } from '../rules/strikes';
import { drawLinkRows } from './redraw';

const known = { stData: null as Strikes | null, stSeq: 0 };

export const strikesNow = (): Strikes | null => (patLinked() ? known.stData : null);

export const accessOff = (): boolean => strikesNow()?.off === true;

export function dropStrikes(): void {
  known.stData = null;
  known.stSeq++;
  drawLinkRows();
}

function take(answer: StrikesAnswer | null): void {
  // An outage never hides that access is off.
  if (answer && isOutage(answer.status)) return;
  // A rejected call arrives as null. Like a status that is neither 200 nor an outage, it empties
  // the record.
  const body = answer?.status === 200 ? answer.body : null;
  // Cleaned again, because the phone has it from the game.
  known.stData = body ? stClean({ ...body, ok: true, access_off: body.off }) : null;
  drawLinkRows();
}

export async function strikesRefresh(): Promise<StrikesAnswer> {
  if (!patLinked()) {
    dropStrikes();
    return NO_STRIKES;
  }
  const ask = ++known.stSeq;
  const answer = await accountHost.strikes().catch(() => null);
  if (ask === known.stSeq) take(answer);
  return answer ?? NO_STRIKES;
}
