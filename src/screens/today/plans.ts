/*
 * Reads a day's plans from the plan service and calls one off, saving the game and marking the
 * card as changed.
 */
import type { PlanItem } from '../../core/brain/modules';
import { saveGame } from '../../core/host-env';
import { services } from '../../core/services';
import { todayCard } from './changed';

export function plansOn(zoi: string, day: number): PlanItem[] {
  // A missing service or an answer that is no array counts as no plans.
  const plans = services.HalcyraPlans?.forDay?.(zoi, day);
  return Array.isArray(plans) ? plans : [];
}

export const isStillToCome = ({ status }: PlanItem['plan']): boolean =>
  status === 'proposed' || status === 'agreed';

/** On the player's own word. False when there was no such plan. */
export function callOffPlan(id: string): boolean {
  const cancelled = services.HalcyraPlans?.cancel?.(id, 'called off by the player', true);
  saveGame();
  todayCard.changed();
  return Boolean(cancelled);
}
