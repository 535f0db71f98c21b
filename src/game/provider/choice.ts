/** Switching between the maker's service and the own provider. The live connection always describes the one in use. */
import { cloudCfg } from '../../ai/providers/cloud';
import { isCloud } from '../../ai/providers/providers';
import { setStatus } from '../../chrome/kit/states';
import { $ } from '../../core/basics/dom';
import { door } from '../../core/door';
import { log } from '../../core/log';
import type { Connection } from '../../core/records/settings-record';
import { canSaveCfg, sharedCfg } from '../../core/settings';
import { account } from './account';
import { checkCloud } from './cloud/answering';
import { developerCard, drawProvider, sayOfCloud } from './cloud/draw';
import { fillForm } from './own/form';
import { drawPresets } from './own/presets';
import { activePreset, forLog, plainKind, shownOwn } from './rules';

const CHECK_AFTER_MS = 300;
const HEARTBEAT_AFTER_MS = 400;

/** Fills the form from the settings and draws the whole screen. */
export function loadAiForm(): void {
  fillForm(shownOwn(sharedCfg()), activePreset(sharedCfg())?.name ?? '');
  setStatus($('set-status'), 'Your key stays on this PC.');
  setStatus($('preset-status'), '');
  sayOfCloud('');
  developerCard.forgetModels();
  drawPresets();
  drawProvider();
  account.drawLinkRows();
}

function keptAside({ url = '', key = '', model = '', kind, timeoutS }: Connection): Connection {
  return { url, key, model, ...(timeoutS && { timeoutS }), ...(plainKind(kind) !== 'openai' && { kind }) };
}

export function useCloud(): void {
  if (!canSaveCfg() || isCloud(sharedCfg())) return;
  const live = cloudCfg(sharedCfg());
  door.cfg.update({ ...live, provider: 'cloud', own: keptAside(sharedCfg()) });
  setTimeout(() => account.hbKick(), HEARTBEAT_AFTER_MS);
  setTimeout(checkCloud, CHECK_AFTER_MS);
  log.info('settings', 'Nimbla AI in use', forLog(live));
  loadAiForm();
  sayOfCloud(live.key ? 'Now using Nimbla AI.' : '', 'good');
}

export function useOwn(): void {
  if (!canSaveCfg() || !isCloud(sharedCfg())) return;
  setTimeout(checkCloud, CHECK_AFTER_MS);
  const { url = '', key = '', model = '', kind, timeoutS = 0 } = sharedCfg().own ?? {};
  const startedAt = Date.now();
  door.cfg.update({ provider: 'own', url, key, model, kind: plainKind(kind), timeoutS });
  const savedAt = Date.now();
  log.info('settings', 'own AI provider in use', forLog({ url, key, model }));
  loadAiForm();
  log.info('settings', 'switch to custom provider took', {
    save_ms: savedAt - startedAt,
    draw_ms: Date.now() - savedAt,
  });
  sayOfCloud(`Now using your custom provider.${url ? '' : ' Add its URL below.'}`, 'good');
}
