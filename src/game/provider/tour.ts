/*
 * Redraws the provider choice for the tour: "cloud" gives true, no side undefined.
 */
import type { TourEnv } from '../../screens/tour/env';
import { drawProvider } from './cloud/draw';

export const tourHooks: Partial<TourEnv> = {
  where: 'game',
  modeSet: (_, side) => drawProvider(side ? side === 'cloud' : undefined),
};
