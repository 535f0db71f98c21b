/** The phone's questions. No answer holds an address, a key, a token or a provider's own words. */
import { CLOUD, cloudCfg, keyTag } from '../../../ai/providers/cloud';
import { host, isCloud, kindOf } from '../../../ai/providers/providers';
import { testModel } from '../../../ai/setup/connection-test';
import { listModels } from '../../../ai/setup/models';
import { devOn } from '../../../core/build';
import type { ProviderInfo, ProviderOption } from '../../../core/records/provider-info';
import type { Connection, Settings } from '../../../core/records/settings-record';
import { sharedCfg } from '../../../core/settings';
import { withCurrent } from '../../../screens/provider/models';
import { account } from '../account';
import {
  BAD_ADDRESS,
  isBadAddress,
  isLive,
  ownProvider,
  plainKind,
  presetsOf,
  shownOwn,
  waitingPlace,
} from '../rules';
import { keyFor, presetId, presetNamedBy, readArguments, type Typed } from './arguments';

const MODELS_SENT = 300;

type Cfg = Readonly<Settings>;

/**
 * The wire kind goes out as `type`. The callers spread this last into options whose `kind` says
 * "preset" or "custom", and a `kind` from here would overwrite that.
 */
const told = ({ url, key, model = '', kind }: Connection) => ({
  type: kindOf({ url, kind }),
  model,
  host: host(url),
  keySet: Boolean(key),
});

/**
 * `model` is the one that cloudCfg settles on, while `custom` looks only at what is saved. Without
 * any cloud settings, `needsKey` is true, `custom` is false and `tier` is empty.
 */
function cloudOption(cfg: Cfg): ProviderOption {
  const { url, key, model, tier } = cfg.cloud ?? {};
  return {
    id: 'cloud',
    kind: 'cloud',
    name: CLOUD.name,
    model: cloudCfg(cfg).model,
    active: isCloud(cfg),
    needsKey: !key,
    host: host(url),
    keySet: Boolean(key),
    keyTag: keyTag(key),
    custom: Boolean(url || model),
    tier: String(tier ?? ''),
  };
}

/**
 * Each preset's id carries its position and name, such as "preset:2:Home", and the later calls
 * find the preset again by it.
 */
export function providerInfo(): ProviderInfo {
  const cfg = sharedCfg();
  const presets = presetsOf(cfg).map(
    (preset, index): ProviderOption => ({
      id: presetId(preset, index),
      kind: 'preset',
      name: preset.name,
      active: !isCloud(cfg) && isLive(preset, cfg),
      ...told(preset),
    }),
  );
  // The own provider counts as active only when neither the cloud nor a preset does. Once a live
  // connection no longer matches its preset, the mark moves here.
  const active = !isCloud(cfg) && !presets.some((preset) => preset.active);
  const own: ProviderOption = {
    id: 'own',
    kind: 'custom',
    name: 'Custom provider',
    active,
    ...told(shownOwn(cfg)),
  };
  return { options: [cloudOption(cfg), own, ...presets], linkWait: waitingPlace(cfg), ...account.keyState() };
}

/** What was typed on the phone, laid over the saved provider that `id` names, or else over `usual`. */
function connectionFor(typed: Typed, cfg: Cfg, usual: Connection) {
  // A preset that was deleted meanwhile is no reason to take what was typed for it to the maker's service.
  const isOwn = typed.id !== '' && typed.id !== 'cloud';
  // The ids "" and "cloud" match no preset and fall to `usual`. "own" falls to the own provider,
  // and so does "preset:3:Home" once no preset is called Home.
  const base = presetNamedBy(typed.id, presetsOf(cfg)) ?? (isOwn ? ownProvider(cfg) : usual);
  // A developer may try the service's key at another address, but never the own provider's.
  const developerTry = devOn() && typed.id === 'cloud' && base.key === cloudCfg(cfg).key;
  // keyFor holds back the saved key when the typed address leads elsewhere. For a developer's try
  // it is given an empty address, so the service's key goes along. If `base` is the own provider
  // with a different key, the typed address stays in and another host gets an empty key.
  return {
    url: typed.url || base.url,
    key: keyFor(developerTry ? { ...typed, url: '' } : typed, base),
    model: base.model ?? '',
    kind: plainKind(typed.kind ?? base.kind),
  };
}

/**
 * Called without arguments, every typed field is empty, so this lists the models of the connection
 * in use.
 */
export async function providerModels(args?: unknown) {
  const [typed, cfg] = [readArguments(args), sharedCfg()];
  const connection = connectionFor(typed, cfg, isCloud(cfg) ? cloudCfg(cfg) : cfg);
  const { ok, models } = await listModels(connection);
  const current = connection.model;
  // The cut comes before withCurrent, so a current model beyond the first 300 can still be put in.
  return {
    ok,
    models: withCurrent(models.slice(0, MODELS_SENT), current),
    current,
    error: ok ? '' : 'Could not load the model list.',
  };
}

export async function providerTest(args?: unknown) {
  const [typed, cfg] = [readArguments(args), sharedCfg()];
  if (isBadAddress(typed.url)) return { ok: false, reply: '', ms: 0, why: BAD_ADDRESS.error };
  // An empty id means the provider in use, so it counts as the cloud only while the cloud is in
  // use.
  const cloud = typed.id === 'cloud' || (!typed.id && isCloud(cfg));
  const connection = connectionFor(typed, cfg, cloud ? cloudCfg(cfg) : cfg);
  // The saved tier belongs to the saved key and address. It goes along only when neither was typed
  // and the cloud is in use.
  const asSaved = cloud && isCloud(cfg) && !typed.url && !typed.key;
  const { ok, reply, ms, why } = await testModel({
    ...connection,
    model: typed.model || connection.model,
    provider: cloud ? 'cloud' : 'own',
    ...(asSaved && { cloud: { tier: cfg.cloud?.tier } }),
  });
  return { ok, reply, ms: Math.round(ms), why };
}
