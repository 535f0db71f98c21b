import { device } from './host-env';

/** A shipped build can never be put into developer mode. */
export const SHIPPING: boolean = true;
export const EDITION = 'full' as 'full' | 'qb';
export const QB = EDITION === 'qb';
export const BUILD = '2026-11-11 tour-update';
export const BUILD_NO = 1117;
export const VERSION = '0.9.5.3';

export const devOn = (): boolean => !SHIPPING && device.get('hc_dev') === '1';
