/** The settings changed on the phone that the game has not taken yet. */
import { isRecord } from '../../core/basics/text';
import { device } from '../../core/host-env';
import type { Settings } from '../../core/records/settings-record';
import { gameWasAway } from '../link';
import { anyTaken } from '../replica/apply';
import { writeCache } from '../replica/cache';
import { plainSettings, SAVE_ONLY, withoutSaveOnly } from '../replica/plain-settings';
import { replica } from '../replica/record';
import type { Applying } from '../replica/steps';
import { ask, originNow, redraw, withContext } from './ask';
import { notDone } from './not-done';
import { keptChangeWords, timedOut } from './words';

type Key = keyof Settings;

const PENDING_KEY = 'hc_cfg_pending';
const REPLACED_KEY = 'hc_cfg_replaced';

const pending = {
  settings: {} as Settings,
  /** For each, the values that the game may have without a newer change there: the one before, and earlier ones from here. */
  replaced: {} as { [Name in Key]?: unknown[] },
  /** How many requests are on their way. */
  asked: 0,
};

const canPend = (record: unknown): Settings => withoutSaveOnly(plainSettings(record));

const keysOf = (settings: Settings) => Object.keys(settings) as Key[];

function store(key: string, record: object): void {
  if (Object.keys(record).length > 0) device.setJson(key, record);
  else device.remove(key);
}

function setPending(settings: Settings): void {
  const stillPend = Object.entries(pending.replaced).filter(([key]) => key in settings);
  Object.assign(pending, { settings, replaced: Object.fromEntries(stillPend) });
  store(PENDING_KEY, pending.settings);
  store(REPLACED_KEY, pending.replaced);
}

/** True when any has gone. */
function keepOnly(keep: (key: Key) => boolean): boolean {
  const left = Object.entries(pending.settings).filter(([key]) => keep(key as Key));
  if (left.length === keysOf(pending.settings).length) return false;
  setPending(Object.fromEntries(left));
  return true;
}

export function loadPending(): void {
  pending.settings = canPend(device.getJson(PENDING_KEY));
  const replaced = device.getJson(REPLACED_KEY);
  pending.replaced = isRecord(replaced) ? replaced : {};
}

/** A snapshot made a moment before the change must not bring the old value back. */
export const withPending = (settings: unknown): Settings => ({
  ...plainSettings(settings),
  ...pending.settings,
});

/** The player has changed it in the game since. */
function isOutdated(key: Key, told: Settings): boolean {
  const { settings, replaced } = pending;
  if (key === 'playerPhoto' || key === 'playerPhotoAt')
    return (told.playerPhotoAt ?? 0) > (settings.playerPhotoAt ?? 0);
  const [now, known] = [told[key], replaced[key]];
  return now !== undefined && now !== settings[key] && Array.isArray(known) && !known.includes(now);
}

export function layPendingOver({ snapshot, cached }: Applying): void {
  const told = cached ? undefined : snapshot.cfg;
  // The answer may have come too late, or not at all.
  if (told && pending.asked === 0) keepOnly((key) => told[key] !== pending.settings[key]);
  if (told && keepOnly((key) => !isOutdated(key, told))) notDone(keptChangeWords());
  replica.cfg = withPending(replica.cfg);
}

/** A value that has changed again meanwhile stays pending. */
function settle(sent: Settings): void {
  writeCache();
  keepOnly((key) => sent[key] !== pending.settings[key]);
}

/** False when the game was away. */
async function sendCfg(patch: Settings): Promise<boolean> {
  const sent = plainSettings(patch);
  const origin = SAVE_ONLY.some((key) => key in patch) ? originNow() : null;
  const args = origin ? withContext({ patch }, origin) : { patch: withoutSaveOnly(patch) };
  pending.asked++;
  const failure = await ask('cfg.update', args).then(
    () => null,
    (error) => error,
  );
  pending.asked--;
  const away = gameWasAway(failure);
  if (!away && !timedOut(failure)) settle(sent);
  return !away;
}

/** These never wait, so the switch goes back to where it was. */
function takeBack(keys: readonly Key[], before: Settings): void {
  for (const key of keys) Object.assign(replica.cfg, { [key]: before[key] });
  notDone('');
  redraw();
}

async function send(patch: Settings, before: Settings): Promise<void> {
  const saveOnly = SAVE_ONLY.filter((key) => key in patch);
  const reached = await sendCfg(patch);
  if (!reached && saveOnly.length > 0) takeBack(saveOnly, before);
}

export function updateSettings(patch: Settings): void {
  const before = replica.cfg;
  const pends = canPend(patch);
  for (const key of keysOf(pends)) {
    const known = key in pending.settings ? pending.replaced[key] : [];
    // Before the first link nothing is replaced. A photo is long, and knows its own time.
    if (known && anyTaken() && key !== 'playerPhoto') pending.replaced[key] = [...known, before[key]];
  }
  replica.cfg = { ...before, ...patch };
  setPending({ ...pending.settings, ...pends });
  void send(patch, before);
}

/** The next game that this phone is linked to may be somebody else's. */
export const forgetPending = (): void => setPending({});

export function resendPending(): void {
  if (keysOf(pending.settings).length > 0) void sendCfg({ ...pending.settings });
}
