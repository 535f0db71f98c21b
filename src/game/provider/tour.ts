import { route } from '../../chrome/screens';
import { renderSettings } from '../../screens/settings/settings';
import type { TourEnv } from '../../screens/tour/env';
import { useCloud, useOwn } from './choice';

/** In the game the tour switches the provider for real, and back again. */
export const tourHooks: Partial<TourEnv> = {
  where: 'game',
  modeClick(group, side) {
    if (group !== 'ai') return false;
    if (side === 'own') useOwn();
    else useCloud();
    // The side is put back after the jump to Settings, whose row has by then named the other one.
    if (route.screen === 'settings') renderSettings();
    return true;
  },
};
