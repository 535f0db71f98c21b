import { PHONE_RELAY } from '../../ai/providers/hosts';
import { device } from '../../core/host-env';
import { services } from '../../core/services';

export interface RelayConfig {
  url?: string;
  /** Only for a development relay, where it takes the place of pairing. */
  token?: string;
}

declare module '../../core/services' {
  interface Services {
    HalcyraRelayConfig: RelayConfig;
  }
}

/** The maker's relay, unless the app's packaging has written a record of its own. */
export const builtRelay = (): RelayConfig => services.HalcyraRelayConfig ?? { url: PHONE_RELAY };

/** A record stored on the phone replaces the built one whole, token or no token. */
export function relayConfig(): RelayConfig {
  const stored = device.getJson<RelayConfig>('hc_relay');
  return stored?.url ? stored : builtRelay();
}
