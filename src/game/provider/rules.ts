/** The player's own provider and its presets in the settings record. Both the game's form and the phone's page edit by these. */

import {
  host,
  isCloud,
  isLocalHost,
  isNimblaAi,
  kindOf,
  TIMEOUT_MAX_S,
  TIMEOUT_MIN_S,
} from '../../ai/providers/providers';
import { clamp } from '../../core/basics/numbers';
import { isRecord, plainDigits } from '../../core/basics/text';
import type { ProviderInfo } from '../../core/records/provider-info';
import type { Connection, Preset, Settings, WireKind } from '../../core/records/settings-record';
import { uniqueName } from '../../screens/provider/words';

type Cfg = Readonly<Settings>;

export const NAME_MAX = 40;
const WEB_ADDRESS = /^https?:\/\/\S+$/i;

export const BAD_ADDRESS = { ok: false, error: 'The address should start with http:// or https://' } as const;

export const isBadAddress = (url: string): boolean => url !== '' && !WEB_ADDRESS.test(url);

const isOpen = (url = ''): boolean => /^http:/i.test(url);

/** A key travels unencrypted beyond the player's own network. */
export const sendsKeyOpenly = ({ url, key }: Connection): boolean =>
  Boolean(key) && isOpen(url) && !isLocalHost(host(url));

/** A key that was saved for an encrypted address never goes to one that is not, whoever stands behind it. */
export const losesEncryption = (saved: string | undefined, url: string): boolean =>
  /^https:/i.test(saved ?? '') && isOpen(url);

/** One that was saved without a name goes by its place, in both hosts. */
export function presetsOf({ presets }: Cfg): Preset[] {
  const saved: Preset[] = Array.isArray(presets) ? presets.filter(isRecord) : [];
  return saved.map((preset, index) =>
    preset.name ? preset : { ...preset, name: uniqueName(`Provider ${index + 1}`, saved) },
  );
}

/** Any other word, and none, speaks the OpenAI way. */
export const plainKind = (kind: unknown): WireKind =>
  kind === 'anthropic' || kind === 'gemini' ? kind : 'openai';

/** The own provider: the live one, or the one kept aside while the maker's service is in use. */
export const ownProvider = (cfg: Cfg): Connection => (isCloud(cfg) ? (cfg.own ?? {}) : cfg);

/** The same as a form shows it: nothing of the maker's service passes for a custom provider. */
export function shownOwn(cfg: Cfg): Connection {
  const { url, key, model, kind, timeoutS } = ownProvider(cfg);
  if (isNimblaAi({ url })) return { kind };
  return { url, key, model: /^nimbla-/i.test(model ?? '') ? '' : model, kind, timeoutS };
}

export const isLive = (preset: Preset, live: Cfg): boolean =>
  (['url', 'key', 'model'] as const).every((field) => (preset[field] ?? '') === (live[field] ?? '')) &&
  plainKind(preset.kind) === plainKind(live.kind);

export const activePreset = (cfg: Cfg): Preset | undefined =>
  presetsOf(cfg).find((preset) => isLive(preset, cfg));

/** Whole seconds; 0 is the usual wait. */
export function timeoutTyped(typed: unknown): number {
  const seconds = Math.round(Number(plainDigits(String(typed))));
  return seconds > 0 ? clamp(seconds, TIMEOUT_MIN_S, TIMEOUT_MAX_S) : 0;
}

/** The saved preset goes last, in place of its namesake and of the one that it was edited from. */
export const withPreset = (presets: readonly Preset[], saved: Preset, was: string): Preset[] => [
  ...presets.filter(({ name }) => name !== saved.name && name !== was),
  saved,
];

/** The patch that puts an own provider into use, also one that was saved with no kind or a wrong one. */
export const ownInUse = ({ url = '', key = '', model = '', kind, timeoutS }: Connection) => ({
  provider: 'own' as const,
  url,
  key,
  model,
  kind: kindOf({ url, kind }),
  timeoutS: timeoutS || 0,
});

const wholeCount = (value: unknown): number =>
  typeof value === 'number' ? Math.max(0, Math.floor(value) || 0) : 0;

/** The place in the service's line, without its token. */
export const waitingPlace = ({ linkWait }: Cfg): ProviderInfo['linkWait'] => ({
  waiting: typeof linkWait?.token === 'string' && linkWait.token !== '',
  position: wholeCount(linkWait?.position),
  present: wholeCount(linkWait?.present),
  inLine: wholeCount(linkWait?.inLine),
});

/** What the log may know of a connection. */
export const forLog = ({ url, model, key }: Connection) => ({
  host: host(url),
  model,
  key_set: Boolean(key),
});
