import type { Connect, Plugin } from 'vite';
import { portraits } from './portraits';

/** What the sandbox serves beside its pages, by the path it is mounted at. Each server gets its own set. */
const SERVICES: [path: string, create: () => Connect.NextHandleFunction][] = [
  ['/', portraits],
  // The AI service goes here, at '/v1'.
];

function mount({ middlewares }: { middlewares: Connect.Server }): void {
  for (const [path, create] of SERVICES) middlewares.use(path, create());
}

export const services = (): Plugin => ({
  name: 'sandbox-services',
  configureServer: mount,
  configurePreviewServer: mount,
});
