/** What a voice is given to say, where that differs from what the screen shows. */
import { literal } from '../../../chatkit/pattern';

const LATIN_VOICES = ['en', 'es', 'fr', 'it', 'pt', 'de'];
const OTHER_SCRIPTS = /[\u3040-\u30FF\u3400-\u9FFF\u0900-\u097F\uAC00-\uD7AF]/;
const WORD = '[\\w\\u00C0-\\u024F]';

/** A voice of a Latin-letter language answers another script with noise. */
export const scriptOk = (text: string, lang: string): boolean =>
  !(LATIN_VOICES.includes(lang) && OTHER_SCRIPTS.test(text));

/** Spells the name as it sounds, wherever it stands as a whole word. */
export function respell(text: string, name: string, sound: string): string {
  if (!name || !sound || name === sound) return text;
  return text.replace(new RegExp(`(?<!${WORD})${literal(name)}(?!${WORD})`, 'gi'), () => sound);
}
