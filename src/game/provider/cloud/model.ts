/*
 * Lets the cloud's model be chosen and stores the choice. pickCloudModel loads the list and opens
 * the picker, and a pick that differs from the current model goes to setCloudModel, which writes
 * the settings and redraws the screen. The settings are read anew at each step, because they can
 * change while the list loads.
 */
import { CLOUD, cloudCfg, cloudPickable } from '../../../ai/providers/cloud';
import { isCloud } from '../../../ai/providers/providers';
import { listModels } from '../../../ai/setup/models';
import { route } from '../../../chrome/screens';
import { door } from '../../../core/door';
import { log } from '../../../core/log';
import { canSaveCfg, sharedCfg } from '../../../core/settings';
import { pickModel, withCurrent } from '../../../screens/provider/models';
import { account } from '../account';
import { drawProvider, sayOfCloud } from './draw';

export function setCloudModel(model: string): void {
  if (!canSaveCfg()) return;
  // Picking the default, CLOUD.model, is stored as an empty string. Any other name is stored as it
  // is.
  const cloud = { ...sharedCfg().cloud, model: model === CLOUD.model ? '' : model };
  // The top-level `model` belongs to the provider in use. It changes along only while that is the
  // cloud; otherwise the own provider would lose its model.
  door.cfg.update(isCloud(sharedCfg()) ? { cloud, model } : { cloud });
  log.info('settings', 'Cloud model picked', { model });
  drawProvider();
}

/** Players pick the service's model from its list, and never type one. */
export async function pickCloudModel(): Promise<void> {
  sayOfCloud('Loading models...', 'busy');
  const service = cloudCfg(sharedCfg());
  const list = await listModels(service);
  // Without an error this writes an empty line, which clears "Loading models...".
  sayOfCloud(list.error ?? '', 'bad');
  if (list.ok) account.patSeenModels(service.key, list.models);
  // The player may have left the screen during the request. The seen models are recorded by then,
  // but no picker opens over another screen.
  if (route.screen !== 'ai') return;
  const current = cloudCfg(sharedCfg()).model;
  pickModel({
    title: 'Model',
    models: withCurrent(cloudPickable(list.models), current),
    current,
    labelled: true,
    onPick: (model) => model !== current && setCloudModel(model),
  });
}
