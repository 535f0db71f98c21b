/** The service that keeps the app and its link running in the background. */
import type { Setting } from '../../chrome/kit/switch';
import { device } from '../../core/host-env';
import { publish } from '../../core/services';
import { link } from '../link';
import { notifier, quietly } from '../native';

const KEEP_KEY = 'hc_keep';
const BATTERY_KEY = 'hc_battery_asked';

/** What the service was last asked to be; null when it has to be asked again. */
let applied: boolean | null = null;

/** There is no service before the phone is linked. */
export async function applyKeepAlive(): Promise<void> {
  const plugin = notifier('keepAlive');
  const on = keepAlive.get() && !link.status().pairing;
  if (!plugin || on === applied) return;
  applied = on;
  publish('HalcyraKeepOn', on);
  try {
    await plugin.keepAlive({ on });
  } catch {
    applied = null;
  }
}

/** Once for each install, so that the player can stop the phone from holding texts back. */
function offerBatterySettings(): void {
  const plugin = notifier('batterySettings');
  if (!plugin || device.get(BATTERY_KEY) === '1') return;
  device.set(BATTERY_KEY, '1');
  void quietly(() => plugin.batterySettings({}));
}

export const keepAlive: Setting<boolean> = {
  get: () => device.get(KEEP_KEY) !== '0',
  set(on) {
    device.set(KEEP_KEY, on ? '1' : '0');
    applied = null;
    void applyKeepAlive();
    if (keepAlive.get()) offerBatterySettings();
  },
};
