import { route } from '../chrome/screens';
import { $, isHidden } from '../core/basics/dom';
import { calling } from '../screens/ports';
import type { TourEnv } from '../screens/tour/env';
import { sharedHooks } from '../screens/tour/hooks';
import { previewProvider } from './provider/page/page';
import { drawVoiceProv } from './voices/provider/page';

/** On the phone the tour gives way to calls. After one it waits until the player leaves the Call screen. */
export const tourHooks: Partial<TourEnv> = {
  where: 'phone',
  ready: () => sharedHooks.ready() && isHidden($('young')),
  busy: () => calling.inCall() || route.screen === 'call',
  modeSet(group, side) {
    if (group === 'pv') previewProvider(side);
    else drawVoiceProv(side ? side === 'own' : undefined);
  },
};
