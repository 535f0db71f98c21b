/** Tells a word in brackets, in whatever script, from a face that is drawn with letters. */

const FACE_SCRIPTS = Object.entries({
  Latin: /[\u0300-\u036FA-Za-z\u00C0-\u024F\u1E00-\u1EFF]/,
  Greek: /[\u0370-\u03FF\u1F00-\u1FFF]/,
  Cyrillic: /[\u0400-\u052F]/,
  Armenian: /[\u0530-\u058F]/,
  Hebrew: /[\u0590-\u05FF]/,
  Arabic: /[\u0600-\u06FF\u0750-\u077F]/,
  Devanagari: /[\u0900-\u097F]/,
  Bengali: /[\u0980-\u09FF]/,
  Gurmukhi: /[\u0A00-\u0A7F]/,
  Gujarati: /[\u0A80-\u0AFF]/,
  Oriya: /[\u0B00-\u0B7F]/,
  Tamil: /[\u0B80-\u0BFF]/,
  Telugu: /[\u0C00-\u0C7F]/,
  Kannada: /[\u0C80-\u0CFF]/,
  Malayalam: /[\u0D00-\u0D7F]/,
  Sinhala: /[\u0D80-\u0DFF]/,
  Thai: /[\u0E00-\u0E7F]/,
  Lao: /[\u0E80-\u0EFF]/,
  Georgian: /[\u10A0-\u10FF]/,
  Korean: /[\u1100-\u11FF\u3130-\u318F\uAC00-\uD7AF]/,
  'Japanese and Chinese': /[\u3041-\u3096\u30A1-\u30FA\u3400-\u4DBF\u4E00-\u9FFF]/,
});

// U+30FC, the katakana long-vowel mark, is a mouth as often as it is part of a word.
const NOT_LETTERS = /[\s.,'’!?:;"…\u30FC-]/g;

/** Latin, Cyrillic, a Hangul syllable or a Chinese character: any other lone letter is a mouth. */
const ONE_LETTER_WORD =
  /[A-Za-z\u00C0-\u024F\u1E00-\u1EFF\u0400-\u052F\uAC00-\uD7AF\u3400-\u4DBF\u4E00-\u9FFF]/;

/** A mark before a word, as in "B형" for a blood type or "Tシャツ" for a shirt. */
const LATIN_MARK = /^[A-Za-z](?=[\uAC00-\uD7AF\u3041-\u30FA\u3400-\u4DBF\u4E00-\u9FFF]+$)/;

const scriptOf = (unit: string): string | undefined => FACE_SCRIPTS.find(([, has]) => has.test(unit))?.[0];

const scriptsOf = (text: string) => text.split('').map(scriptOf);

/** Whether what stands between the brackets reads as words. A face mixes scripts, or its letters stand apart. */
export function faceWords(inner: string): boolean {
  const letters = inner.replace(NOT_LETTERS, '').replace(LATIN_MARK, '');
  const [first, ...others] = scriptsOf(letters);
  if (first && others.every((script) => script === first)) {
    return others.length > 0 || ONE_LETTER_WORD.test(letters);
  }
  return scriptsOf(inner).some((script, at, all) => script && script === all[at + 1]);
}
