/*
 * Listens through the phone's recognizer, whose results arrive as events and not as answers to
 * calls. The event handlers gather words in the shared `heard` record, and `finish()` stops the
 * recognizer, waits for the final result and reads the words from there.
 */
import { errorText } from '../../../core/basics/text';
import { quietly, speech } from '../../native';
import type { SpeechEvents } from '../../native/speech';
import { callLocale } from '../languages';
import { voiceState } from '../state';
import { hear, heard, type Listener, MIC_FAILED, MIC_REFUSED, NO_RECOGNIZER, startHearing } from './listener';

const AFTER_FINAL_MS = 80;
const FINAL_WAIT_MS = 2500;

const START_FAILURES: Record<string, string> = { permission: MIC_REFUSED, unavailable: NO_RECOGNIZER };

/**
 * The handlers are added once and stay, as adding them again would count each event twice.
 */
const state = { hooked: false, onFinal: null as (() => void) | null };

const on = <Name extends keyof SpeechEvents>(event: Name, listener: (detail: SpeechEvents[Name]) => void) =>
  void quietly(() => speech('addListener')?.addListener(event, listener));

function hookEvents(): void {
  state.hooked = true;
  on('ready', () => {
    heard.states += 'r';
    voiceState.onReady();
  });
  on('partial', (result) => {
    heard.events++;
    hear(result?.text);
  });
  on('final', (result) => {
    heard.states += 'f';
    heard.final = true;
    hear(result?.text);
    state.onFinal?.();
    voiceState.onStopped();
  });
  on('error', ({ code }) => {
    heard.states += `e${code}`;
    voiceState.onError(code);
  });
  on('end', () => {
    heard.states += 'n';
  });
}

/** The phone's own recognizer. */
export const recognizer: Listener = {
  async begin(keep, stillWanted) {
    startHearing(keep);
    if (!state.hooked) hookEvents();
    const answer = await quietly(() => speech('available')?.available());
    if (!answer?.available) throw new Error(NO_RECOGNIZER);
    try {
      // The player may have cancelled while availability was being asked.
      if (stillWanted()) await speech('start')?.start({ language: callLocale(), quiet: keep });
    } catch (failure) {
      throw new Error(START_FAILURES[errorText(failure)] ?? MIC_FAILED);
    }
  },

  async finish() {
    if (!heard.final) {
      await new Promise((done) => {
        // Set before the stop is sent, so that a quick final result is not missed. One that comes
        // after 400 ms ends the wait at 480, and without any it ends at 2500.
        state.onFinal = () => setTimeout(done, AFTER_FINAL_MS);
        setTimeout(done, FINAL_WAIT_MS);
        void quietly(() => speech('stop')?.stop());
      });
      // A result that is later still would land in the next recording.
      if (!heard.final) recognizer.cancel();
    }
    // Without a final result these are the words of the last partial one.
    return heard.words;
  },

  cancel: () => void quietly(() => speech('cancel')?.cancel()),
};
