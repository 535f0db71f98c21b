/** The phone's changes. Its boxes start empty, so only what is filled in changes. */
import { cloudPatch, cloudPickable } from '../../../ai/providers/cloud';
import { nowInUse } from '../../../ai/providers/in-use';
import { host, isCloud } from '../../../ai/providers/providers';
import { devOn } from '../../../core/build';
import { door } from '../../../core/door';
import type { Connection, Preset, Settings } from '../../../core/records/settings-record';
import { sharedCfg } from '../../../core/settings';
import { uniqueName } from '../../../screens/provider/words';
import { account } from '../account';
import { loadAiForm, useCloud, useOwn, usePreset } from '../choice';
import { setCloudModel } from '../cloud/model';
import {
  activePreset,
  BAD_ADDRESS,
  isBadAddress,
  isLive,
  ownProvider,
  plainKind,
  presetsOf,
  sendsKeyOpenly,
  waitingPlace,
  withPreset,
} from '../rules';
import {
  keyFor,
  MODEL_MAX,
  plainText,
  presetId,
  presetNamedBy,
  readArguments,
  type Typed,
} from './arguments';

type Outcome = { ok: true; id?: string; name?: string; openKey?: boolean } | { ok: false; error: string };

const refused = (error: string): Outcome => ({ ok: false, error });

/** The game's own page may stand open, and must not save over this what it still shows. */
function store(patch: Settings): void {
  door.cfg.update(patch);
  nowInUse(sharedCfg());
  loadAiForm();
}

export function providerUse(id: unknown): boolean {
  const preset = presetNamedBy(id, presetsOf(sharedCfg()));
  if (preset) usePreset(preset);
  else if (id === 'cloud') useCloud();
  else if (id === 'own') useOwn();
  else return false;
  return true;
}

function changesTo(saved: Connection, typed: Typed): Connection {
  const { url, model, kind, timeoutS } = typed;
  const key = keyFor(typed, saved);
  return {
    ...(url && { url }),
    ...(key !== (saved.key ?? '') && { key }),
    ...(model && { model }),
    ...(kind && { kind }),
    ...(timeoutS !== undefined && { timeoutS }),
  };
}

export function providerSave(args: unknown): Outcome {
  const [typed, cfg] = [readArguments(args), sharedCfg()];
  if (isBadAddress(typed.url)) return BAD_ADDRESS;
  const changes = changesTo(ownProvider(cfg), typed);
  store(isCloud(cfg) ? { own: { ...cfg.own, ...changes } } : changes);
  return { ok: true };
}

export function providerSavePreset(args: unknown): Outcome {
  const { name: typedName, asNew, was, url: typedUrl } = readArguments(args);
  if (isCloud(sharedCfg())) return refused('Switch to the custom provider first.');
  if (isBadAddress(typedUrl)) return BAD_ADDRESS;
  // After a switch in the game the phone's page still shows the preset from before, whose key belongs to it.
  const shown = presetsOf(sharedCfg()).find(({ name }) => name === was);
  if (shown && !isLive(shown, sharedCfg())) usePreset(shown);
  providerSave(args);
  const { url, key = '', model = '', kind, timeoutS } = sharedCfg();
  const wanted = typedName || host(url);
  if (!url) return refused('Add an API base URL first.');
  if (!wanted) return refused('Give it a name.');
  const earlier = presetsOf(sharedCfg());
  const name = asNew ? uniqueName(wanted, earlier) : wanted;
  const preset: Preset = { name, url, key, model, kind: plainKind(kind), ...(timeoutS && { timeoutS }) };
  const presets = withPreset(earlier, preset, asNew ? '' : was);
  store({ presets });
  return {
    ok: true,
    id: presetId(preset, presets.length - 1),
    name,
    ...(sendsKeyOpenly(preset) && { openKey: true }),
  };
}

function cloudWith(saved: Settings['cloud'], { url, key, model, tier, reset }: Typed): Settings['cloud'] {
  const cloud = {
    ...saved,
    ...(reset && { url: '', model: '' }),
    ...(url && { url }),
    ...(model && { model }),
  };
  if (key && key !== cloud.key) {
    // Another key is no longer the membership's.
    delete cloud.keyOk;
    delete cloud.tier;
    cloud.key = key;
  }
  return tier ? account.patTierFit({ ...cloud, tier }) : cloud;
}

/** Outside developer mode a phone may only hand over a key and a tier. */
export function providerCloudSave(args: unknown): Outcome {
  const [typed, cfg] = [readArguments(args), sharedCfg()];
  if (isBadAddress(typed.url)) return BAD_ADDRESS;
  const oldKey = cfg.cloud?.key;
  const hadPlace = waitingPlace(cfg).waiting;
  const cloud = cloudWith(cfg.cloud, devOn() ? typed : { ...typed, url: '', model: '', reset: false });
  door.cfg.update({ ...cloudPatch(cfg, cloud), ...(typed.key && hadPlace && { linkWait: null }) });
  if (typed.key) account.keyStored({ replaced: Boolean(oldKey) && typed.key !== oldKey });
  return { ok: true };
}

export function providerDelete(id: unknown): boolean {
  const presets = presetsOf(sharedCfg());
  const doomed = presetNamedBy(id, presets);
  if (doomed) store({ presets: presets.filter((preset) => preset !== doomed) });
  return doomed !== undefined;
}

export function providerSetModel(name: unknown): boolean {
  const [model, cfg] = [plainText(name, MODEL_MAX), sharedCfg()];
  if (!model) return false;
  // The phone may still show the service's models after a switch in the game. The own provider has none of them.
  if (isCloud(cfg) || cloudPickable([model]).length > 0) setCloudModel(model);
  else {
    // The preset in use goes along, so that it stays the one in use.
    const active = activePreset(cfg);
    const presets = presetsOf(cfg).map((preset) =>
      preset.name === active?.name ? { ...preset, model } : preset,
    );
    store(active ? { model, presets } : { model });
  }
  return true;
}
