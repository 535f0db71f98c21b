import { clamp } from '../../core/basics/numbers';
import type { Settings, WireKind } from '../../core/records/settings-record';
import { CLOUD } from './cloud';
import { CLIENT_HOST, HOSTS, MAKER_DOMAIN } from './hosts';
import { KINDS, OPENAI_COMPATIBLE, SELF_HOSTED, SERVICES, type Service } from './services';

/** The saved settings, or a record of the same fields made from what was typed. There may be none yet. */
export type Provider = Readonly<Settings> | null | undefined;

export const TIMEOUT_MIN_S = 10;
export const TIMEOUT_MAX_S = 1800;

const dotted = (name: string): string => name.replace(/\./g, '\\.');

const LOCAL_HOST =
  /^(localhost|(127|10)(\.\d+){3}|(192\.168|172\.(1[6-9]|2\d|3[01]))(\.\d+){2}|\[::1\])$|\.(local|lan|home|internal)$/;
const API_VERSION_END = /\/v\d+[a-z\d.]*(\/openai)?$/i;
const VERTEX_ADDRESS = new RegExp(`(^|//|[.-])${dotted(HOSTS.vertex)}([/:]|$)`, 'i');
const VERTEX_HOST = new RegExp(`(^|[.-])${dotted(HOSTS.vertex)}$`);
const MAKER_OVER_HTTP = new RegExp(
  `^http:(?=//(${dotted(MAKER_DOMAIN)}|${dotted(CLIENT_HOST)})([/:?#]|$))`,
  'i',
);
// Anchored, or a server with this host's name in its path would be sent the service key.
const NIMBLA_AI_ADDRESS = new RegExp(`^(([a-z]+:)?//)?${dotted(CLIENT_HOST)}(/|$)`, 'i');
const NIMBLA_MODEL = /^nimbla-/i;

const tidy = (url: string | null | undefined): string => (url ?? '').trim().replace(/\/+$/, '');
const withoutPort = (name: string): string => name.toLowerCase().replace(/:\d+$/, '');
const nimblaHttps = (url: string): string => url.replace(MAKER_OVER_HTTP, 'https:');

/** Host and port of an address, or the text itself when it has no scheme. */
export function host(url: string | null | undefined): string {
  const text = url ?? '';
  return /^[a-z]+:\/\/(?:[^/]*@)?([^/]*)/i.exec(text)?.[1] ?? text;
}

export const isLocalHost = (name: string | null | undefined): boolean =>
  LOCAL_HOST.test(withoutPort(name ?? ''));

function urlIs(url: string, base: string): boolean {
  return `${tidy(url)}/`.toLowerCase().startsWith(`${tidy(base)}/`.toLowerCase());
}

/** The phone knows only the host of the saved address, and an empty form only a kind. */
export function serviceFor(given?: { url?: string; host?: string; kind?: string } | null): Service {
  const url = given?.url?.trim() ?? '';
  const name = given?.host || host(url);
  const fits = (address: string, kind: WireKind): boolean => {
    if (url) return urlIs(url, address);
    if (name) return host(address) === name;
    return kind !== 'openai' && kind === given?.kind;
  };
  const known = SERVICES.find((row) => row.url && fits(row.url, row.kind));
  return known ?? (isLocalHost(name) ? SELF_HOSTED : OPENAI_COMPATIBLE);
}

/** The wire kind of a known address. Empty for a proxy or a home server, where the saved kind applies. */
export function kindForUrl(url: string | null | undefined): WireKind | '' {
  const address = tidy(url).toLowerCase();
  const [, authority, rawPath = ''] = /^[a-z]+:\/\/([^/?#]+)([^?#]*)/.exec(address) ?? [];
  if (!authority) return '';
  const name = withoutPort(authority);
  const path = tidy(rawPath);
  if (name === HOSTS.gemini || VERTEX_HOST.test(name))
    return /openai|openapi/.test(path) ? 'openai' : 'gemini';
  if (name === HOSTS.anthropic) {
    if (path === '' || path === '/v1/messages') return 'anthropic';
    return path.endsWith('/chat/completions') ? 'openai' : '';
  }
  return SERVICES.some((row) => row.kind === 'openai' && row.url && urlIs(address, row.url)) ? 'openai' : '';
}

/** The player chose the maker's service. */
export const isCloud = (cfg: Provider): boolean => cfg?.provider === 'cloud';

/** Requests reach the maker's service: by choice, or through an own provider left pointing at it. */
export const isNimblaAi = (cfg: Provider): boolean => isCloud(cfg) || NIMBLA_AI_ADDRESS.test(tidy(cfg?.url));

export const isVertex = (cfg: Provider): boolean => VERTEX_ADDRESS.test(tidy(cfg?.url));

export const addressHas = (cfg: Provider, name: string): boolean =>
  tidy(cfg?.url).toLowerCase().includes(name);

export const onWaitlist = (cfg: Provider): boolean => Boolean(cfg?.linkWait?.token);

/** The one decision of the wire kind, so that no form shows one kind while requests speak another. */
export function kindOf(cfg: Provider): WireKind {
  if (!cfg || isCloud(cfg)) return 'openai';
  return kindForUrl(cfg.url) || (cfg.kind && Object.keys(KINDS).includes(cfg.kind) ? cfg.kind : 'openai');
}

/** The typed address that every request address is made from. */
export const baseUrl = (cfg: Provider): string => nimblaHttps(tidy(cfg?.url));

/** A local server answers with the model that it has loaded, so its name may stay empty. */
export const hasModel = (cfg: Provider): boolean =>
  Boolean(cfg?.model?.trim()) || isLocalHost(host(baseUrl(cfg)));

/** The OpenAI-style chat address. */
export function apiUrl(cfg: Provider): string {
  const base = baseUrl(cfg);
  if (/\/chat\/completions$/i.test(base)) return base;
  return `${base}${API_VERSION_END.test(base) ? '' : '/v1'}/chat/completions`;
}

/** Another provider's model name never reaches the maker's service. */
export function cloudModel(cfg: Provider, model: string): string {
  if (!isNimblaAi(cfg) || NIMBLA_MODEL.test(model)) return model;
  const chosen = cfg?.cloud?.model ?? '';
  return NIMBLA_MODEL.test(chosen) ? chosen : CLOUD.model;
}

/** The service's own address, or the one that a developer has saved for it. */
const isServiceAddress = ({ url, cloud }: Readonly<Settings>): boolean =>
  NIMBLA_AI_ADDRESS.test(tidy(url)) || (Boolean(url) && url === cloud?.url);

/** A copied key may bring an invisible character or curly quotes along, which no header can carry. */
export const headerSafe = (key: string): string => key.replace(/[^\x21-\x7e]/g, '');

/** The key a request carries. The service's goes to the service alone, whoever the settings say is in use. */
export function cloudKey(cfg: Provider): string {
  const serviceKey = cfg?.cloud?.key ?? '';
  const key = cfg?.key || serviceKey;
  return key === serviceKey && !isServiceAddress(cfg ?? {}) ? '' : headerSafe(key);
}

export function waitMs(cfg: Provider, usualMs: number): number {
  const seconds = Number(cfg?.timeoutS);
  if (isCloud(cfg) || !(seconds > 0)) return usualMs;
  return clamp(Math.round(seconds), TIMEOUT_MIN_S, TIMEOUT_MAX_S) * 1000;
}
