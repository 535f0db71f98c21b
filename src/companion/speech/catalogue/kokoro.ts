/** The voices of the older Kokoro engine. An id is a letter for the language, one for the gender, "_" and a name. */
import { capitalised } from '../../../chatkit/words';

/**
 * Must stay an id in the list below, or `kokoroVoice()` finds nothing for it.
 */
export const KOKORO_DEFAULT = 'af_heart';

/** Behind a colon, Kokoro's own grade. */
const LISTED = `
  af_heart:A af_bella:A- af_nicole:B- af_aoede:C+ af_kore:C+ af_sarah:C+ af_alloy:C af_nova:C af_sky:C-
  af_jessica:D af_river:D af_iris_inno af_june_inno af_jadzia af_v0 af_v0bella af_v0irulan af_v0nicole af_v0sarah
  af_v0sky am_fenrir:C+ am_michael:C+ am_puck:C+ am_echo:D am_eric:D am_liam:D am_onyx:D am_santa:D- am_adam:F+
  am_miles_inno am_v0adam am_v0gurney am_v0michael bf_emma:B- bf_isabella:C bf_alice:D bf_lily:D bf_v0emma
  bf_v0isabella bm_fable:C bm_george:C bm_lewis:D+ bm_daniel:D bm_oliver_inno bm_v0george bm_v0lewis
  ef_dora em_alex em_santa ff_siwis:B- if_sara:C im_nicola:C pf_dora pm_alex pm_santa
  hf_alpha:C hf_beta:C hm_omega:C hm_psi:C jf_alpha:C+ jf_gongitsune:C jf_tebukuro:C jf_nezumi:C- jm_kumo:C-
  zf_xiaobei:D zf_xiaoni:D zf_xiaoxiao:D zf_xiaoyi:D zm_yunjian:D zm_yunxi:D zm_yunxia:D zm_yunyang:D`;

/**
 * Keyed by the first letter of an id. A voice whose letter is absent here gets an undefined
 * accent.
 */
const ACCENTS: Record<string, string> = {
  a: 'American',
  b: 'British',
  e: 'Spanish',
  f: 'French',
  h: 'Hindi',
  i: 'Italian',
  j: 'Japanese',
  p: 'Portuguese',
  z: 'Mandarin',
};

/** By what the ids begin with. */
export const VOICE_GROUPS = {
  af: 'American women',
  am: 'American men',
  bf: 'British women',
  bm: 'British men',
  e: 'Spanish',
  f: 'French',
  i: 'Italian',
  p: 'Portuguese (Brazil)',
  h: 'Hindi',
  j: 'Japanese',
  z: 'Mandarin Chinese',
};

/**
 * Takes the id without its first three characters, so "v0bella" gives "Bella (v0)" and
 * "miles_inno" gives "Miles (extra)".
 */
function nameOf(part: string): string {
  // A bare "v0" has nothing after the mark, so the whole part stands in and gives "V0 (v0)".
  if (part.startsWith('v0')) return `${capitalised(part.slice(2) || part)} (v0)`;
  return capitalised(part.replace(/_inno$/, ' (extra)'));
}

/**
 * Trimmed first, since the leading line break would otherwise split off an empty entry and make a
 * voice without an id.
 */
export const VOICES = LISTED.trim()
  .split(/\s+/)
  .map((entry) => {
    // An entry without a colon, such as "af_v0", gets an empty grade.
    const [id = '', grade = ''] = entry.split(':');
    return { id, name: nameOf(id.slice(3)), gender: id.charAt(1), accent: ACCENTS[id.charAt(0)], grade };
  });

/**
 * Matches the whole id exactly, and gives undefined for an unknown one.
 */
export const kokoroVoice = (id: string) => VOICES.find((voice) => voice.id === id);
