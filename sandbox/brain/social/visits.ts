/*
 * Plays out one Zoi walking to another as a timed wait, for plans and for pleas made on the
 * player's behalf. Both go through `visit`, which checks the pair at the start and again on
 * arrival, then calls `arrived` or `lost`. Plans report through the hooks that `setup` stores, so
 * `setup` has to run first.
 */
import type { ChatBrain } from '../../../src/core/brain/chat';
import type { PlanHooks, PlansBrain } from '../../../src/core/brain/modules';
import { activityOf } from '../../world/routine';
import { kept, town, zoiOf } from '../surroundings';

const WALK_MS = 15_000;

let hooks: PlanHooks | undefined;

export const plansChanged = (): void => hooks?.changed();

function canMeet(...ids: string[]): boolean {
  return ids.map(zoiOf).every((zoi) => zoi && !zoi.dead && !zoi.jailed && !activityOf(town(), zoi).asleep);
}

/** One Zoi walks over to another. False when they cannot set out; a load on the way ends it without a word. */
function visit(doer: string, target: string, arrived: () => unknown, lost: () => unknown): boolean {
  if (!canMeet(doer, target)) return false;
  const save = kept();
  // Loading a save replaces the object that `kept` gives, so this comparison keeps an old walk
  // from reporting into another save.
  setTimeout(() => kept() === save && (canMeet(doer, target) ? arrived() : lost()), WALK_MS);
  return true;
}

export const visits = {
  setup(given) {
    hooks = given;
  },
  direct: ({ doer, targetId, word }) => ({
    ok: visit(
      doer,
      targetId,
      () => hooks?.wordDone(word),
      () => hooks?.wordLost(word),
    ),
  }),
} satisfies PlansBrain;

export const pleas = {
  pleadForPlayer(blocker, by, _byName, _said, _blockerName, { settle, failed }) {
    if (!visit(by, blocker, () => settle?.(), failed)) failed();
  },
} satisfies Partial<ChatBrain>;
