import type { Options } from '@dicebear/avataaars';
import type { PlaceKey } from './places';

export const LIFE_STAGES = [
  'Infant',
  'Toddler',
  'Child',
  'LowTeen',
  'HighTeen',
  'Youth',
  'Adult',
  'Old',
  'Elderly',
] as const;
export type LifeStage = (typeof LIFE_STAGES)[number];

export const MOODS = [
  'Happy',
  'Relaxed',
  'Excited',
  'Focused',
  'Amused',
  'Flirty',
  'Tired',
  'Bored',
  'Tense',
  'Annoyed',
  'Sad',
] as const;
export type Mood = (typeof MOODS)[number];

/** How somebody texts, as keywords that a brain can turn into habits. */
export type TextingHabit =
  | 'lowercase'
  | 'punctuation'
  | 'no-emoji'
  | 'some-emoji'
  | 'lots-of-emoji'
  | 'typed-faces'
  | 'short'
  | 'long'
  | 'bursts'
  | 'dry'
  | 'warm'
  | 'teasing'
  | 'formal'
  | 'slang'
  | 'exclaims'
  | 'ellipses'
  | 'asks-back';

type Drawn<Part extends keyof Options> = Extract<Options[Part], unknown[]>[number];

export type Look = [
  hair: Drawn<'top'>,
  hairColour: 'black' | 'brown' | 'auburn' | 'blonde' | 'pink' | 'grey',
  skin: 'pale' | 'light' | 'tan' | 'brown' | 'dark',
  clothes: Drawn<'clothing'>,
  extra?: 'glasses' | 'beard' | 'moustache',
];

export interface Job {
  name: string;
  rank: string;
  at: PlaceKey;
  /** Finishes "They are …". */
  doing: string;
}

/** Somebody as a save was written. What has happened to them since is in the world's `Fate`. */
export interface Person {
  id: number;
  first: string;
  last: string;
  gender: 'Female' | 'Male';
  stage: LifeStage;
  /** 0 for somebody without a home in town. */
  household: number;
  /** None for pupils, the retired and those between jobs. */
  job?: Job;
  traits: string[];
  mood: Mood;
  personality: string;
  likes: string[];
  dislikes: string[];
  texting: TextingHabit[];
  /** A text that only they would send. */
  sample: string;
  /** Where their free time goes, and what they are doing there. */
  pastime: [at: PlaceKey, doing: string];
  sleeper?: 'early' | 'late';
  look: Look;
  /** Died before the save was written. */
  dead?: true;
  /** One of the game's fixed townspeople, whom the list of the living leaves out. */
  fixture?: true;
}

export const fullName = ({ first, last }: Person): string => `${first} ${last}`;
