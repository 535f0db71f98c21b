import { VERSION } from '../../core/build';
import type { WireKind } from '../../core/records/settings-record';
import { services } from '../../core/services';
import { CLIENT_HOST, HOSTS, SITE_URL } from './hosts';
import { cloudKey, type Provider } from './providers';

export type HeaderSet = Record<string, string>;

const APP_NAME = 'Nimbla';

/** Routers that credit the app a request comes from. */
const ATTRIBUTION: readonly (readonly [router: string, headers: HeaderSet])[] = [
  [HOSTS.openrouter, { 'HTTP-Referer': SITE_URL, 'X-OpenRouter-Title': APP_NAME, 'X-Title': APP_NAME }],
  [HOSTS.vercel, { 'http-referer': SITE_URL, 'x-title': APP_NAME }],
  [HOSTS.anyrouter, { 'HTTP-Referer': SITE_URL, 'X-AnyRouter-Title': APP_NAME, 'X-Title': APP_NAME }],
];

export const CLIENT_HEADER = 'X-Nimbla-Client';
const CLIENT_APPS = { game: 'nimbla-mod', phone: 'nimbla-android' };
/** The only routes on which the phone's web view may send a custom header. */
const REMOTE_ROUTES = ['/v1/chat/completions', '/v1/audio/speech', '/v1/models'];
const VERSION_MAX = 16;

/** Host and path. An address with user information, or anything else odd in its host, has none. */
function partsOf(url: string | undefined): { name: string; port: string; path: string } {
  const [, name = '', port = '', path = '/'] =
    /^https?:\/\/([^/?#@:\\\s]+)(:\d+)?(?:(\/[^?#]*)|[?#]|$)/i.exec(url ?? '') ?? [];
  return { name: name.toLowerCase(), port, path };
}

/** Host and port, read strictly; empty for an address in which a second host could hide. */
export function authorityOf(url: string): string {
  const { name, port } = partsOf(url);
  return name + port;
}

export function attributionHeaders(url: string | undefined): HeaderSet {
  const name = /^https:\/\/([a-z\d.-]+)(?::\d+)?(?:\/|$)/i.exec(url ?? '')?.[1]?.toLowerCase();
  return { ...ATTRIBUTION.find(([router]) => name === router || name?.endsWith(`.${router}`))?.[1] };
}

const KIND_HEADERS: Record<WireKind, (key: string, cfg: Provider) => HeaderSet> = {
  openai: (key, cfg) => ({ ...(key && { Authorization: `Bearer ${key}` }), ...attributionHeaders(cfg?.url) }),
  anthropic: (key) => ({
    ...(key && { 'x-api-key': key }),
    'anthropic-version': '2023-06-01',
    // Without it the service refuses every call from a web view.
    'anthropic-dangerous-direct-browser-access': 'true',
  }),
  gemini: (key) => ({ ...(key && { 'x-goog-api-key': key }) }),
};

/** A key travels only here, never in an address. */
export const kindHeaders = (kind: WireKind, cfg: Provider): HeaderSet =>
  KIND_HEADERS[kind](cloudKey(cfg), cfg);

export const isNimblaHost = (url: string): boolean => partsOf(url).name === CLIENT_HOST;

export function clientValue(app: string, version: unknown): string {
  if (!Object.values(CLIENT_APPS).includes(app)) return '';
  if (typeof version !== 'string' && typeof version !== 'number') return '';
  const clean = String(version)
    .replace(/[^a-z\d.+-]/gi, '')
    .slice(0, VERSION_MAX);
  return /[a-z\d]/i.test(clean) ? `${app}/${clean}` : '';
}

/** Names the app to the maker's AI service, and to nobody else. */
export function clientHeaders(url: string): HeaderSet {
  const onPhone = services.HalcyraRemote;
  if (!isNimblaHost(url) || (onPhone && !REMOTE_ROUTES.includes(partsOf(url).path))) return {};
  const value = clientValue(onPhone ? CLIENT_APPS.phone : CLIENT_APPS.game, VERSION);
  return value ? { [CLIENT_HEADER]: value } : {};
}

/** For the app's own requests to the maker's service. */
export function clientSet(request: Pick<XMLHttpRequest, 'setRequestHeader'>, url: string): void {
  for (const [name, value] of Object.entries(clientHeaders(url))) {
    try {
      request.setRequestHeader(name, value);
    } catch {
      // The platform refused the header; the request still goes out without it.
    }
  }
}
