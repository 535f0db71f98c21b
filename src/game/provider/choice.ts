/** Who writes the replies changes only here, by a choice. The live connection always describes the one in use. */
import { cloudCfg } from '../../ai/providers/cloud';
import { nowInUse } from '../../ai/providers/in-use';
import { host, isCloud } from '../../ai/providers/providers';
import { requestUrl } from '../../ai/providers/wire';
import { setStatus } from '../../chrome/kit/states';
import { $ } from '../../core/basics/dom';
import { door } from '../../core/door';
import { log } from '../../core/log';
import type { Connection, Preset, Settings } from '../../core/records/settings-record';
import { canSaveCfg, sharedCfg } from '../../core/settings';
import { savedPresetWords, uniqueName } from '../../screens/provider/words';
import { applyServiceStatus } from '../../screens/status/status';
import { account } from './account';
import { checkCloud, drawLimitBanner } from './cloud/answering';
import { developerCard, drawProvider, sayOfCloud } from './cloud/draw';
import { dropTyped, fillForm, form, formCfg, formSaved, refuseAddress, say, typed } from './own/form';
import { drawPresets } from './own/presets';
import {
  activePreset,
  forLog,
  NAME_MAX,
  ownInUse,
  plainKind,
  presetsOf,
  sendsKeyOpenly,
  shownOwn,
  withPreset,
} from './rules';
import { dropTest } from './test';

const CHECK_AFTER_MS = 300;
const HEARTBEAT_AFTER_MS = 400;

/** The service was in use when the player chose an own provider here. */
const page = { leftService: false };

/** Fills the form from the settings and draws the whole screen. */
export function loadAiForm(): void {
  fillForm(shownOwn(sharedCfg()), activePreset(sharedCfg())?.name ?? '');
  say('');
  setStatus($('preset-status'), '');
  sayOfCloud('');
  developerCard.forgetModels();
  drawPresets(usePreset);
  drawProvider();
  account.drawLinkRows();
}

function switched(): void {
  drawLimitBanner();
  applyServiceStatus();
  setTimeout(checkCloud, CHECK_AFTER_MS);
  loadAiForm();
}

function keptAside({ url = '', key = '', model = '', kind, timeoutS }: Connection): Connection {
  return { url, key, model, ...(timeoutS && { timeoutS }), ...(plainKind(kind) !== 'openai' && { kind }) };
}

export function useCloud(): void {
  if (!canSaveCfg() || isCloud(sharedCfg())) return;
  const live = cloudCfg(sharedCfg());
  door.cfg.update({ ...live, provider: 'cloud', own: keptAside(sharedCfg()) });
  nowInUse(sharedCfg());
  setTimeout(() => account.hbKick(), HEARTBEAT_AFTER_MS);
  log.info('settings', 'Nimbla AI in use', forLog(live));
  switched();
  sayOfCloud(live.key ? 'Now using Nimbla AI.' : '', 'good');
}

/** Also ends a switch to the service that was made elsewhere since the player began to choose. */
function takeOwn(connection: Connection, more?: Settings): void {
  const wasCloud = isCloud(sharedCfg());
  const startedAt = Date.now();
  door.cfg.update({ ...ownInUse(connection), ...more });
  nowInUse(sharedCfg());
  if (!wasCloud) return;
  const savedAt = Date.now();
  log.info('settings', 'own AI provider in use', forLog(ownInUse(connection)));
  switched();
  log.info('settings', 'switch to custom provider took', {
    save_ms: savedAt - startedAt,
    draw_ms: Date.now() - savedAt,
  });
}

export function useOwn(): void {
  if (!canSaveCfg() || !isCloud(sharedCfg())) return;
  takeOwn(sharedCfg().own ?? {});
  sayOfCloud(`Now using your custom provider.${sharedCfg().url ? '' : ' Add its URL below.'}`, 'good');
}

export function chooseOwn(): void {
  page.leftService ||= isCloud(sharedCfg());
  useOwn();
}

/** The player leaves the page. After a mere look at the own provider, which has no address, the service writes on. */
export function leaveChoice(): void {
  if (page.leftService && !sharedCfg().url) useCloud();
  page.leftService = false;
}

export function usePreset(preset: Preset): void {
  if (!canSaveCfg()) return;
  takeOwn(preset);
  // What was typed or tested for the provider before it is not this one's.
  dropTyped();
  dropTest();
  fillForm(ownInUse(preset), preset.name);
  drawPresets(usePreset);
  setStatus($('preset-status'), `Now using "${preset.name}".`, 'good');
  say('Saved.', 'good');
  log.info('settings', 'AI preset in use', forLog(ownInUse(preset)));
}

/** Save replaces the preset that the form was loaded from; Save as new leaves it alone. */
export function saveSettings(asNew: boolean): void {
  if (!canSaveCfg()) return say('Settings are unavailable right now.', 'bad');
  if (refuseAddress()) return;
  const live = formCfg();
  const presets = presetsOf(sharedCfg());
  const wanted = typed('set-name').slice(0, NAME_MAX) || host(live.url);
  const name = live.url && (asNew ? uniqueName(wanted, presets) : wanted);
  const saved = { name, ...live };
  takeOwn(live, name ? { presets: withPreset(presets, saved, asNew ? '' : form.editing) } : {});
  formSaved(live, name);
  // The note of the switch may still be asking for an address.
  if (name) sayOfCloud('');
  const words = savedPresetWords({ name, asNew, openKey: sendsKeyOpenly(live) });
  say(name ? words : 'Saved. Add an API URL to enable replies.', 'good');
  drawPresets(usePreset);
  log.info('settings', 'AI settings saved', {
    ...forLog(live),
    request_url: live.url && requestUrl(live),
    kind: live.url && live.kind,
  });
}
