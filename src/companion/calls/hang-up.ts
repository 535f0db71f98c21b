import { route } from '../../chrome/screens';
import { quietly, speech } from '../native';
import type { Tone } from '../native/speech';
import { voice } from '../speech';
import { tellEnd } from './ends';
import { call, change, inCall, toIdle } from './state';

const TONE_MS: Record<Tone, number> = { ring: 6000, pickup: 220, hangup: 350 };

export const playTone = (kind: Tone): void =>
  void quietly(() => speech('toneStart')?.toneStart({ kind, ms: TONE_MS[kind] }));

export const stopTone = (): void => void quietly(() => speech('toneStop')?.toneStop());

/** `why` is the note of a call that ended by itself. Whatever still waits finds that its call is over. */
export function hangUp(why = ''): void {
  if (!inCall()) return;
  const { id, ringing, phase, peer, lastPeer } = call;
  toIdle({ lastPeer: peer ?? lastPeer, endedItself: why !== '', note: why });
  stopTone();
  if (ringing || phase === 'live') playTone('hangup');
  voice().cancel();
  voice().hush();
  // Left standing, the call's voice would speak the samples of the voice screens.
  Object.assign(voice(), { callWho: '', callVoice: '', callLang: '', speakCallId: '' });
  if (id) tellEnd(id);
}

/** Another save was loaded: it does not know the call, and has others under the ids of its people. */
export function loseCall(): void {
  route.stack.length = 0;
  hangUp('Another save was loaded, so the call is over.');
  change({ lastPeer: null });
}
