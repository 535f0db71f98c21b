/*
 * Shows the saved presets as a card and deletes them on request. drawPresets turns each preset
 * into a row with its own actions: `use` comes from the caller, while `remove` updates the
 * settings and draws the card again with the same `use`.
 */
import { host } from '../../../ai/providers/providers';
import { setStatus } from '../../../chrome/kit/states';
import { $ } from '../../../core/basics/dom';
import { door } from '../../../core/door';
import { log } from '../../../core/log';
import type { Preset } from '../../../core/records/settings-record';
import { sharedCfg } from '../../../core/settings';
import { drawPresetCard, type ShownPreset } from '../../../screens/provider/preset-card';
import { activePreset, presetsOf } from '../rules';

function removePreset({ name }: Preset): void {
  // The name identifies a preset. Only the list is written, so the connection in use keeps its
  // address, key and model even when its preset goes.
  const presets = presetsOf(sharedCfg()).filter((preset) => preset.name !== name);
  door.cfg.update({ presets });
  log.info('settings', 'AI preset deleted', { presets: presets.length });
  setStatus($('preset-status'), `Deleted "${name}".`);
}

export function drawPresets(use: (preset: Preset) => void): void {
  // Passed on as a function, so each call builds the rows from the settings of that moment.
  const shown = (): ShownPreset[] =>
    presetsOf(sharedCfg()).map((preset) => ({
      name: preset.name,
      host: host(preset.url),
      model: preset.model,
      active: preset.name === activePreset(sharedCfg())?.name,
      use: () => use(preset),
      remove() {
        removePreset(preset);
        drawPresets(use);
      },
    }));
  drawPresetCard($('preset-sec'), $('preset-list'), shown);
}
