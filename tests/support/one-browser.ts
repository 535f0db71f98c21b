/** Runs before each file of journeys. */
import { afterAll } from 'vitest';
import { closeSharedBrowser } from './chromium';

afterAll(closeSharedBrowser);
