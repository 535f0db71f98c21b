/** The status banner's lines about the maker's service. The phone app is told of both by the game. */
import { limit } from '../../../ai/failures/limits';
import { isCloud } from '../../../ai/providers/providers';
import { listModels } from '../../../ai/setup/models';
import { drawCloudLine, drawLimitLine } from '../../../chrome/notices/service-lines';
import { log } from '../../../core/log';
import { sharedCfg } from '../../../core/settings';
import { cloudOnFreshPage, cloudOnPage } from '../../../screens/status/page';
import { account } from '../account';

const STATUS_SLOW_MS = 4000;

/** Empty while the service is not watched. */
type CloudState = '' | 'up' | 'slow' | 'down';

const cloudStatus = { state: '' as CloudState, checking: false };

/** A service that refuses the key has answered, and the chat itself says what is wrong. */
export function stateOf({ ok, status }: { ok: boolean; status?: number }, ms: number): CloudState {
  if (ok) return ms > STATUS_SLOW_MS ? 'slow' : 'up';
  return !status || status >= 500 ? 'down' : 'up';
}

export function drawServiceStatus(): void {
  const state = isCloud(sharedCfg()) && (account.hbDown() ? 'down' : cloudStatus.state);
  drawCloudLine(state === 'down' && cloudOnPage() === 'maint' ? 'maint' : state);
}

/** Asks for the model list, which costs the player nothing. */
export async function checkCloud(): Promise<void> {
  const cfg = sharedCfg();
  if (!isCloud(cfg)) {
    cloudStatus.state = '';
    return drawServiceStatus();
  }
  if (cloudStatus.checking || !cfg.key || account.hbHolding()) return;
  cloudStatus.checking = true;
  const { key } = cfg;
  const askedAt = Date.now();
  const list = await listModels(cfg);
  const ms = Date.now() - askedAt;
  const state = stateOf(list, ms);
  if (list.ok) account.patSeenModels(key, list.models);
  if (state !== cloudStatus.state)
    log.info('cloud', `Nimbla AI status: ${state}`, { status: list.status ?? 0, ms });
  Object.assign(cloudStatus, { state, checking: false });
  drawServiceStatus();
}

/** Seconds left of the service's message limit. It holds nobody up who has an own provider in use. */
const limitLeft = (): number | undefined => (isCloud(sharedCfg()) ? limit()?.secs : undefined);

export const drawLimitBanner = (): void => drawLimitLine(limitLeft());

/** What the phone app's status banner needs. */
export function serviceStatus() {
  const state = cloudOnFreshPage() === 'maint' ? 'maint' : cloudStatus.state;
  return { cloud: isCloud(sharedCfg()) ? state : '', limit: limitLeft() ?? 0, ...account.banners() };
}
