/** The moments at which the game asks whether its key still works. */
import { isCloud } from '../../../ai/providers/providers';
import { sleep } from '../../../core/async';
import { msSince } from '../../../core/basics/numbers';
import { door } from '../../../core/door';
import { log } from '../../../core/log';
import { services } from '../../../core/services';
import { sharedCfg } from '../../../core/settings';
import { accountHost, patLinked } from '../../../screens/account/host';
import { kdTake, kdView, keyInfo, keyState } from '../../../screens/account/state/key';
import { drawLinkRows } from '../../../screens/account/state/redraw';
import { strikesNow, strikesRefresh } from '../../../screens/account/state/strikes';
import { bootCap, bootGoing, bootStep } from '../../boot-steps';
import { hbHold } from '../heartbeat';
import { usageApi } from './asks';

const KD_RECHECK_MS = 180_000;
const WATCH_GAP_MS = 60_000;
const STRIKES_GAP_MS = 600_000;
const BOOT_NIMBLA_WAIT_MS = 12_000;
const BOOT_STEP_MS = 250;
const BOOT_ROW_MS = 8000;

const asked = {
  kwAt: 0,
  kdTimer: undefined as ReturnType<typeof setTimeout> | undefined,
  /** The strikes, because the key is turned off. */
  stAskedAt: 0,
  stAsk: Promise.resolve(),
  /** The strikes, because a chat was refused. */
  stRefusedAt: 0,
};

/** That the strikes were asked for with another key says nothing of this one. */
export const askStrikesAgain = (): void => void Object.assign(asked, { stAskedAt: 0, stRefusedAt: 0 });

export const testKey = () => kdTake(usageApi);

export function recheckLater(): void {
  clearTimeout(asked.kdTimer);
  asked.kdTimer = setTimeout(() => patLinked() && testKey(), KD_RECHECK_MS);
}

/** One that was turned off may be on again without the player's doing. */
const mayWork = (): boolean => !keyState.keyDead || ['blocked', 'access_off'].includes(keyState.kdReason);

export function keyWatch(): void {
  if (!patLinked() || !mayWork() || msSince(asked.kwAt) < WATCH_GAP_MS || hbHold() > 0) return;
  asked.kwAt = Date.now();
  void testKey();
}

export function askWhyTurnedOff(): void {
  if (!patLinked() || strikesNow() || msSince(asked.stAskedAt) < STRIKES_GAP_MS) return;
  Object.assign(asked, { stAskedAt: Date.now(), stAsk: strikesRefresh() });
}

/** The service has refused the key on a chat request. */
export async function keyRefused(): Promise<void> {
  if (!patLinked() || msSince(asked.stRefusedAt) < STRIKES_GAP_MS) return;
  asked.stRefusedAt = Date.now();
  await strikesRefresh();
  const strikes = strikesNow();
  if (strikes?.off)
    log.warn('link', 'Nimbla AI access is turned off (strikes)', { approved: strikes.approved });
}

/** The sentence that explains a refused key; empty while the key is not known to be dead. */
export async function keyWhy(): Promise<string> {
  if (!patLinked() || !(await testKey().catch(() => null)) || !kdView()) return '';
  const { title, text } = keyInfo();
  return `${title}. ${text}`;
}

async function bootNimblaAi(): Promise<void> {
  if (!patLinked() || !isCloud(sharedCfg())) return;
  bootStep('begin', 'nimblaai', 'Checking your Nimbla AI key');
  bootCap('nimblaai', BOOT_ROW_MS, 'not yet');
  asked.kwAt = Date.now();
  const answer = await testKey().catch(() => null);
  await asked.stAsk;
  drawLinkRows();
  if (!bootGoing('nimblaai')) return;
  if (!answer) bootStep('skipped', 'nimblaai', 'no answer');
  else if (kdView()) bootStep('kept', 'nimblaai', keyInfo().title);
  else bootStep('done', 'nimblaai', accountHost.tier() || 'on');
}

/** Waits until the settings are read and the saved secrets are back in them, but not for long. */
export async function whenSettingsRead(): Promise<void> {
  const ready = () =>
    door.setUp.settingsRead() && !bootGoing('keys') && !services.HalcyraChat?.keysPending?.();
  for (let ms = 0; !ready() && ms < BOOT_NIMBLA_WAIT_MS; ms += BOOT_STEP_MS) await sleep(BOOT_STEP_MS);
}

/** The start-up cover's check. */
export async function bootNimblaWhenRead(): Promise<void> {
  await whenSettingsRead();
  if (door.setUp.settingsRead()) await bootNimblaAi();
}
