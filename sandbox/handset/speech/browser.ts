/** A browser as the phone's sound hardware. Whatever it lacks is silence that takes the same time. */
import { seededRnd } from '../../../src/chatkit/style/random';
import type { Tone } from '../../../src/companion/native/speech';
import { webRecognition } from '../../../src/companion/speech/listening/web';
import { servedAt } from '../../maker/hosts';
import type { SpeechHardware, Utterance } from './hardware';

/**
 * A text of 20 characters takes 1100 ms of silence.
 */
const MS_PER_CHARACTER = 55;
const TONE_VOLUME = 0.05;
/** The frequencies that sound together, and how long they are on and off in turn. */
const TONES: Record<Tone, { hertz: number[]; onMs: number; offMs: number }> = {
  ring: { hertz: [440, 480], onMs: 1200, offMs: 900 },
  pickup: { hertz: [880], onMs: 110, offMs: 200 },
  hangup: { hertz: [330, 415], onMs: 130, offMs: 60 },
};

let audio: AudioContext | undefined;

/** The same voice id always gets the same one of the browser's voices, at the same pitch. */
function utteranceOf({ text, voice, speed = 1, pitch = 1, volume = 1 }: Utterance): SpeechSynthesisUtterance {
  // The draws must keep this order, the first for the voice and the second for the pitch, or the
  // ids would change how they sound. A second draw of 0.5 at pitch 1 gives 1.05. Without an
  // English voice the pick is null, which leaves the choice to the browser.
  const random = seededRnd(voice);
  const english = speechSynthesis.getVoices().filter(({ lang }) => lang.startsWith('en'));
  const own = voice
    ? { voice: english[Math.floor(random() * english.length)] ?? null, pitch: pitch * (0.7 + random() * 0.7) }
    : {};
  return Object.assign(new SpeechSynthesisUtterance(text), { rate: speed, volume, ...own });
}

export const browserSpeech: SpeechHardware = {
  say: (utterance, stop) =>
    new Promise((done) => {
      // Without speechSynthesis this compares undefined with 0, which is false, so it counts as
      // silent just like an empty list of voices.
      const audible = globalThis.speechSynthesis?.getVoices().length > 0;
      const inSilence = () => setTimeout(done, utterance.text.length * MS_PER_CHARACTER);
      stop.addEventListener('abort', () => done(audible ? speechSynthesis.cancel() : undefined));
      if (!audible) return void inSilence();
      speechSynthesis.speak(
        Object.assign(utteranceOf(utterance), { onend: () => done(), onerror: inSilence }),
      );
    }),

  tone(kind, ms, stop) {
    audio ??= new AudioContext();
    const { hertz, onMs, offMs } = TONES[kind];
    const start = audio.currentTime;
    const out = new GainNode(audio, { gain: 0 });
    // The whole pattern is scheduled ahead. A ring of 3000 ms goes on at 0 and 2100 ms and off at
    // 1200 ms; its second off, at 3300 ms, falls after the oscillators have stopped.
    for (let at = 0; at < ms; at += onMs + offMs) {
      // The short time constant lets the volume glide, because a sudden jump would click.
      out.gain.setTargetAtTime(TONE_VOLUME, start + at / 1000, 0.01);
      out.gain.setTargetAtTime(0, start + (at + onMs) / 1000, 0.01);
    }
    for (const frequency of hertz) {
      const wave = new OscillatorNode(audio, { frequency });
      wave.connect(out).connect(audio.destination);
      wave.start();
      wave.stop(start + ms / 1000);
    }
    stop.addEventListener('abort', () => out.disconnect());
  },

  listen(heard, stop) {
    const Recognizer = webRecognition();
    if (!Recognizer) return;
    const recognizer = Object.assign(new Recognizer(), { interimResults: true, continuous: true });
    // Results pile up over a recording, so each event passes on the full text so far. Words that
    // arrive after the stop are dropped, or they would fill the microphone again once it was
    // emptied.
    recognizer.onresult = ({ results }) =>
      stop.aborted || heard(Array.from(results, (result) => result[0]?.transcript).join(''));
    recognizer.start();
    stop.addEventListener('abort', () => recognizer.stop());
  },

  post: (url, body, key, signal) =>
    fetch(servedAt(url, location.origin), {
      method: 'POST',
      headers: { Authorization: `Bearer ${key}`, 'Content-Type': 'application/json' },
      body,
      signal,
    }),
};
