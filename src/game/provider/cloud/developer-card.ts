/** Another address, key or model for the maker's service. Only a developer copy has this card. */

import { CLOUD, cloudCfg, cloudPatch, cloudPickable } from '../../../ai/providers/cloud';
import { host } from '../../../ai/providers/providers';
import { listModels } from '../../../ai/setup/models';
import { setHint } from '../../../chatkit/thread/composer/hints';
import { onTap } from '../../../chrome/kit/buttons';
import { $, setText } from '../../../core/basics/dom';
import { door } from '../../../core/door';
import { log } from '../../../core/log';
import { canSaveCfg, sharedCfg } from '../../../core/settings';
import { modelCount, pickInto, pickModel, withCurrent } from '../../../screens/provider/models';
import { tidyUrl } from '../../../screens/provider/services';
import { account } from '../account';
import { boxOf, typed } from '../own/form';
import { forLog } from '../rules';
import { runTest } from '../test';
import { developerCard, drawProvider, sayOfCloud } from './draw';
import { warmCloud } from './warm';

/**
 * Null means no list is at hand, so the next tap on Choose asks for one.
 */
let models: string[] | null = null;

const typedCloud = () => ({
  key: typed('cloud-key'),
  url: tidyUrl(typed('cloud-url')),
  model: typed('cloud-model'),
});

/** An empty box stands for the built-in address and model, and for the saved key. */
function typedConnection() {
  const cloud = typedCloud();
  // Only the key falls back here by hand; cloudCfg fills in an empty address or model.
  return cloudCfg({ cloud: { ...cloud, key: cloud.key || sharedCfg().cloud?.key } });
}

function fillBoxes(): void {
  const { url = '', key = '', model } = sharedCfg().cloud ?? {};
  boxOf('cloud-url').value = url;
  boxOf('cloud-key').value = key;
  // The model box shows the built-in name when none is saved, while an empty address box relies on
  // its hint.
  boxOf('cloud-model').value = model || CLOUD.model;
}

function saveCloud(): void {
  if (!canSaveCfg()) return;
  const cloud = typedCloud();
  // Read before the update, since both the tier check and the keyStored call compare the typed key
  // with the one saved until now.
  const { key, tier } = sharedCfg().cloud ?? {};
  // Another key is no longer the membership's.
  door.cfg.update(cloudPatch(sharedCfg(), tier && key === cloud.key ? { ...cloud, tier } : cloud));
  // Reported only for a key that is new and not empty. Saving the same key again or clearing the
  // box stays silent, and a first key counts as not replaced.
  if (cloud.key && cloud.key !== key) account.keyStored({ replaced: Boolean(key) });
  const live = cloudCfg({ cloud });
  log.info('settings', 'Nimbla AI settings saved', {
    ...forLog(live),
    custom_url: Boolean(cloud.url),
    custom_model: Boolean(cloud.model),
  });
  drawProvider();
  sayOfCloud(`Saved. Using ${host(live.url)} · ${live.model}.`, 'good');
}

function useBuiltIn(): void {
  boxOf('cloud-url').value = '';
  boxOf('cloud-model').value = '';
  // Saving reads the boxes again, so they must be emptied first. The key box is left as it is, so
  // the key survives the reset.
  saveCloud();
}

async function loadModels(): Promise<void> {
  const { url } = typedConnection();
  setText($('cloud-connect'), 'Loading...');
  const { ok, status, error, models: listed } = await listModels({ url, key: typed('cloud-key') });
  setText($('cloud-connect'), 'Load models');
  log.info('settings', `Cloud model list ${ok ? 'loaded' : 'failed'}`, {
    host: host(url),
    status,
    models: listed.length,
    error,
  });
  // A failed load also drops the older list, which may belong to another address.
  models = ok ? listed : null;
  if (!ok) sayOfCloud(error ?? '', 'bad');
  else
    sayOfCloud(
      `${modelCount(listed.length)}: ${listed.length === 1 ? listed[0] : 'tap Choose next to Model'}.`,
    );
}

async function chooseCloudModel(): Promise<void> {
  if (!models) {
    sayOfCloud('Loading models...', 'busy');
    const list = await listModels(typedConnection());
    // On success there is no error, and the empty text clears the loading note.
    sayOfCloud(list.error ?? '', 'bad');
    const pickable = cloudPickable(list.models);
    // Returns before the list is kept, so models stays null and the next tap asks again.
    if (pickable.length === 0) return;
    models = pickable;
  }
  const { model: current } = typedConnection();
  models = withCurrent(models, current);
  pickModel({
    title: 'Cloud models',
    models,
    current,
    labelled: true,
    onPick: pickInto(boxOf('cloud-model'), sayOfCloud),
  });
}

export function installDeveloperCard(): void {
  // Hands these two to the shared developerCard, through which other screens reach the card
  // without importing it.
  developerCard.join({
    fillBoxes,
    // Called whenever the provider form is loaded again, so a list fetched under earlier settings
    // is not offered afterwards.
    forgetModels() {
      models = null;
    },
  });
  setHint(boxOf('cloud-url'), CLOUD.url);
  onTap($('cloud-choose'), chooseCloudModel);
  onTap($('cloud-connect'), loadModels);
  // Tests what stands in the boxes, saved or not. The provider is set to cloud explicitly, so the
  // test does not depend on which one is in use.
  onTap($('cloud-test'), (button) =>
    runTest({ ...typedConnection(), provider: 'cloud' }, sayOfCloud, button),
  );
  onTap($('cloud-warm'), () => warmCloud('manual'));
  onTap($('cloud-reset'), useBuiltIn);
  onTap($('cloud-save'), saveCloud);
}
