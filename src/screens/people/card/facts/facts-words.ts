/*
 * Turns the brain's facts and look lines into the words shown on the card. Missing lists and texts
 * come out as an empty string, which leaves the dash to the code that draws.
 */
import { capitalised } from '../../../../chatkit/words';
import type { ProfileFacts } from '../../../../core/brain/chat';
import type { Looks } from '../../../../core/brain/voice';

const SCHOOLS: Record<string, string> = {
  Child: 'Elementary school',
  LowTeen: 'Middle school',
  HighTeen: 'High school',
};

const LOOK_ROWS = ['Body', 'Hair', 'Eyes', 'Skin', 'Wearing', 'Accessories'];
/**
 * "- Hair: long, pink" gives the key "Hair" and the value "long, pink".
 */
const LOOK_LINE = /^-\s*([^:]+):\s*(.*)$/;

// The brain may say null where it has nothing.
type Given<Value> = Value | null | undefined;

export const listWords = (words: Given<readonly string[]>): string =>
  capitalised((words ?? []).filter(Boolean).join(', '));

/**
 * Entries that are null or have no name are left out.
 */
export const namesOf = (named: Given<readonly Given<{ name?: string }>[]>): string =>
  (named ?? []).flatMap((one) => one?.name || []).join(', ');

export const pronounWords = (pronouns: Given<string>): string =>
  (pronouns ?? '')
    .split('/')
    .map((part) => capitalised(part.trim()))
    .join('/');

/**
 * A student who works gets no school here, and an unlisted step counts as college.
 */
export const schoolOf = ({ student, work, step = '' }: ProfileFacts): string =>
  student && !work ? (SCHOOLS[step] ?? 'College') : '';

/** The six rows that are always there, then whatever else the game names. What is `current` wins over what lasts. */
export function lookRows({ lasting, current }: Looks): [label: string, value: string][] {
  const rows = new Map(LOOK_ROWS.map((label) => [label, '']));
  const extras: [string, string][] = [];
  let outfit = '';
  // The current lines come last, so they overwrite a lasting value of the same label.
  for (const line of `${lasting ?? ''}\n${current ?? ''}`.split(/\r?\n/)) {
    const [, key, value = ''] = LOOK_LINE.exec(line) ?? [];
    if (!key || line.startsWith('- From their profile')) continue;
    const label = capitalised(key);
    if (rows.has(label)) rows.set(label, value);
    else if (/^Wearing\b/.test(label)) outfit ||= value;
    else extras.push([label, value]);
  }
  // A plain Wearing line wins; otherwise the first filled label that starts with Wearing is used.
  rows.set('Wearing', rows.get('Wearing') || outfit);
  return [...rows, ...extras];
}
