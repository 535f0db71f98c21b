/*
 * Puts a sandbox build behind a local HTTP server for tests. When no folder is given, one is built
 * through `buildOnce` with the chosen mode; the mode has no effect on a folder that is passed in.
 */
import type { AddressInfo } from 'node:net';
import { build, preview } from 'vite';
import { LOOPBACK, sandboxConfig } from '../../sandbox/server/config';
import { type BuildMode, buildMode } from '../../tools/build-mode';
import { buildOnce } from './builds';

export interface Site {
  url: string;
  close(): Promise<void>;
}

function builtSandbox(mode: BuildMode): Promise<string> {
  return buildOnce('sandbox', mode, (outDir) => {
    const config = sandboxConfig(mode);
    return build({ ...config, logLevel: 'error', build: { ...config.build, outDir } });
  });
}

/** The built sandbox, or another folder, with a fresh set of the sandbox's services on a free port. */
export async function serveSandbox(folder?: string, mode?: Partial<BuildMode>): Promise<Site> {
  const server = await preview({
    ...sandboxConfig(),
    build: { outDir: folder ?? (await builtSandbox(buildMode(mode))) },
    preview: { host: LOOPBACK, port: 0 },
  });
  // Port 0 lets the system pick, so the real number is known once the server listens.
  const { port } = server.httpServer.address() as AddressInfo;
  return { url: `http://${LOOPBACK}:${port}`, close: () => server.close() };
}
