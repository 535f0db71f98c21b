import type { Connect, Plugin } from 'vite';
import { AI_PATH } from '../ai/remote';
import { aiService } from '../ai/service';
import { portraits } from './portraits';

/** What the sandbox serves beside its pages, by the path it is mounted at. Each server gets its own set. */
const SERVICES: [path: string, create: () => Connect.NextHandleFunction][] = [
  ['/', portraits],
  [AI_PATH, aiService],
];

function mount({ middlewares }: { middlewares: Connect.Server }): void {
  for (const [path, create] of SERVICES) middlewares.use(path, create());
}

export const services = (): Plugin => ({
  name: 'sandbox-services',
  // Or Vite would answer the AI service's preflights by its own rules.
  config: () => ({ server: { cors: false }, preview: { cors: false } }),
  configureServer: mount,
  configurePreviewServer: mount,
});
