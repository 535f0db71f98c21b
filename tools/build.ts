import { resolve } from 'node:path';
import { buildHost } from './build-host';

for (const host of ['game', 'phone'] as const) {
  await buildHost(host, resolve('dist', host));
  console.log(`Built dist/${host}`);
}
