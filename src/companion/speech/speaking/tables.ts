/** The speed is asked of the voice service; pitch and volume are applied at playback; `word` picks the voice's clip. */
const MOODS = {
  neutral: { speed: 1, pitch: 1, volume: 1, word: 'neutral' },
  happy: { speed: 1.05, pitch: 1.05, volume: 1, word: 'happy' },
  excited: { speed: 1.12, pitch: 1.1, volume: 1, word: 'excited' },
  teasing: { speed: 1, pitch: 1.04, volume: 1, word: 'playful' },
  sad: { speed: 0.9, pitch: 0.98, volume: 0.9, word: 'sad' },
  tired: { speed: 0.88, pitch: 0.97, volume: 0.85, word: 'tired' },
  quiet: { speed: 0.95, pitch: 0.985, volume: 0.6, word: 'whisper' },
  annoyed: { speed: 1.04, pitch: 0.99, volume: 1, word: 'annoyed' },
};

export type Mood = keyof typeof MOODS;

export const isMood = (name = ''): name is Mood => Object.keys(MOODS).includes(name);

export const knownMood = (name = ''): Mood => (isMood(name) ? name : 'neutral');

export const soundOf = (mood: string | undefined) => MOODS[knownMood(mood)];

/** A Kokoro voice's language, by the first letter of its id. */
export const LANG_OF: Record<string, string> = {
  a: 'en',
  b: 'en',
  e: 'es',
  f: 'fr',
  h: 'hi',
  i: 'it',
  j: 'ja',
  p: 'pt',
  z: 'zh',
};

/** A preset voice's language, by the catalogue's name for it. */
export const QLANG_CODE: Record<string, string> = {
  English: 'en',
  Chinese: 'zh',
  Japanese: 'ja',
  Korean: 'ko',
  German: 'de',
  French: 'fr',
  Russian: 'ru',
  Portuguese: 'pt',
  Spanish: 'es',
  Italian: 'it',
};

/** What a voice says when it is tried out; {n} is the played Zoi's first name. */
export const SAMPLES: Record<string, string> = {
  en: "Hi, it's {n}. This is how I sound when we talk.",
  es: 'Hola, soy {n}. Así es como suena mi voz cuando hablamos.',
  fr: "Salut, c'est {n}. Voilà comment je parle quand on discute.",
  it: 'Ciao, sono {n}. Ecco come suono quando parliamo.',
  pt: 'Oi, sou {n}. É assim que eu soo quando conversamos.',
  hi: 'नमस्ते, मैं {n} हूँ। जब हम बात करते हैं तो मैं ऐसी सुनाई देती हूँ।',
  ja: 'こんにちは、{n}です。話すときはこんな声です。',
  zh: '你好，我是{n}。我说话的时候就是这个声音。',
  de: 'Hallo, hier ist {n}. So klinge ich, wenn wir reden.',
  ru: 'Привет, это {n}. Вот так я звучу, когда мы говорим.',
  ko: '안녕, {n}이야. 이게 우리가 이야기할 때 내 목소리야.',
};
