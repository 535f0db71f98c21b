import { $, isHidden } from '../core/basics/dom';
import { calling } from '../screens/ports';
import type { TourEnv } from '../screens/tour/env';
import { sharedHooks } from '../screens/tour/hooks';
import { link } from './link';
import { previewProvider } from './provider/page/page';

/** On the phone the tour gives way to calls, and only previews a provider: the choice is the game's. */
export const tourHooks: Partial<TourEnv> = {
  where: 'phone',
  ready: () => sharedHooks.ready() && isHidden($('young')),
  busy: () => calling.inCall(),
  online: () => link.status().game,
  modeSet(group, side) {
    if (group === 'pv') previewProvider(side);
    return group === 'pv';
  },
};
