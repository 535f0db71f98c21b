/** The preset voices that the app ships with. A page script that has set `HalcyraVoiceCatalog` takes their place. */
import { capitalised } from '../../../chatkit/words';

export interface PresetVoice {
  id: string;
  name: string;
  blurb: string;
  /** "f", "m", or "n" for any. */
  gender: string;
  language: string;
  /** Its mood clips, "neutral" first. */
  moods: string[];
  teen: boolean;
  /** Only on the voice server's own list: made for one Zoi, and made by the player. */
  auto?: boolean;
  mine?: boolean;
}

export interface VoiceCatalog {
  voices: PresetVoice[];
  moods: string[];
  /** The voice server makes voices, and its own list replaces `voices`. */
  design: boolean;
  hidden: string[];
  gender_fix: Record<string, string>;
}

const MOODS =
  `neutral happy angry sad whisper amused sarcastic curious playful nervous scared tired tender flirty
  surprised disgusted proud embarrassed cold pleading bored menacing weak sleepy drunk`.split(/\s+/);

const ACCENTS = ['american', 'british', 'australian', 'irish'];
const WORDS: Record<string, string> = { f: 'woman', m: 'man', n: 'voice' };
const NAME_STARTS = 'al bri cor da el fen gia har is jo kel lu mar no ori pe ren'.split(' ');
const NAME_ENDS = ['an', 'ie', 'o', 'ra', 'ley', 'en', 'is', 'ette'];

/** By the first word of an id: its moods, how many are shown of each gender, and how many more are hidden. */
const FAMILIES = [
  { family: 'acc', moods: ['neutral'], f: 7, m: 7, n: 1, hidden: 9 },
  { family: 'g', moods: ['neutral'], f: 7, m: 9, n: 1, hidden: 4 },
  { family: 's', moods: ['neutral'], f: 0, m: 0, n: 0, hidden: 8 },
  { family: 'd', moods: MOODS.slice(0, 5), f: 13, m: 20, n: 1, hidden: 21 },
  { family: 'lib-en', moods: MOODS, f: 10, m: 16, n: 1, hidden: 3 },
  { family: 'lib2-en', moods: MOODS, f: 8, m: 15, n: 0, hidden: 2 },
  { family: 'teen', moods: MOODS.filter((mood) => mood !== 'flirty'), f: 9, m: 4, n: 1, hidden: 0 },
  { family: 'e', moods: MOODS, f: 1, m: 2, n: 0, hidden: 0 },
];

/** Voices that the server has dropped since they were hidden or corrected. */
const RETIRED = ['d-ash', 'd-blair', 'd-cole', 'lib-en-drew', 'lib-en-eden', 'lib2-en-flynn'];
/** Every so many of the shown voices is filed under the wrong gender on the server. */
const MISFILED_EVERY = 15;

function voiceOf(family: string, moods: string[], gender: string, place: number): PresetVoice {
  const teen = family === 'teen';
  const voice = { gender, language: 'English', moods, teen };
  if (moods.length === 1) {
    const accent = ACCENTS[place % ACCENTS.length] ?? '';
    const [id, title] = [`${family}-${accent}-${gender}${place + 1}`, capitalised(accent)];
    return { id, name: `${title} ${WORDS[gender]}`, blurb: `${title} accent, ${WORDS[gender]}`, ...voice };
  }
  const name = `${NAME_STARTS[place % NAME_STARTS.length]}${NAME_ENDS[place % NAME_ENDS.length]}`;
  const id = teen ? `teen-${gender}-${name}` : `${family}-${name}`;
  return { id, name: capitalised(name), blurb: 'Expressive', ...voice };
}

export function shippedCatalog(): VoiceCatalog {
  const [shown, left]: [PresetVoice[], PresetVoice[]] = [[], []];
  for (const { family, moods, f, m, n, hidden } of FAMILIES) {
    const genders = [
      ...'f'.repeat(f),
      ...'m'.repeat(m),
      ...'n'.repeat(n),
      ...'fm'.repeat(hidden).slice(hidden),
    ];
    const voices = genders.map((gender, place) => voiceOf(family, moods, gender, place));
    shown.push(...voices.splice(0, f + m + n));
    left.push(...voices);
  }
  const asFiled = shown.map((voice, place) =>
    place % MISFILED_EVERY ? voice : { ...voice, gender: voice.gender === 'n' ? 'f' : 'n' },
  );
  return {
    voices: [...asFiled, ...left],
    moods: MOODS,
    design: false,
    hidden: [...left.map(({ id }) => id), ...RETIRED],
    gender_fix: { ...Object.fromEntries(shown.map(({ id, gender }) => [id, gender])), 'd-ash': 'n' },
  };
}
