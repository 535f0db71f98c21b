import { services } from './services';
import { sharedCfg } from './settings';

export type PhoneLinkState = 'off' | 'connecting' | 'connected';

/** The state as a row's value, in Settings and in Troubleshooting. */
export const PHONE_LINK_WORDS: Record<PhoneLinkState, string> = {
  off: 'Not linked',
  connecting: 'Linking...',
  connected: 'Linked',
};

/** The game has a code or a secret for a phone, whether or not it is connected. */
export function phoneLinked(): boolean {
  const { phoneLink } = sharedCfg();
  return Boolean(phoneLink?.on && (phoneLink.secret || phoneLink.token));
}

export function phoneLinkState(): PhoneLinkState {
  if (!phoneLinked()) return 'off';
  return services.HalcyraBridge?.running?.state() === 'connected' ? 'connected' : 'connecting';
}
