import type { Connect, Plugin } from 'vite';
import { AI_PATH } from '../ai/remote';
import { createScript } from '../ai/script';
import { aiService } from '../ai/service';
import { MAKER_HOSTS, MAKER_PATH, type MakerHost } from '../maker/hosts';
import { createMaker } from '../maker/service';
import { portraits } from './portraits';

/** What the sandbox serves beside its pages, by the path it is mounted at. Each server gets its own set. */
function mount({ middlewares }: { middlewares: Connect.Server }): void {
  const script = createScript();
  const maker = createMaker(script);
  middlewares.use('/', portraits());
  middlewares.use(AI_PATH, aiService(script));
  middlewares.use(MAKER_PATH, maker.serveLevers);
  for (const host of Object.keys(MAKER_HOSTS))
    middlewares.use(`${MAKER_PATH}/${host}`, maker.serve(host as MakerHost));
}

export const services = (): Plugin => ({
  name: 'sandbox-services',
  // Or Vite would answer the AI service's preflights by its own rules.
  config: () => ({ server: { cors: false }, preview: { cors: false } }),
  configureServer: mount,
  configurePreviewServer: mount,
});
