/*
 * Sets up the Settings list and the option screens below it. `installSettings` belongs to
 * start-up, because it adds listeners; after that, a redraw only refreshes the values beside the
 * rows. Rows that other modules fill in follow through `settingsShown`, which runs when the list
 * is shown and whenever `renderSettings` is called.
 */
import { CLOUD } from '../../ai/providers/cloud';
import { host as hostOf, isCloud } from '../../ai/providers/providers';
import { onTap } from '../../chrome/kit/buttons';
import { nav } from '../../chrome/nav';
import { defineScreen, type ScreenName } from '../../chrome/screens';
import { wantsDark } from '../../chrome/theme';
import { $, setHidden, setText } from '../../core/basics/dom';
import { BUILD_NO, VERSION } from '../../core/build';
import { settingsShown } from '../../core/lifecycle';
import { isOn } from '../../core/records/settings-record';
import { sharedCfg } from '../../core/settings';
import type { HostName } from '../../core/wiring';
import { installAutonomyScreen } from './options/autonomy';
import { installConversations } from './options/conversations';
import { wireSwitches } from './options/switches';

export function providerName(): string {
  const cfg = sharedCfg();
  // The cloud service goes by its own name and another provider by the host of its address. An
  // address that yields no host reads "Not set up".
  return isCloud(cfg) ? CLOUD.name : hostOf(cfg.url ?? '') || 'Not set up';
}

/**
 * The troubleshooting screen uses this too, so both places show the same word.
 */
export const backupWord = (): string => (isOn(sharedCfg(), 'autoBackup') ? 'Automatic' : 'Off');

function drawValues(): void {
  setText($('set-backup-value'), backupWord());
  setText($('set-ai-value'), providerName());
  setText($('set-theme-value'), wantsDark() ? 'Dark' : 'Light');
}

export function renderSettings(): void {
  drawValues();
  settingsShown.run();
}

/** Whatever on a shared screen is marked `data-host` shows in that host only. */
function showOwnRows(here: HostName): void {
  for (const part of document.querySelectorAll<HTMLElement>('[data-host]'))
    setHidden(part, part.dataset.host !== here);
  // In the game the row stays in view but carries the `soon` class, and the options test expects a
  // tap there to leave the Settings list open.
  $('set-voiceprov-row').classList.toggle('soon', here === 'game');
}

/** The Settings list, and the pages that are nothing but options. */
export function installSettings(here: HostName): void {
  showOwnRows(here);
  setText($('about-build-val'), VERSION);
  setText($('about-build-sub'), `Build ${BUILD_NO}`);
  // Each of the rows that belong to others has a way of its own to follow what changes.
  defineScreen({ name: 'settings', onShow: () => settingsShown.run(), redraw: drawValues });
  defineScreen({ name: 'credits' });
  // The target comes from the row's own `data-go`, so it must be the name of a defined screen.
  for (const row of $('scr-settings').querySelectorAll<HTMLElement>('[data-go]')) {
    onTap(row, () => nav(row.dataset.go as ScreenName));
  }
  // This looks up the switch rows in the document once, so they have to exist by now.
  wireSwitches();
  installConversations();
  installAutonomyScreen();
}
