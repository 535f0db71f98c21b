/*
 * Builds the rows in which the player describes themselves, and stores them in the shared settings
 * instead of a profile record. `ROWS` ties each row to its setting and, for some, to a rule that
 * tidies the typed text. A save runs through `store`, which either writes the result or puts a
 * refusal in the status line.
 */
import { setStatus } from '../../../../chrome/kit/states';
import { $ } from '../../../../core/basics/dom';
import { sharedCfg } from '../../../../core/settings';
import { addRow, type RowLook } from '../../rows/controls';
import { setYou, type YouKey } from '../../set-you';
import { cleanAge, cleanName } from './you-rules';

interface YouRow extends RowLook {
  key: YouKey;
  /** What is stored of the typed text; null refuses it. */
  clean?(typed: string): string | null;
}

const line = (key: YouKey, label: string, hint: string, max: number, clean?: YouRow['clean']): YouRow => ({
  key,
  label,
  hint,
  max,
  clean,
  single: true,
});

const ROWS: Record<string, YouRow> = {
  'you.name': line('playerName', 'Name (required)', 'Required: what your Ruza call you', 40),
  'you.lastName': line('playerLastName', 'Last name', 'Optional', 40, cleanName),
  'you.say': line('playerSay', 'How to say your name', 'Optional, e.g. shiv-AWN', 40, cleanName),
  'you.age': line('playerAge', 'Age', 'Optional', 3, cleanAge),
  'you.pronouns': line('playerPronouns', 'Pronouns', 'e.g. she/her', 30),
  'you.about': {
    key: 'playerAbout',
    label: "What you're like",
    hint: 'e.g. warm, teasing, a night owl',
    max: 1000,
  },
  'you.facts': {
    key: 'playerFacts',
    label: 'Things your Ruza know about you',
    hint: 'e.g. you check in on them every evening, you love their cooking',
    max: 2000,
  },
};

const refuseAge = (): void => setStatus($('you-status'), 'Age is a number from 1 to 120.', 'bad');

/**
 * A row without `clean` passes the text on as typed. Null alone means refusal, so an empty result
 * still clears the setting: for the age, "007" is stored as "7", "" as "", and "130" is refused
 * with the old value kept.
 */
function store({ key, clean }: YouRow, typed: string): void {
  const value = clean ? clean(typed) : typed;
  if (value !== null) setYou(key, value);
  // The other rows of the card may close in the same turn, and each says in this line that it is saved.
  else void Promise.resolve().then(refuseAge);
}

export function installYou(): void {
  for (const [name, row] of Object.entries(ROWS)) {
    addRow($('pf-you-card'), name, row, {
      // The settings are read anew on each call, and a value that is not set shows as empty text.
      get: () => String(sharedCfg()[row.key] ?? ''),
      set: (typed) => store(row, typed),
    });
  }
}
