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
import { join } from 'node:path';
import { PROJECT_ROOT } from '../../sandbox/server/config';
import type { BuildMode } from '../../tools/build-mode';
import { CACHE_FOLDER } from './cache';

const SOURCE_FOLDERS = ['src', 'sandbox', 'tools', 'tests/support'];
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

type Fill = (folder: string) => Promise<unknown>;

/** The folder gets its name only once it is whole. */
async function findOrBuild(name: string, fill: Fill): Promise<string> {
  const folder = join(BUILDS, `${fingerprint()}-${name}`);
  if (existsSync(folder)) {
    // Marked as in use, so that no other process drops it.
    utimesSync(folder, new Date(), new Date());
    return folder;
  }
  mkdirSync(BUILDS, { recursive: true });
  dropOldBuilds();
  const partial = mkdtempSync(`${folder}-`);
  await fill(partial);
  try {
    renameSync(partial, folder);
  } catch {
    // Another process was quicker, with the same result.
    rmSync(partial, { recursive: true });
  }
  return folder;
}

const builds = new Map<string, Promise<string>>();

/** The folder of one build of `what` for each mode and state of the sources, shared by all processes. */
export function buildOnce(what: string, mode: BuildMode, fill: Fill): Promise<string> {
  const name = `${what}-${labelOf(mode)}`;
  const built = builds.get(name) ?? findOrBuild(name, fill);
  builds.set(name, built);
  return built;
}
