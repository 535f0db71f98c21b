/*
 * Speaks clips one after another through the hardware and keeps a record of each. A list of
 * sentences and a live queue share one loop, which differs only in where it gets the next clip.
 * Stopping works through abort controllers in the shared state, one for speech and one for tones,
 * and the live queue must be closed as well, so that a loop waiting for a clip can end.
 */
import type { CallSpeech, ClipLists, SpeakResult, VoiceService } from '../../../src/companion/native/speech';
import type { SpeechHardware, Utterance } from './hardware';
import type { KeyFor } from './microphone';

type Clip = Omit<Utterance, 'voice'>;

/** There is no voice server: every clip is said on the spot, in a voice that stands for the one asked for. */
export function createLoudspeaker(hardware: SpeechHardware, keyFor: KeyFor) {
  const state = {
    speech: new AbortController(),
    tone: new AbortController(),
    live: null as ReadableStreamDefaultController<Clip> | null,
    /** What a voice service answers in place of speaking. */
    refusal: null as SpeakResult | null,
  };
  const spoken: Utterance[] = [];

  function say(utterance: Utterance, stop: AbortSignal): Promise<void> {
    spoken.push(utterance);
    return hardware.say(utterance, stop);
  }

  async function play(service: VoiceService, next: () => Promise<Clip | undefined> | Clip | undefined) {
    // Taken before the first wait: a hush during the key check replaces the controller, and this
    // run must still see its own signal abort.
    const { signal } = state.speech;
    const clips: { ask: number; first: number; end: number }[] = [];
    await keyFor(service.provider ? 'tts' : '', service.url);
    // The refusal is spread last, so its own fields win over these defaults.
    if (state.refusal) return { failed: true, played: 0, ...state.refusal };
    for (let clip = await next(); clip && !signal.aborted; clip = await next()) {
      const first = Date.now();
      await say({ ...clip, voice: service.voice }, signal);
      clips.push({ ask: first, first, end: Date.now() });
    }
    const timing = { playAt: clips[0]?.first, clips, underruns: 0 };
    return { failed: false, played: clips.length, status: 200, timing };
  }

  function playAll(request: VoiceService & ClipLists): Promise<SpeakResult> {
    const { sentences, speeds, pitches, volumes } = request;
    const clips = sentences.map((text, n) => ({
      text,
      speed: speeds?.[n],
      pitch: pitches?.[n],
      volume: volumes?.[n],
    }));
    // An emptied list gives undefined, which ends the loop.
    return play(request, () => clips.shift());
  }

  function endLive(): void {
    // Clips already in the queue can still be read after the close, so they are spoken unless the
    // speech was hushed. Setting null keeps a second call from closing a closed stream, which
    // would throw.
    state.live?.close();
    state.live = null;
  }

  function stop(which: 'speech' | 'tone'): void {
    // An aborted controller stays aborted, so the next sound needs a new one.
    state[which].abort();
    state[which] = new AbortController();
  }

  const plugin = {
    speak: ({ text }) => say({ text, voice: '' }, state.speech.signal),
    speakRemote: playAll,
    speakStream: playAll,
    speakLive(service) {
      endLive();
      const queue = new ReadableStream<Clip>({
        // The stream calls this while it is being constructed, so clips can be added as soon as
        // speakLive has been called.
        start: (live) => void Object.assign(state, { live }),
      }).getReader();
      return play(service, async () => (await queue.read()).value);
    },
    speakLiveAdd: async (clip) => state.live?.enqueue(clip),
    speakLiveEnd: async () => endLive(),
    async hush() {
      stop('speech');
      endLive();
    },
    async toneStart({ kind, ms }) {
      stop('tone');
      hardware.tone(kind, ms, state.tone.signal);
    },
    toneStop: async () => stop('tone'),
  } satisfies Partial<CallSpeech>;

  return {
    plugin,
    spoken: () => spoken,
    refuse: (refusal: SpeakResult | null): void => void Object.assign(state, { refusal }),
  };
}
