/*
 * Runs the backup page: it makes, lists, restores and deletes backups of saves, and puts backed-up
 * settings back. The work on backups is done by `services.HalcyraBackup`, and the outcome goes
 * through `report` to the one status line that all actions share. Whatever deletes or replaces
 * something asks the player first. `pickBackup` gathers both kinds of backup into one list, and
 * each entry leads to its own question and then to its own restore.
 */
import { askConfirm } from '../../chrome/dialogs/confirm';
import { openPicker } from '../../chrome/dialogs/picker';
import type { PickerItem } from '../../chrome/dialogs/picker-rows';
import { onTap } from '../../chrome/kit/buttons';
import { setStatus } from '../../chrome/kit/states';
import { drawSwitch } from '../../chrome/kit/switch';
import { defineScreen, route } from '../../chrome/screens';
import { applyTheme } from '../../chrome/theme';
import { guarded, orElse, sameLoad, within } from '../../core/async';
import { $, setText } from '../../core/basics/dom';
import type { Backup, BackupResult, SettingsBackup } from '../../core/brain/mod/backups';
import { copyText } from '../../core/command';
import { door } from '../../core/door';
import { saveGame, saveState } from '../../core/host-env';
import { log } from '../../core/log';
import { isOn } from '../../core/records/settings-record';
import { services } from '../../core/services';
import { canSaveCfg, sharedCfg } from '../../core/settings';
import { keyKeeper } from '../account/host';
import { backupRow, inPickerOrder, settingsPatch, sizeText, whenText } from './backup-rules';
import { FAILED } from './clear-words';
import { type Ask, askForThisSave, attempt, type Say } from './same-save';

const SETTINGS_WAIT_MS = 10_000;
const NOT_HERE = 'Only the game on your PC can do this.';

const say: Say = (words, look) => setStatus($('bk-status'), words, look);

export async function drawLastBackup(): Promise<void> {
  const backups = await orElse(() => services.HalcyraBackup?.list?.(), null);
  // A list that could not be read leaves the line as it was. Only a list without a backup of this
  // save says 'never'.
  if (!backups) return;
  const last = backups.find(({ current }) => current);
  setText($('bk-last'), `Last backup: ${last ? whenText(last.at) : 'never'}`);
}

const drawAutomatic = (): void => drawSwitch($('bk-auto'), isOn(sharedCfg(), 'autoBackup'));

/**
 * This rewrites the status line, or empties it, so a caller with something to say must say it
 * afterwards, as `flipAutomatic` and `restoreSettings` do.
 */
function drawBackup(): void {
  setText($('bk-folder'), services.HalcyraBackup?.FOLDER ?? 'Unavailable');
  drawAutomatic();
  const broughtBack = services.HalcyraChat?.restoredFromBackup?.();
  say(broughtBack ? 'Your settings were brought back from the backup when Nimbla started.' : '');
  void drawLastBackup();
}

function report(result: BackupResult | undefined, done: string): void {
  // No result at all, as when the module lacks the method, counts as a failure and gets the
  // general words.
  if (result?.ok) say(done, 'good');
  else say(result?.error || FAILED, 'bad');
  void drawLastBackup();
}

function flipAutomatic(): void {
  if (!canSaveCfg()) return;
  const autoBackup = !isOn(sharedCfg(), 'autoBackup');
  door.cfg.update({ autoBackup });
  drawBackup();
  say(autoBackup ? 'Automatic backups are on.' : 'Automatic backups are off. Back up now whenever you like.');
}

async function backUpNow(): Promise<void> {
  say('Backing up...', 'busy');
  // The chats are kept all the same when the settings cannot be.
  if (services.HalcyraChat)
    guarded('backup', 'the settings', () => services.HalcyraBackup?.backupSettings?.(sharedCfg()));
  const result = await services.HalcyraBackup?.backupSave?.('manual');
  // These words are built before the outcome is looked at. A result of 1,572,864 bytes reads '1.5
  // MB'; a missing one counts as 0 and would read '1 KB', but `report` then shows the failure
  // instead.
  report(result, `Backed up (${sizeText(result?.bytes ?? 0)}).`);
}

function copyFolder(): void {
  const path = services.HalcyraBackup?.FOLDER_PATH ?? '';
  // When copying fails, the path itself is shown, so the player can still find the folder.
  copyText({ text: path }).then(
    () => say("Copied. Paste it into File Explorer's address bar to open the folder.", 'good'),
    () => say(`Could not copy it. The folder is ${path}`, 'bad'),
  );
}

async function deleteBackups(everySave: boolean, done: string): Promise<void> {
  const result = await services.HalcyraBackup?.clearAll?.(everySave);
  // A success with a `count` of 0 deleted nothing and is told apart from a real deletion. A
  // failure shows its error in either case.
  report(result, result?.count ? done : 'There were no backups to delete.');
}

const confirmClear = () =>
  askForThisSave(say)({
    title: 'Delete all backups of this save?',
    yes: 'Delete',
    onYes: () => deleteBackups(false, 'Backups deleted.'),
  });

const confirmClearAll = () =>
  askConfirm({
    title: 'Delete the backups of every save?',
    msg: 'This includes saves you are not playing now. Your settings backup stays.',
    yes: 'Delete',
    // Every save is meant, so this question is not bound to the loaded one. The `attempt` around
    // the button covers only the opening of the question, so the deletion gets its own.
    onYes: () =>
      attempt(say, () =>
        deleteBackups(true, 'Backups of every save deleted. The game keeps the empty files in the folder.'),
      ),
  });

async function restore(backup: Backup): Promise<void> {
  // Taken before the wait. `saveState` gives the save that is loaded at the time of the call, and
  // if that has become another one during a slow restore, its `hcPrivCleared` must stay.
  const inSameSave = sameLoad();
  say('Restoring...', 'busy');
  const result = await services.HalcyraBackup?.restoreSave?.(backup);
  if (result?.ok && inSameSave() && saveState().hcPrivCleared) {
    delete saveState().hcPrivCleared;
    saveGame();
  }
  report(result, `Restored the backup from ${whenText(backup.at)}.`);
}

function confirmRestore(backup: Backup, ask: Ask): void {
  // A backup of another save is named by its label, because it would still replace the chats of
  // this one.
  const from = whenText(backup.at) + (backup.current ? '' : ` (${backup.label})`);
  ask({
    title: 'Restore this backup?',
    msg: `This replaces all of this save's chats, profiles, nicknames and memories with the backup from ${from}. Anything newer is lost.`,
    yes: 'Restore',
    onYes: () => restore(backup),
  });
}

function restoreSettings({ cfg, at }: SettingsBackup): void {
  if (!canSaveCfg()) return;
  // Taken before the update and called after it, so that `keyKeeper` learns whether the restore
  // changed the key.
  const keyUnchanged = keyKeeper.sameKey();
  door.cfg.update(settingsPatch(cfg, sharedCfg()));
  keyKeeper.settingsRestored(keyUnchanged());
  log.info('backup', 'the player restored the settings', { at });
  applyTheme();
  drawBackup();
  say('Settings restored.', 'good');
}

const confirmRestoreSettings = (saved: SettingsBackup) =>
  askConfirm({
    title: 'Restore your settings?',
    msg: `This puts back your AI provider, presets, your profile and toggles from ${whenText(saved.at)}. Your AI keys come back too, from their own encrypted copy. The phone link does not, so link the phone again.`,
    yes: 'Restore',
    tone: 'primary',
    onYes: () => restoreSettings(saved),
  });

const settingsRow = (saved: SettingsBackup): PickerItem => ({
  section: 'Settings',
  title: 'AI settings, presets and your profile',
  sub: `Backed up ${whenText(saved.at)}`,
  onPick: () => confirmRestoreSettings(saved),
});

/** Undefined when they cannot be read; null when there are none. */
async function savedSettings(): Promise<SettingsBackup | null | undefined> {
  // A missing module or an empty answer becomes null here, which leaves undefined to mean that the
  // read itself did not succeed.
  const read = async () => (await services.HalcyraBackup?.savedSettings?.()) ?? null;
  // The wait ends after 10 seconds, so a slow settings read does not keep the save backups from
  // being listed.
  return within(SETTINGS_WAIT_MS, read(), undefined);
}

async function pickBackup(): Promise<void> {
  // From here on, not from the question: "This save" in the list means the save that is loaded now.
  const ask = askForThisSave(say, 'The game save changed. Choose the backup again.');
  say('Looking for backups...', 'busy');
  const [backups, saved] = await Promise.all([
    orElse(() => services.HalcyraBackup?.list?.(), null),
    savedSettings(),
  ]);
  // The folder may be slow, and the player gone to another page.
  if (route.screen !== 'backup') return;
  // Without the list nothing is offered, even if the settings were read. Unread settings only add
  // a note to the picker.
  if (!backups) return say('The list of backups could not be read. Try again in a moment.', 'bad');
  const unread = saved === undefined ? 'Your settings backup could not be read.' : '';
  const items = [
    ...inPickerOrder(backups).map((one) => ({ ...backupRow(one), onPick: () => confirmRestore(one, ask) })),
    ...(saved ? [settingsRow(saved)] : []),
  ];
  // 'No backups yet' is said only when the settings were read as well and there are none.
  // Otherwise the player hears that they could not be read.
  if (items.length === 0) return say(unread || 'No backups yet. Tap Back up now to make one.');
  // With nothing unread this is an empty text, which takes 'Looking for backups...' away.
  say(unread);
  openPicker({ title: 'Restore a backup', rowClass: 'long-row', items, note: () => unread });
}

/** These need the backup module, which the phone app lacks. */
const ACTIONS = {
  'bk-now': backUpNow,
  'bk-restore': pickBackup,
  'bk-copy': copyFolder,
  'bk-clear': confirmClear,
  'bk-clear-all': confirmClearAll,
};

export function installBackups(): void {
  // A redraw touches only the switch, because `drawBackup` would wipe the outcome of the last
  // action from the status line.
  defineScreen({ name: 'backup', depth: 2, onShow: drawBackup, redraw: drawAutomatic });
  // The switch only changes a setting and needs no backup module, so it stays out of `ACTIONS`.
  onTap($('bk-auto'), flipAutomatic);
  // The module is looked for at each tap, not once at installation. `attempt` gets the shared
  // `say`, like the questions that run later.
  for (const [id, action] of Object.entries(ACTIONS))
    onTap($(id), () => (services.HalcyraBackup ? attempt(say, action) : say(NOT_HERE)));
}
