/*
 * Lists the plans the played Zoi has with the Zoi on the card, and lets the player call off those
 * still to come. Calling off takes two taps; the plan row then folds away, and after a short wait
 * the plan is cancelled and the list drawn again. The box is hidden when there are no plans.
 */
import { actionRow } from '../../../../chrome/kit/buttons';
import { fill } from '../../../../chrome/kit/page';
import { row } from '../../../../chrome/kit/rows';
import { tween } from '../../../../chrome/tween';
import { sameLoad } from '../../../../core/async';
import { $, setHidden } from '../../../../core/basics/dom';
import type { PlanItem } from '../../../../core/brain/modules';
import { services } from '../../../../core/services';
import { session } from '../../../../core/session';
import { callOffPlan, isStillToCome } from '../../../today/plans';
import { foldAway } from '../../../today/row';
import { type Card, sameCard } from '../open-card';

const ASK_FADE_MS = 200;
const SECOND_TAP_MS = 4000;
const CALL_OFF_AFTER_MS = 270;

const PLAN_STATUS: Record<string, string> = {
  proposed: 'Not settled',
  agreed: 'On',
  happening: 'Happening now',
  done: 'Done',
  missed: 'Missed',
  cancelled: 'Called off',
  declined: 'Declined',
};

/** An action row that asks for a second tap, on a row of its own: a double click is no answer. */
function twoTaps(confirmed: () => void): HTMLElement {
  let asking: ReturnType<typeof setTimeout> | undefined;
  const action = actionRow('Call it off', ask, 'danger');
  const again = actionRow('Tap again to call it off', confirm, 'danger');
  function ask(): void {
    // The first row is swapped for a different element, so the second click of a double click does
    // not reach the row it began on.
    action.replaceWith(again);
    tween(ASK_FADE_MS, (k) => again.style.setProperty('opacity', String(k)));
    // Without a second tap within 4000 ms the first row comes back, and asking starts over.
    asking = setTimeout(() => again.replaceWith(action), SECOND_TAP_MS);
  }
  function confirm(): void {
    clearTimeout(asking);
    again.remove();
    confirmed();
  }
  return action;
}

function callOff(card: Card, planId: string, planRow: HTMLElement): void {
  // Both checks are taken at the tap, so after the wait they compare against the card and the save
  // the player was looking at.
  const [stillOpen, sameSave] = [sameCard(), sameLoad()];
  foldAway(planRow);
  setTimeout(() => {
    // The two conditions are separate: leaving the card does not stop the plan from being called
    // off, but another save does.
    if (sameSave()) callOffPlan(planId);
    if (stillOpen()) drawProfilePlans(card);
  }, CALL_OFF_AFTER_MS);
}

function planRows(card: Card, { title, place, when, status, plan }: PlanItem): HTMLElement[] {
  const planRow = row({
    title: [title, place].filter(Boolean).join(' · '),
    sub: [when, PLAN_STATUS[status] ?? status].filter(Boolean).join(' · '),
    className: 'pf-plan',
  });
  // The item's status overrides the one inside its plan, so the button follows the same status
  // that the row shows.
  return isStillToCome({ ...plan, status })
    ? [planRow, twoTaps(() => callOff(card, plan.id, planRow))]
    : [planRow];
}

export function drawProfilePlans(card: Card): void {
  const owner = card.kind === 'zoi' && session.ownerId;
  const plans = (owner && services.HalcyraPlans?.forPerson?.(owner, card.id)) || [];
  setHidden($('pf-plans-card'), plans.length === 0);
  fill(
    $('pf-plans-rows'),
    plans.flatMap((plan) => planRows(card, plan)),
  );
}
