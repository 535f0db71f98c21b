import { expect, it, vi } from 'vitest';
import { QB, SHIPPING } from './build';

// Hoisted above the imports, which read the mode as they load.
vi.hoisted(() => vi.stubEnv('NIMBLA_SHIPPING', 'false').stubEnv('NIMBLA_EDITION', 'qb'));

it('lets a test file run as a developer copy, or as another edition', () => {
  expect({ SHIPPING, QB }).toEqual({ SHIPPING: false, QB: true });
});
