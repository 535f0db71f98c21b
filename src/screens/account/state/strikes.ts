import { accountHost, patLinked } from '../host';
import { isOutage } from '../rules/answers';
import { type Strikes, stClean } from '../rules/strikes';
import { drawLinkRows } from './redraw';

const known = { stData: null as Strikes | null, stSeq: 0 };

export const strikesNow = (): Strikes | null => (patLinked() ? known.stData : null);

export const accessOff = (): boolean => strikesNow()?.off === true;

export function dropStrikes(): void {
  known.stData = null;
  known.stSeq++;
  drawLinkRows();
}

export async function strikesRefresh(): Promise<void> {
  if (!patLinked()) return dropStrikes();
  const ask = ++known.stSeq;
  const answer = await accountHost.strikes().catch(() => null);
  // An outage never hides that access is off.
  if (ask !== known.stSeq || (answer && isOutage(answer.status))) return;
  const body = answer?.status === 200 ? answer.body : null;
  // Cleaned again, because the phone has it from the game.
  known.stData = body ? stClean({ ...body, ok: true, access_off: body.off }) : null;
  drawLinkRows();
}
