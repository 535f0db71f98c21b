import { sleep, within } from '../../../core/async';
import { speech } from '../../native';
import { callLocale } from '../languages';
import { foreignLanguage } from '../state';

/** With no voice at all, a line stays about as long as it would take to say. */
const SILENT = { perCharMs: 55, mostMs: 8000 };
/** Not every phone or web view reports the end. */
const GIVE_UP = { perCharMs: 80, leastMs: 30_000 };

function webSpeak(text: string): Promise<unknown> {
  if (!globalThis.speechSynthesis) return sleep(Math.min(text.length * SILENT.perCharMs, SILENT.mostMs));
  return new Promise((done) => {
    speechSynthesis.cancel();
    speechSynthesis.speak(Object.assign(new SpeechSynthesisUtterance(text), { onend: done, onerror: done }));
  });
}

async function utter(text: string, stillWanted: () => boolean): Promise<unknown> {
  const plugin = speech('speak');
  const language = callLocale(foreignLanguage());
  try {
    return await (plugin ? plugin.speak({ text, language }) : webSpeak(text));
  } catch {
    return stillWanted() && webSpeak(text);
  }
}

/** The phone's own voice, or failing that the web view's. */
export const nativeSpeak = (text: string, stillWanted: () => boolean): Promise<unknown> =>
  within(GIVE_UP.leastMs + text.length * GIVE_UP.perCharMs, utter(text, stillWanted), null);
