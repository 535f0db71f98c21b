/*
 * Shows and flips the No romance switch between the played Zoi and the one on the card. Drawing
 * and flipping both go through pairOn, so a card that gives no pair hides the switch and ignores a
 * tap.
 */
import { drawSwitch } from '../../../../chrome/kit/switch';
import { $, setHidden } from '../../../../core/basics/dom';
import { isZoi } from '../../../../core/basics/text';
import { door } from '../../../../core/door';
import { log } from '../../../../core/log';
import { session } from '../../../../core/session';
import { noRomanceOn, setNoRomance } from '../../../../world/no-romance';
import { type Card, openCard } from '../open-card';

/** The played Zoi and the Zoi on the card, when they are two Ruza. */
export function pairOn({ id, kind }: Card): [zoi: string, other: string] | null {
  return kind === 'zoi' && session.ownerId && [session.ownerId, id].every(isZoi)
    ? [session.ownerId, id]
    : null;
}

export function drawNoRomance(card: Card): void {
  const pair = pairOn(card);
  // The missing pair is tested first, because spreading null into the call would throw.
  setHidden($('pf-noromance'), !pair || !door.people.romanceAgesOk(...pair));
  if (pair) drawSwitch($('pf-noromance'), noRomanceOn(...pair));
}

export function flipNoRomance(): void {
  const card = openCard();
  const pair = pairOn(card);
  if (!pair) return;
  // The new state is worked out from the stored one, not from how the switch looks.
  const on = !noRomanceOn(...pair);
  setNoRomance(...pair, on);
  log.info('romance', on ? 'No romance on for a pair' : 'No romance off for a pair', {
    zoi: pair[0],
    other: pair[1],
  });
  drawNoRomance(card);
}
