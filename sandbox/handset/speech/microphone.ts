import type { CallSpeech } from '../../../src/companion/native/speech';
import type { SpeechHardware } from './hardware';

type Emit = (event: string, detail?: unknown) => void;

/** Hears what is spoken into a real microphone, or typed. Typed words wait for the next recording. */
export function createMicrophone(hardware: SpeechHardware, emit: Emit, keyFor: KeyFor) {
  const mic = { open: null as AbortController | null, words: '' };

  function hear(words: string): void {
    mic.words = words;
    if (mic.open) emit('partial', { text: words });
  }

  function open(): void {
    mic.open?.abort();
    mic.open = new AbortController();
    hardware.listen(hear, mic.open.signal);
  }

  function close(): string {
    const { words } = mic;
    mic.open?.abort();
    Object.assign(mic, { open: null, words: '' });
    return words;
  }

  const plugin = {
    available: async () => ({ available: true }),
    async start() {
      open();
      emit('ready');
      if (mic.words) hear(mic.words);
    },
    async stop() {
      emit('end');
      emit('final', { text: close() });
    },
    cancel: async () => void close(),
    recStart: async () => open(),
    async recStop({ url, slot }) {
      const text = close();
      await keyFor(slot, url);
      return text ? { status: 200, text } : { skipped: true };
    },
    recCancel: async () => void close(),
  } satisfies Partial<CallSpeech>;

  return { plugin, hear, isOpen: () => mic.open !== null };
}

/** The key of a slot, for a request to that address. It rejects with "nokey". */
export type KeyFor = (slot: string, url: string) => Promise<string>;
