/** What the game asks the service with its key, for its own screens and for the phone's. */
import { CLOUD } from '../../../ai/providers/cloud';
import { isCloud } from '../../../ai/providers/providers';
import { door } from '../../../core/door';
import { log } from '../../../core/log';
import { sharedCfg } from '../../../core/settings';
import { askService } from '../../../screens/account/api';
import { NO_STRIKES, type StrikesAnswer, stClean } from '../../../screens/account/rules/strikes';
import { LINK_TIERS, patTierFit } from '../../../screens/account/rules/tiers';
import { cleanUsage, NO_KEY, type UsageAnswer } from '../../../screens/account/rules/usage';
import { kdTake } from '../../../screens/account/state/key';
import { drawLinkRows } from '../../../screens/account/state/redraw';
import { drawProvider } from '../../provider/cloud/draw';
import { privKey } from '../saved-key';

/** The label that was saved with the key goes out of date when the member changes tiers. */
function usSyncTier(slug: string): void {
  const [cfg, tier] = [sharedCfg(), LINK_TIERS.get(slug)];
  const cloud = patTierFit({ ...cfg.cloud, tier });
  const modelDropped = cloud.model !== cfg.cloud?.model;
  if (!tier || (tier === cfg.cloud?.tier && !modelDropped)) return;
  door.cfg.update({ cloud, ...(modelDropped && isCloud(cfg) && { model: CLOUD.model }) });
  log.info('link', 'tier label refreshed from the server', { tier });
  if (modelDropped) {
    log.info('settings', 'Cloud model back to the built-in one: the tier has no Altavo');
    drawProvider();
  }
  drawLinkRows();
}

export async function usageApi(): Promise<UsageAnswer> {
  const key = privKey();
  if (!key) return NO_KEY;
  const { status, body: raw } = await kdTake(() => askService('/usage', { key }));
  const body = cleanUsage(raw, Date.now());
  if (status === 200 && key === privKey()) usSyncTier(body.tier ?? '');
  return { status, body };
}

/** Its answer says nothing of whether the key works, so it is not judged. */
export async function strikesApi(): Promise<StrikesAnswer> {
  if (!privKey()) return NO_STRIKES;
  const { status, body } = await askService('/privacy/status?view=strikes', { key: privKey() });
  return { status, body: status === 200 ? stClean(body) : null };
}
