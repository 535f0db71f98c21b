import type { ChatBrain } from '../../src/core/brain/chat';
import type { ActionsBrain } from '../../src/core/brain/modules';
import { gameLevers } from '../host/game-page';
import { MOODS, type Mood } from '../world/person';
import { ageClass } from './relations';
import { globals, zoiOf } from './surroundings';

const MOOD_TAG = /\[MOOD:\s*([a-z]+)\s*([1-3])?/i;
const A_REQUEST =
  /\b(?:(?:can|could|will|would) (?:you|u)|you should|please|pls|let'?s|come (?:over|here|by))\b/i;

const moodNamed = (word = ''): Mood | undefined =>
  MOODS.find((mood) => mood.toLowerCase() === word.toLowerCase().replace('upset', 'sad'));

/** Texts change how somebody feels. They cannot make them do anything: in this town people keep to their routine. */
export const actions = {
  parseTags(text) {
    const [, word, level = 1] = MOOD_TAG.exec(text) ?? [];
    const mood = moodNamed(word);
    return mood ? { mood, level: Number(level) } : null;
  },

  mood(word: string, _level: number | undefined, id: string) {
    const mood = moodNamed(word);
    if (!mood || !zoiOf(id) || (mood === 'Flirty' && ageClass(id) !== 'adult')) return;
    gameLevers().setMood(Number(id), mood);
  },
} satisfies ActionsBrain;

function notePhone(id: string, what: string, reason?: string): void {
  globals.HalcyraLog?.debug('brain', `${what} their phone`, { zoi: id, reason });
}

export const doings = {
  askedFor: (burst) => burst.some((text) => A_REQUEST.test(text)),
  actTexts: (ok, _tags, outcome, firstName = 'They') => ({
    prompt: ok
      ? 'You did what you said you would.'
      : 'You said you would do something, and it did not happen.',
    note: ok ? '' : `${firstName} did not get round to it.`,
    why: outcome?.why ?? '',
    quiet: ok,
  }),
  phoneHold: (id, on, reason) => notePhone(id, on ? 'takes out' : 'puts away', reason),
  phoneMoment: (id, reason) => notePhone(id, 'glances at', reason),
} satisfies Partial<ChatBrain>;
