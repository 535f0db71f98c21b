import { tameFaces } from '../../chatkit/style/faces/faces';
import { tameLaughs } from '../../chatkit/style/faces/laughs';
import { applyHabits } from '../../chatkit/style/habits';
import { plainType } from '../../chatkit/style/plain';
import { seededRnd } from '../../chatkit/style/random';
import { recase, SOME_LANGUAGE } from '../../chatkit/style/recase';
import { sharedLately, sharedNote } from '../../chatkit/style/shared-ring';
import { unstock } from '../../chatkit/style/stock';
import { errorText } from '../../core/basics/text';
import type { EmojiHabit, TextingHabits, Tier } from '../../core/brain/voice';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { repliesAreForeign, sharedCfg } from '../../core/settings';

const NO_HABITS: TextingHabits = { habits: [], dash: 'comma' };

interface Shaping extends TextingHabits {
  zoi: string;
  recent: string[];
  names: string[];
  /** Code can read the texts' language. */
  readable: boolean;
  /** One source for every choice, so that one seed always gives one shape. */
  rnd: () => number;
}

const SHAPES: readonly ((texts: string[], shaping: Shaping) => string[])[] = [
  (texts, { dash, habits, readable }) =>
    // In other languages "To jest — jak mówiłam — niemożliwe" is no three sentences.
    texts.map((text) => plainType(text, { dash: readable ? dash : 'comma', dots: habits.includes('dots') })),
  (texts, { zoi, recent, rnd }) => unstock(texts, { recent, shared: sharedLately(zoi), rnd }),
  // Before the habits, which add to the ends of texts.
  (texts, { laugh, own, readable }) => (laugh && !own && readable ? tameLaughs(texts, laugh) : texts),
  (texts, { habits, faces, readable, rnd, names }) =>
    applyHabits(texts, { habits, faces, readable, rnd, names }),
  (texts, { habits, faces, own }) =>
    tameFaces(texts, Boolean(own) || habits.includes('emoticons') || habits.includes('kaomoji'), faces),
];

function logShaped({ zoi, habits }: Shaping, before: string[], after: string[]): void {
  if (JSON.stringify(before) === JSON.stringify(after)) return;
  const words = log.chatTextOn() ? { before, after } : {};
  log.debug('voice', `texts shaped by code for ${zoi}`, { habits: habits.join(','), ...words });
}

/** Whether the texts are in a language whose words code knows. */
export const codeCanRead = (texts: string[], recent: string[]): boolean =>
  !repliesAreForeign() && services.HalcyraTextRead?.readable?.(texts, recent) !== false;

/**
 * The texts as this Zoi would type them, whatever the model wrote. `recent` are their own earlier texts,
 * `names` the words that a typo never touches. Shaping never loses a reply.
 */
export function voiceByCode(
  texts: string[],
  zoi: string,
  tier: Tier | '',
  recent: string[],
  seed: string,
  names: string[],
): string[] {
  try {
    const habits = services.HalcyraVoice?.habitsOf?.(zoi, tier) ?? NO_HABITS;
    const readable = codeCanRead(texts, recent);
    const shaping = { ...habits, zoi, recent, names, readable, rnd: seededRnd(seed) };
    const shaped = SHAPES.reduce((soFar, shape) => shape(soFar, shaping), texts);
    sharedNote(zoi, shaped);
    logShaped(shaping, texts, shaped);
    return shaped;
  } catch (error) {
    log.warn('voice', `texts left as written: ${errorText(error)}`);
    return [...texts];
  }
}

/** Read afresh each time, so that a change to the player's note on a Zoi holds from their next text. */
function personalityOf(zoi: string): string | undefined {
  const memory = services.HalcyraMemory;
  const card = memory?.profile?.(zoi);
  return card && (memory?.manner?.(zoi) ?? card.personality);
}

/** "Ruza reply in", or what the text itself tells. */
const languageOf = (text: string): string =>
  sharedCfg().replyLang?.trim() || (codeCanRead([text], []) ? '' : SOME_LANGUAGE);

/** What brings a text to this Zoi's capitals. */
export function caseFor(zoi: string): (text: string) => string {
  const habit = services.HalcyraVoice?.caseOf?.(zoi, personalityOf(zoi));
  return (text) => (habit ? recase(text, habit, languageOf(text)) : text);
}

export const emojiFor = (zoi: string, tier: Tier | ''): EmojiHabit =>
  services.HalcyraVoice?.emojiOf?.(zoi, personalityOf(zoi), tier) ?? '';
