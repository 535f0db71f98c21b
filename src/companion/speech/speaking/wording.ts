/** What a voice is given to say, where that differs from what the screen shows. */
import { isEastAsian, nameRe } from '../../../chatkit/name-re';
import { literal } from '../../../chatkit/pattern';
import { AT_SENTENCE_START } from '../../../chatkit/speech/style';
import { capitalised } from '../../../chatkit/words';

const LATIN_VOICES = ['en', 'es', 'fr', 'it', 'pt', 'de'];
/** A letter that is not Latin. The marks that all scripts share count as common. */
const OTHER_SCRIPTS = /[^\P{L}\p{Script=Latin}\p{Script=Common}]/u;
const LETTER = '[\\p{L}\\p{M}\\p{N}_]';
const CALLED_OUT = /^\s*(?:[,.!?…،؟]|$)/;

/** A voice of a Latin-letter language answers another script with noise. */
export const scriptOk = (text: string, lang: string): boolean =>
  !(LATIN_VOICES.includes(lang) && OTHER_SCRIPTS.test(text));

/** Spells the name as it sounds. "Can" and "Will" are words too, so one that opens a sentence must be called out. */
export function respell(text: string, name: string, sound: string): string {
  if (!name || !sound || name === sound) return text;
  // Beside "美咲" and "지우" stand "ちゃん" and "야", and neither is written like another word.
  if (isEastAsian(name) && name.length > 1)
    return text.replace(new RegExp(nameRe([name]), 'gu'), () => sound);
  const written = /\p{Lu}/u.test(name) ? name : capitalised(name);
  const whole = new RegExp(`(?<!${LETTER})${literal(written)}(?!${LETTER})`, 'gu');
  return text.replace(whole, (found, at: number) => {
    const isWord =
      AT_SENTENCE_START.test(text.slice(0, at)) && !CALLED_OUT.test(text.slice(at + found.length));
    return isWord ? found : sound;
  });
}
