import { services } from './services';
import { phoneLinked } from './settings';

export type PhoneLinkState = 'off' | 'connecting' | 'connected';

/** The state as a row's value, in Settings and in Troubleshooting. */
export const PHONE_LINK_WORDS: Record<PhoneLinkState, string> = {
  off: 'Not linked',
  connecting: 'Linking...',
  connected: 'Linked',
};

export function phoneLinkState(): PhoneLinkState {
  if (!phoneLinked()) return 'off';
  return services.HalcyraBridge?.running?.state() === 'connected' ? 'connected' : 'connecting';
}
