import { CLOUD } from '../../../src/ai/providers/cloud';
import { createChat } from './chat';
import type { SpeechHardware } from './hardware';
import { createLoudspeaker } from './loudspeaker';
import { createMicrophone, type KeyFor } from './microphone';

/** The speech plugin's members for calls, and their levers. */
export function createCallSpeech(
  hardware: SpeechHardware,
  emit: (event: string, detail?: unknown) => void,
  keyIn: (slot: string) => Promise<string>,
) {
  const keyFor: KeyFor = async (slot, url) => {
    const key = await keyIn(slot);
    if (!key || (slot === '' && !url.startsWith(`${CLOUD.url}/`))) throw new Error('nokey');
    return key;
  };
  const microphone = createMicrophone(hardware, emit, keyFor);
  const loudspeaker = createLoudspeaker(hardware, keyFor);
  const chat = createChat(hardware, (text) => emit('chatDelta', { text }), keyFor);

  return {
    plugin: { ...microphone.plugin, ...loudspeaker.plugin, ...chat },
    levers: {
      /** Says that into the microphone, now or at the next recording. */
      say: microphone.hear,
      recording: microphone.isOpen,
      /** Every clip that came out of the loudspeaker, oldest first. */
      spoken: loudspeaker.spoken,
      /** What the voice services answer from now on; null lets them speak again. */
      refuseVoices: loudspeaker.refuse,
    },
    silence() {
      const { hush, toneStop } = loudspeaker.plugin;
      for (const stop of [hush, toneStop, microphone.plugin.cancel, chat.chatAbort]) void stop();
    },
  };
}
