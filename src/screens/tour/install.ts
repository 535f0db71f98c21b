import { onTap } from '../../chrome/kit/buttons';
import { tour } from '../../chrome/tour';
import { $ } from '../../core/basics/dom';
import { publish } from '../../core/services';
import { createStage } from './draw/stage';
import type { TourEnv } from './env';
import { notice, sharedHooks } from './hooks';
import { createMachine } from './machine';
import { STEPS, stepsFor } from './steps';

declare module '../../core/services' {
  interface Services {
    HalcyraTour: typeof HalcyraTour;
  }
}

/** A tour over that page, with the card's buttons wired; none on a page without the tour's layer. */
function create(doc: Document, env: TourEnv) {
  const root = doc.getElementById('tour');
  if (!root) return null;
  const created = createMachine(createStage(root, env.tween), env);
  doc.getElementById('tour-next')?.addEventListener('click', created.next);
  doc.getElementById('tour-back')?.addEventListener('click', created.prev);
  doc.getElementById('tour-skip')?.addEventListener('click', created.skip);
  return created;
}

let ours: ReturnType<typeof create> = null;

const HalcyraTour = {
  STEPS,
  stepsFor,
  create,
  init(doc: Document, env: TourEnv) {
    ours = create(doc, env);
    return ours;
  },
  start: (from?: unknown) => ours?.start(from) ?? false,
  auto: () => ours?.auto() ?? false,
  skip: () => ours?.skip(),
  /** While the tour shows, every Back is its own, even on the first step. */
  back(): boolean {
    if (!ours?.showing()) return false;
    ours.prev();
    return true;
  },
  blocked: () => ours?.blocked() ?? 'closed',
  active: () => ours?.active() ?? false,
  showing: () => ours?.showing() ?? false,
};

function replay(): void {
  if (!HalcyraTour.start(0) && HalcyraTour.blocked() === 'call') notice('call');
}

/** The guided tour, with the hooks in which this host differs. */
export function installTour(hostHooks: Partial<TourEnv>): void {
  HalcyraTour.init(document, { ...sharedHooks, ...hostHooks });
  tour.join(HalcyraTour);
  publish('HalcyraTour', HalcyraTour);
  onTap($('set-replay-row'), replay);
}
