import { device } from './host-env';

// The build writes both settings in as constants, so what stands behind `if (!SHIPPING)` or `if (QB)` is dropped
// from a build that cannot reach it. Plain Node has no `import.meta.env`, and gets the shipped full edition.

/** A shipped build can never be put into developer mode. */
export const SHIPPING = import.meta.env?.NIMBLA_SHIPPING !== 'false';
export const QB = import.meta.env?.NIMBLA_EDITION === 'qb';
export const EDITION = QB ? 'qb' : 'full';
export const BUILD = '2026-11-11 tour-update';
export const BUILD_NO = 1117;
export const VERSION = '0.9.5.3';

export const devOn = (): boolean => !SHIPPING && device.get('hc_dev') === '1';
