/*
 * Builds both hosts in turn into `dist`; the mode read here serves only the log, as buildHost
 * reads the environment itself.
 */
import { resolve } from 'node:path';
import { buildHost } from './build-host';
import { buildMode } from './build-mode';

const { edition, shipping } = buildMode();

for (const host of ['game', 'phone'] as const) {
  await buildHost(host, resolve('dist', host));
  console.log(
    `Built dist/${host}: the ${edition} edition, ${shipping ? 'for shipping' : 'a developer copy'}`,
  );
}
