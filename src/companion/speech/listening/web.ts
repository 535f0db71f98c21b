/*
 * Listens through the browser's own speech recognition, with results going into the shared `heard`
 * record. Nothing here marks a result as final, so `finish()` stops the recognizer and then polls
 * until the words have settled or time runs out.
 */
import { sleep } from '../../../core/async';
import { msSince } from '../../../core/basics/numbers';
import { quietly } from '../../native';
import { callLocale } from '../languages';
import { hear, heard, type Listener, startHearing } from './listener';

const LOOK_MS = 150;
/** Words still come after the stop, so quiet counts only from this long after it. */
const SETTLE_MS = 300;
const QUIET_MS = 700;
const WAIT_MS = 3000;

export interface WebRecognizer {
  lang: string;
  interimResults: boolean;
  continuous: boolean;
  onresult: ((event: { results: ArrayLike<ArrayLike<{ transcript: string }>> }) => void) | null;
  start(): void;
  stop(): void;
}

type Maker = new () => WebRecognizer;

export function webRecognition(): Maker | undefined {
  const view = globalThis as { SpeechRecognition?: Maker; webkitSpeechRecognition?: Maker };
  return view.SpeechRecognition ?? view.webkitSpeechRecognition;
}

let running: WebRecognizer | null = null;

/**
 * The result handler stays attached, so words that come after the stop still count.
 */
function stop(): void {
  void quietly(() => running?.stop());
  running = null;
}

/** The web view's recognizer, for where there is no plugin. */
export const webListener: Listener = {
  async begin(keep) {
    const Recognizer = webRecognition();
    if (!Recognizer) return;
    stop();
    startHearing(keep);
    running = Object.assign(new Recognizer(), {
      lang: callLocale(),
      interimResults: true,
      continuous: true,
    });
    // `results` holds the whole session, so all of it is joined each time and replaces the earlier
    // text.
    running.onresult = ({ results }) => hear(Array.from(results, (result) => result[0]?.transcript).join(''));
    running.start();
  },

  async finish() {
    const began = Date.now();
    // With words heard, the wait lasts over 1000 ms from the stop. With none it runs to the full
    // 3000.
    const wentQuiet = () =>
      heard.words && msSince(heard.at) > QUIET_MS && msSince(began) > SETTLE_MS + QUIET_MS;
    stop();
    do await sleep(LOOK_MS);
    while (!wentQuiet() && msSince(began) < WAIT_MS);
    return heard.words;
  },

  cancel() {
    // Detached first, because `stop()` forgets the recognizer and a late result would land in the
    // next recording.
    if (running) running.onresult = null;
    stop();
  },
};
