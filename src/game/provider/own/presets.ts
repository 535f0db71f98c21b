import { host } from '../../../ai/providers/providers';
import { requestUrl } from '../../../ai/providers/wire';
import { setStatus } from '../../../chrome/kit/states';
import { $ } from '../../../core/basics/dom';
import { door } from '../../../core/door';
import { log } from '../../../core/log';
import type { Preset } from '../../../core/records/settings-record';
import { canSaveCfg, sharedCfg } from '../../../core/settings';
import { drawPresetCard, type ShownPreset } from '../../../screens/provider/preset-card';
import { savedPresetWords } from '../../../screens/provider/words';
import { activePreset, connectionOf, forLog, NAME_MAX, presetsOf, uniqueName, withPreset } from '../rules';
import { dropTyped, fillForm, form, formCfg, formSaved, say, typed } from './form';

function removePreset({ name }: Preset): void {
  const presets = presetsOf(sharedCfg()).filter((preset) => preset.name !== name);
  door.cfg.update({ presets });
  log.info('settings', 'AI preset deleted', { presets: presets.length });
  drawPresets();
  setStatus($('preset-status'), `Deleted "${name}".`);
}

const shownPresets = (): ShownPreset[] =>
  presetsOf(sharedCfg()).map((preset) => ({
    name: preset.name,
    host: host(preset.url),
    model: preset.model,
    active: preset.name === activePreset(sharedCfg())?.name,
    use: () => usePreset(preset),
    remove: () => removePreset(preset),
  }));

export const drawPresets = (): void => drawPresetCard($('preset-sec'), $('preset-list'), shownPresets);

export function usePreset(preset: Preset): void {
  if (!canSaveCfg()) return;
  const live = connectionOf(preset);
  door.cfg.update(live);
  // What was typed for the provider before it is not this one's.
  dropTyped();
  fillForm(live, preset.name);
  drawPresets();
  setStatus($('preset-status'), `Now using "${preset.name}".`, 'good');
  setStatus($('set-status'), 'Saved.', 'good');
  log.info('settings', 'AI preset in use', forLog(live));
}

/** Save replaces the preset that the form was loaded from; Save as new leaves it alone. */
export function saveSettings(asNew: boolean): void {
  if (!canSaveCfg()) return say('Settings are unavailable right now.', 'bad');
  const live = formCfg();
  const presets = presetsOf(sharedCfg());
  const wanted = typed('set-name').slice(0, NAME_MAX) || host(live.url);
  const name = live.url && (asNew ? uniqueName(wanted, presets) : wanted);
  if (name) {
    door.cfg.update({ ...live, presets: withPreset(presets, { name, ...live }, asNew ? '' : form.editing) });
  } else door.cfg.update(live);
  formSaved(name);
  // The note of the switch may still be asking for an address.
  if (name) setStatus($('cloud-status'), '');
  say(name ? savedPresetWords(name, asNew) : 'Saved. Add an API URL to enable replies.', 'good');
  drawPresets();
  log.info('settings', 'AI settings saved', {
    ...forLog(live),
    request_url: live.url && requestUrl(live),
    kind: live.url && live.kind,
  });
}
