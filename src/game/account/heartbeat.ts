/** One cheap request without a key, so that even a player who has none learns that the service is down. */
import { isCloud } from '../../ai/providers/providers';
import { msSince } from '../../core/basics/numbers';
import { log } from '../../core/log';
import { sharedCfg } from '../../core/settings';
import { onTimer } from '../../core/timers';
import { view } from '../../core/view';
import { askService } from '../../screens/account/api';
import { heartbeat } from '../gamephone/ports';
import { drawServiceStatus } from '../provider/cloud/answering';
import { type Beat, HB_UP_MS, hbEvery, hbProbeOk, hbStep } from './heartbeat-rules';

const HB_TIMEOUT_MS = 10_000;
const HB_RETURN_JITTER_MS = 20_000;

const hb = {
  ...({ state: 'unknown', fails: 0 } as Beat),
  at: 0,
  downAt: 0,
  upAgainAt: 0,
  /** Background asks wait this long after it, so that not every player comes back in the same second. */
  holdMs: 0,
  timer: undefined as ReturnType<typeof setTimeout> | undefined,
  busy: false,
};

/** Somebody else who cares whether the service is up. */
const watcher = { wantsIt: (): boolean => false, changed(_up: boolean): void {} };

export const hbDown = (): boolean => hb.state === 'down';

export const hbHold = (): number => Math.max(0, hb.holdMs - msSince(hb.upAgainAt));

const hbWanted = (): boolean => (view.panelOpen && isCloud(sharedCfg())) || watcher.wantsIt();

function hbSchedule(ms: number): void {
  clearTimeout(hb.timer);
  if (hbWanted()) hb.timer = setTimeout(hbProbe, ms);
}

function hbApply(hit: boolean): void {
  const [was, now] = [hb.state, Date.now()];
  Object.assign(hb, hbStep(hb, hit), { at: now });
  if (hb.state === was) return;
  if (hbDown()) {
    hb.downAt = now;
    log.warn('cloud', 'service down (heartbeat)', { fails: hb.fails });
  } else if (was === 'down') {
    Object.assign(hb, { upAgainAt: now, holdMs: Math.floor(Math.random() * HB_RETURN_JITTER_MS) });
    log.info('cloud', `service back after ${Math.round((now - hb.downAt) / 1000)} s`);
  }
  drawServiceStatus();
  watcher.changed(hb.state === 'up');
}

async function hbProbe(): Promise<void> {
  if (hb.busy || !hbWanted()) return;
  hb.busy = true;
  const reply = await askService('/rules-version', { timeoutMs: HB_TIMEOUT_MS });
  hb.busy = false;
  hbApply(hbProbeOk(reply));
  hbSchedule(hbEvery(hb.state, Math.random(), !view.panelOpen));
}

/** Looks soon, but never closer to the last look than the usual gap. */
export function hbKick(): void {
  if (!hb.busy && hbWanted()) hbSchedule(Math.max(0, HB_UP_MS - msSince(hb.at)));
}

export function installHeartbeat(alsoFor?: typeof watcher): void {
  Object.assign(watcher, alsoFor);
  heartbeat.join({ hbKick });
  onTimer('first heartbeat', hbKick);
}
