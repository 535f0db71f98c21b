import { createReadStream, createWriteStream, existsSync, mkdirSync, renameSync, statSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join, resolve } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { createBrotliDecompress } from 'node:zlib';
import { type Browser, chromium, type LaunchOptions } from 'playwright-core';
import { CACHE_FOLDER } from './cache';

const INSTALLED = ['chrome', 'msedge'];
/** Once in some hundred starts it dies of a segmentation fault before it has a page. */
const PACKAGED_TRIES = 3;

/** Unpacks under a name of its own and then renames, so that another process never starts half a browser. */
async function packagedChromium(): Promise<string> {
  const entry = createRequire(import.meta.url).resolve('@sparticuz/chromium');
  const packed = resolve(dirname(entry), '../../bin/chromium.br');
  const program = join(CACHE_FOLDER, `chromium-${statSync(packed).size}`);
  if (existsSync(program)) return program;
  mkdirSync(CACHE_FOLDER, { recursive: true });
  const partial = `${program}.${process.pid}`;
  await pipeline(
    createReadStream(packed),
    createBrotliDecompress(),
    createWriteStream(partial, { mode: 0o755 }),
  );
  renameSync(partial, program);
  return program;
}

async function candidates(): Promise<LaunchOptions[]> {
  if (process.env.NIMBLA_BROWSER) return [{ executablePath: process.env.NIMBLA_BROWSER }];
  const installed = INSTALLED.map((channel) => ({ channel }));
  if (process.platform !== 'linux' || process.arch !== 'x64') return installed;
  const packaged = { executablePath: await packagedChromium(), args: ['--disable-gpu', '--no-zygote'] };
  return [...Array<LaunchOptions>(PACKAGED_TRIES).fill(packaged), ...installed];
}

/** A headless browser that can reach nothing but this machine. */
export async function launchBrowser(): Promise<Browser> {
  const offline = [
    '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1, EXCLUDE localhost',
    '--no-proxy-server',
  ];
  const failures: unknown[] = [];
  for (const { args = [], ...options } of await candidates()) {
    try {
      return await chromium.launch({ ...options, args: [...args, ...offline, '--font-render-hinting=none'] });
    } catch (failure) {
      failures.push(failure);
    }
  }
  throw new AggregateError(
    failures,
    'No browser started. Install Chrome or Edge, or set NIMBLA_BROWSER to its path.',
  );
}

let shared: Browser | undefined;

/** One browser for all the tests of a file, each in contexts of its own: a launch costs as much as a short story. */
export async function sharedBrowser(): Promise<Browser> {
  if (!shared?.isConnected()) shared = await launchBrowser();
  return shared;
}

export const closeSharedBrowser = async (): Promise<void> => shared?.close();
