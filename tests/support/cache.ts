import { join } from 'node:path';
import { PROJECT_ROOT } from '../../sandbox/server/config';

/** The unpacked browser and the builds of the sandbox. Safe to delete. */
export const CACHE_FOLDER = join(PROJECT_ROOT, 'node_modules', '.cache', 'nimbla');
