import { errorText, isRecord } from '../basics/text';
import { BUILD } from '../build';
import { hostTrouble } from '../host-env';
import { log } from '.';
import { modId } from './files';
import { loadOldFiles } from './load';

const RESIZE_QUIET_MS = 300;
const STACK_MAX = 800;

function logPageFailures(): void {
  addEventListener('error', ({ message, filename, lineno, colno }) => {
    log.error('js', message || 'script error', { file: filename, line: lineno, col: colno });
  });
  addEventListener('unhandledrejection', ({ reason }) => {
    const stack = isRecord(reason) && reason.stack;
    log.error('js', 'unhandled promise rejection', stack ? String(stack).slice(0, STACK_MAX) : reason);
  });
  addEventListener('beforeunload', log.flush);
}

/** Once each: in the phone app the log's own files go to the device's storage, and would report for ever. */
function logFailedWrites(): void {
  const told = new Set<string>();
  hostTrouble.join({
    notKept(what, error) {
      if (!told.has(what)) log.warn('state', `could not write to ${what}`, { error: errorText(error) });
      told.add(what);
    },
  });
}

function storageKind(): string {
  try {
    return typeof localStorage;
  } catch {
    return 'blocked';
  }
}

function tryRoundTrip(): void {
  const cipher = { name: 'AES-GCM', iv: crypto.getRandomValues(new Uint8Array(12)) };
  crypto.subtle
    .generateKey({ name: cipher.name, length: 256 }, false, ['encrypt', 'decrypt'])
    .then(async (key) => {
      const sealed = await crypto.subtle.encrypt(cipher, key, new TextEncoder().encode('probe'));
      const opened = await crypto.subtle.decrypt(cipher, key, sealed);
      log.info('crypto', 'AES-GCM round trip ok', { bytes: opened.byteLength });
    })
    .catch((error) => log.info('crypto', 'AES-GCM failed', { error: errorText(error) }));
}

/** The brain keeps the player's keys encrypted; this says whether the view lets it. */
function logCrypto(): void {
  const offers: Record<string, unknown> = {
    crypto: typeof crypto,
    textEncoder: typeof TextEncoder,
    btoa: typeof btoa,
    ls: storageKind(),
    subtle: Boolean(globalThis.crypto?.subtle),
    random: Boolean(globalThis.crypto?.getRandomValues),
    secure: Boolean(globalThis.isSecureContext),
  };
  try {
    if (offers.subtle && typeof TextEncoder === 'function') tryRoundTrip();
  } catch (error) {
    offers.threw = errorText(error);
  }
  log.info('crypto', 'web view crypto check', offers);
}

function logViewSizes(): void {
  let logged = '';
  let quiet: ReturnType<typeof setTimeout> | undefined;
  const logSize = (reason: string) => {
    const size = {
      inner: `${innerWidth}x${innerHeight}`,
      dpr: globalThis.devicePixelRatio || 1,
      screen: `${globalThis.screen?.width}x${globalThis.screen?.height}`,
    };
    if (JSON.stringify(size) !== logged) log.info('view', `view size (${reason})`, size);
    logged = JSON.stringify(size);
  };
  logSize('start');
  addEventListener('resize', () => {
    clearTimeout(quiet);
    quiet = setTimeout(logSize, RESIZE_QUIET_MS, 'resized');
  });
}

export function startLog(): void {
  logPageFailures();
  logFailedWrites();
  void loadOldFiles();
  logCrypto();
  logViewSizes();
  log.info('start', 'Nimbla loaded', {
    build: BUILD,
    mod: modId(),
    ua: globalThis.navigator?.userAgent ?? '',
  });
}
