/** The settings changed on the phone that the game has not taken yet. */
import { device } from '../../core/host-env';
import type { Settings } from '../../core/records/settings-record';
import { gameWasAway } from '../link';
import { writeCache } from '../replica/cache';
import { plainSettings, SAVE_ONLY, withoutSaveOnly } from '../replica/plain-settings';
import { replica } from '../replica/record';
import { ask, originNow, withContext } from './ask';

const PENDING_KEY = 'hc_cfg_pending';

const pending = { settings: {} as Settings };

const canPend = (record: unknown): Settings => withoutSaveOnly(plainSettings(record));

const anyPending = (): boolean => Object.keys(pending.settings).length > 0;

function setPending(settings: Settings): void {
  pending.settings = settings;
  if (anyPending()) device.setJson(PENDING_KEY, settings);
  else device.remove(PENDING_KEY);
}

export function loadPending(): void {
  pending.settings = canPend(device.getJson(PENDING_KEY));
}

/** A snapshot made a moment before the change must not bring the old value back. */
export const withPending = (settings: unknown): Settings => ({
  ...plainSettings(settings),
  ...pending.settings,
});

/** A value that has changed again meanwhile stays pending. */
function settle(sent: Settings): void {
  writeCache();
  const entries = Object.entries(pending.settings);
  const left = entries.filter(([key, value]) => sent[key as keyof Settings] !== value);
  if (left.length < entries.length) setPending(Object.fromEntries(left));
}

async function sendCfg(patch: Settings): Promise<void> {
  const sent = plainSettings(patch);
  const origin = SAVE_ONLY.some((key) => key in patch) ? originNow() : null;
  const args = origin ? withContext({ patch }, origin) : { patch: withoutSaveOnly(patch) };
  const away = await ask('cfg.update', args).then(() => false, gameWasAway);
  if (!away) settle(sent);
}

export function updateSettings(patch: Settings): void {
  replica.cfg = { ...replica.cfg, ...patch };
  setPending({ ...pending.settings, ...canPend(patch) });
  void sendCfg(patch);
}

export function resendPending(): void {
  if (anyPending()) void sendCfg({ ...pending.settings });
}
