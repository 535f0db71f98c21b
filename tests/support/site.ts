import { createHash } from 'node:crypto';
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  renameSync,
  rmSync,
  statSync,
  utimesSync,
} from 'node:fs';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { build, preview } from 'vite';
import { LOOPBACK, PROJECT_ROOT, sandboxConfig } from '../../sandbox/server/config';
import { type BuildMode, buildMode } from '../../tools/build-mode';
import { CACHE_FOLDER } from './cache';

const SOURCE_FOLDERS = ['src', 'sandbox', 'tools', 'public'];
const SOURCE_FILES = ['index.html', 'package-lock.json'];
const BUILDS = join(CACHE_FOLDER, 'builds');
const BUILD_KEPT_MS = 30 * 60_000;

function fingerprint(): string {
  const folders = SOURCE_FOLDERS.map((name) => join(PROJECT_ROOT, name)).filter(existsSync);
  const inside = folders.flatMap((folder) =>
    readdirSync(folder, { recursive: true }).map((name) => join(folder, String(name))),
  );
  const files = [...SOURCE_FILES.map((name) => join(PROJECT_ROOT, name)), ...inside.sort()];
  const stamps = files.map((file) => `${file} ${statSync(file, { throwIfNoEntry: false })?.mtimeMs}`);
  return createHash('sha1').update(stamps.join()).digest('hex');
}

const labelOf = ({ edition, shipping }: BuildMode): string => (shipping ? edition : `${edition}-developer`);

function dropOldBuilds(): void {
  for (const name of readdirSync(BUILDS)) {
    const usedAt = statSync(join(BUILDS, name), { throwIfNoEntry: false })?.mtimeMs ?? Date.now();
    if (Date.now() - usedAt > BUILD_KEPT_MS) rmSync(join(BUILDS, name), { recursive: true, force: true });
  }
}

/** One build for each mode and state of the sources, shared by all processes. It gets its name only once it is whole. */
async function buildOnce(mode: BuildMode): Promise<string> {
  const folder = join(BUILDS, `${fingerprint()}-${labelOf(mode)}`);
  if (existsSync(folder)) {
    // Marked as in use, so that no other process drops it.
    utimesSync(folder, new Date(), new Date());
    return folder;
  }
  mkdirSync(BUILDS, { recursive: true });
  dropOldBuilds();
  const outDir = mkdtempSync(`${folder}-`);
  const config = sandboxConfig(mode);
  await build({ ...config, logLevel: 'error', build: { ...config.build, outDir } });
  try {
    renameSync(outDir, folder);
  } catch {
    // Another process was quicker, with the same result.
    rmSync(outDir, { recursive: true });
  }
  return folder;
}

export interface Site {
  url: string;
  close(): Promise<void>;
}

const builds = new Map<string, Promise<string>>();

function builtSandbox(mode: BuildMode): Promise<string> {
  const built = builds.get(labelOf(mode)) ?? buildOnce(mode);
  builds.set(labelOf(mode), built);
  return built;
}

/** The built sandbox, or another folder, with a fresh set of the sandbox's services on a free port. */
export async function serveSandbox(folder?: string, mode?: Partial<BuildMode>): Promise<Site> {
  const server = await preview({
    ...sandboxConfig(),
    build: { outDir: folder ?? (await builtSandbox(buildMode(mode))) },
    preview: { host: LOOPBACK, port: 0 },
  });
  const { port } = server.httpServer.address() as AddressInfo;
  return { url: `http://${LOOPBACK}:${port}`, close: () => server.close() };
}
