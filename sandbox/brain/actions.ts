/*
 * Turns what a reply agrees to into changes in the sandbox's town. An action's words are looked up
 * among the deeds that the player's switches allow, and perform() then checks ages and the deed's
 * own rule before anything happens. Replies come in through act(), with whoever asked as the other
 * party, and the player's own orders through obey(), with 0 in that place. Moods and phones take a
 * shorter way, straight to the game's levers.
 */
import type { ChatBrain } from '../../src/core/brain/chat';
import type { ActionsBrain } from '../../src/core/brain/modules';
import { isOn } from '../../src/core/records/settings-record';
import { plainOf } from '../ai/character/words';
import { worldChanged } from '../game/game';
import { gameLevers, gamePage } from '../host/game-page';
import { MOODS, type Mood } from '../world/person';
import { PLACE_KEYS, PLACES, type Site } from '../world/places';
import type { Couple } from '../world/ties';
import { befall, homeOf, partnerOf, setBond, setCouple, tieBetween } from '../world/world';
import { ageClass, areFree, relations } from './relations';
import { settings } from './settings/record';
import { town, zoiOf } from './surroundings';

/**
 * The level may be missing: "[MOOD: sad 2]" gives 'sad' and '2', while "[MOOD: sad]" gives just
 * the word and counts as level 1.
 */
const MOOD_TAG = /\[MOOD:\s*([a-z]+)\s*([1-3])?/i;
const GLANCE_MS = 3000;
const FIGHT_COSTS = 20;

const moodNamed = (word = ''): Mood | undefined =>
  MOODS.find((mood) => mood.toLowerCase() === word.toLowerCase().replace('upset', 'sad'));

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

/** Something that a reply can set off. `other` is who asked for it: 0 for the player. */
interface Deed {
  /**
   * The switch that has to be on. Anything but 'act' is also kept to adults.
   */
  needs: 'act' | 'lastingOn' | 'deathOn';
  /**
   * Only false forbids the deed; one without this rule is free to happen.
   */
  may?(me: number, other: number): boolean;
  happens(me: number, other: number): void;
}

/** Home, unless a place is given. */
const goTo = (place?: Site): Deed => ({
  needs: 'act',
  happens(me) {
    // A Zoi without a home to go to is sent to the pier.
    const site = place ?? homeOf(town(), zoiOf(me)) ?? PLACES.pier;
    befall(town(), me, { errand: { site, doing: 'taking it easy', start: town().minute } });
  },
});

const become = (label: Couple, may: Deed['may']): Deed => ({
  needs: 'lastingOn',
  may,
  happens: (me, other) => setCouple(town(), me, other, label),
});

const mayLove = (me: number, other: number): boolean =>
  relations.romanceState(String(me), String(other)) === 'none';

/**
 * Whoever has no partner adds nothing. Two who are together give each other's ids, so they may
 * marry; a partner outside the pair shows up here and prevents it.
 */
const partnersOf = (...pair: number[]) => pair.flatMap((id) => partnerOf(town(), id)?.id ?? []);

/**
 * Changes one side only, so a fight calls it twice with the two swapped. A Friendship of 60 drops
 * to 40.
 */
function takeABlow(me: number, from: number): void {
  befall(town(), me, { hurtAt: town().minute, mood: 'Annoyed' });
  setBond(town(), me, from, 'Friendship', tieBetween(town(), me, from).values.Friendship - FIGHT_COSTS);
}

/** By the words in which a reply names them. */
const DEEDS: Record<string, Deed> = {
  'go home': goTo(),
  ...Object.fromEntries(PLACE_KEYS.map((at) => [`go to the ${at}`, goTo(PLACES[at])])),
  'get married': become(
    'Spouse',
    (...pair) => mayLove(...pair) && partnersOf(...pair).every((partner) => pair.includes(partner)),
  ),
  'start dating': become('Dating', areFree),
  'break up': become('Ex', (me, other) => partnersOf(me).includes(other)),
  fight: {
    needs: 'deathOn',
    happens(me, other) {
      takeABlow(me, other);
      takeABlow(other, me);
    },
  },
};

/** Those that the player's switches allow. */
const allowed = (): [words: string, Deed][] =>
  Object.entries(DEEDS).filter(([, { needs }]) => isOn(settings.getCfg(), needs));

/** For the prompt, in quotes. */
export const deedsFor = (...needs: Deed['needs'][]): string =>
  allowed()
    .flatMap(([words, deed]) => (needs.includes(deed.needs) ? `"${words}"` : []))
    .join(', ');

/** False when it must not happen, whatever the AI has agreed to. The young only ever go somewhere. */
function perform({ needs, may, happens }: Deed, me: number, other: number): boolean {
  const grownUp = [me, other].every((id) => ageClass(String(id)) === 'adult');
  // Has to come before happens(), which changes the town without asking again.
  if ((needs !== 'act' && !grownUp) || may?.(me, other) === false) return false;
  happens(me, other);
  worldChanged(gamePage().game);
  return true;
}

function holdPhone(id: string, out: boolean): void {
  // The switch stops a phone from coming out, never from being put away, so one already in hand
  // does not get stuck there.
  if (out && !isOn(settings.getCfg(), 'phone')) return;
  gameLevers().holdPhone(Number(id), out);
}

export const doings = {
  /** The prompt says when to set out, so every reply may. */
  askedFor: () => true,

  tagsOf(action) {
    // The whole action has to match once made plain; a deed whose switch is off is not found at
    // all.
    const named = plainOf(action ?? '');
    return allowed().find(([words]) => words === named)?.[1] ?? null;
  },

  act(deed, id, { cause, done }) {
    const asker = relations.findKnown(id, cause, []);
    // A refused deed gives null and never reaches done(), which runs only after the town has
    // changed.
    if (!perform(deed as Deed, Number(id), Number(asker))) return null;
    done(deed);
    return Promise.resolve();
  },

  actTexts: () => ({ prompt: 'You did what you said you would.', note: '', why: '' }),

  phoneHold: holdPhone,
  phoneMoment(id) {
    holdPhone(id, true);
    // The timer hands on the id and false, which puts the phone away after three seconds.
    setTimeout(holdPhone, GLANCE_MS, id, false);
  },
} satisfies Partial<ChatBrain>;

/** The played Zoi does what the player asked for. */
export function obey(id: string, action: string): void {
  // Goes through the same lookup as a reply, so the switches bind the player too, and unknown
  // words do nothing.
  const deed = doings.tagsOf(action);
  if (deed) perform(deed, Number(id), 0);
}
