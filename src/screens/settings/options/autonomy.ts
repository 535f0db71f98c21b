/*
 * Ties two segment controls to rates in the shared settings and redraws them together with the
 * option switches. A tap and a redraw use the same `Setting` objects, so both go by the same
 * stored value. The taps on the switches are wired by `wireSwitches`, not here.
 */
import { drawSegments, wireSegments } from '../../../chrome/kit/segments';
import type { Setting } from '../../../chrome/kit/switch';
import { defineScreen } from '../../../chrome/screens';
import { $ } from '../../../core/basics/dom';
import { door } from '../../../core/door';
import { log } from '../../../core/log';
import { type Rate, rateOf } from '../../../core/records/settings-record';
import { canSaveCfg, sharedCfg } from '../../../core/settings';
import { syncToggles } from './switches';

const rateSetting = (key: 'textFirstRate' | 'callRate', logLine: string): Setting<Rate> => ({
  get: () => rateOf(sharedCfg(), key),
  set(rate) {
    // Checked before the write and the log line, so that a rate which cannot be saved is not
    // logged as chosen.
    if (!canSaveCfg()) return;
    door.cfg.update({ [key]: rate });
    log.info('settings', logLine, { rate });
  },
});

const textRate = rateSetting('textFirstRate', 'texting first rate');
const callRate = rateSetting('callRate', 'calling rate');

export function syncAutonomy(): void {
  syncToggles();
  drawSegments($('set-textrate'), textRate.get());
  drawSegments($('set-callrate'), callRate.get());
}

export function installAutonomyScreen(): void {
  defineScreen({ name: 'autonomy', depth: 2, redraw: syncAutonomy });
  wireSegments($('set-textrate'), textRate);
  wireSegments($('set-callrate'), callRate);
}
