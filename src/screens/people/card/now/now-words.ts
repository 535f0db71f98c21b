/*
 * Turns what the game and the brain report about a Zoi into rows of plain words, without touching
 * the page. Moods and their reasons become two boxes, while growths, flavors and habits become
 * single rows. Ids are looked up in the word tables first, and an unknown one is made readable
 * from its own spelling. Details such as weights and strengths are added only for a developer.
 */
import { capitalised } from '../../../../chatkit/words';
import type { Feelings, MoodReason } from '../../../../core/brain/chat';
import type { Flavor, Growth, Habit } from '../../../../core/brain/voice';

/** How many reasons for a mood are shown. */
const NOW_BIG = 3;

/**
 * `pill` is a small tag beside the value, left out when there is nothing to add.
 */
export interface NowRow {
  label: string;
  value: string;
  pill?: string;
}

/** What a box shows: its rows, or the `nothing` line when there are none; then the tail line. */
export interface NowBox {
  rows?: readonly NowRow[];
  nothing: string;
  tail?: string;
}

/**
 * An id without an entry is shown with its underscores as spaces, so a new habit still gets a
 * readable name.
 */
const HABIT_WORDS: Record<string, string> = {
  lowercase: 'texts in lowercase',
  noperiods: 'no full stops',
  punctuation: 'capitals and punctuation',
  triple: 'several short texts in a row',
  oneword: 'one-word replies',
  lmao: 'lmao',
  smash: 'keyboard smashes',
  caps: 'CAPS when worked up',
  typofix: 'fixes their typos',
  typoleave: 'leaves typos in',
  emojilots: 'lots of emoji',
  emojinone: 'no emoji',
  oneemoji: 'one emoji at most',
  emoticons: 'old-style emoticons',
  kaomoji: 'kaomoji',
  haha: 'haha',
  dots: 'trailing dots...',
  askback: 'asks back',
  runon: 'run-on texts',
  late: 'slow to answer',
};

const CAUSE_WORDS: Record<string, string> = {
  Push_WarmStreak: 'after a warm streak with you',
  Push_ColdStreak: 'after a cold streak with you',
  Push_HardHit: 'after a hard word from you',
  Push_Block: 'since blocking you',
  Push_MakeUp: 'since making up with you',
  Push_Badgered: 'after being badgered',
  Push_Ignored: 'after being ignored',
  Tone_Encouraged: 'after your encouragement',
  Tone_Kind: 'after your kindness',
  Tone_Pushy: 'after being pushed around',
  Tone_Hostile: 'after hostility',
  Tone_Flirty: 'after being flirted with',
  Bond_BigDrop: 'after a big falling-out',
  Bond_Drop: 'after a falling-out',
  Bond_NewFriend: 'since a new close friend',
  Weak_Low: 'after a low stretch',
  Weak_High: 'after a good stretch',
  Weak_Change: 'with things changing',
  Ambition_Done: 'since finishing an ambition',
  LifeStage: 'since growing older',
  Family_FamilyDeath: 'since a death in the family',
  Life_FriendDeath: 'since a friend died',
};

const spaced = (id?: string | null): string => (id ?? '').replace(/_/g, ' ');

/**
 * A missing value counts as 0. The pill shows the rounded weight with its sign: 2.6 gives "+3",
 * -1.2 gives "-1" and 0.4 gives "0".
 */
function reasonRow({ emotion, title, reason, from, value = 0 }: MoodReason, developer: boolean): NowRow {
  const weight = Math.round(value);
  return {
    label: [emotion, title].filter(Boolean).join(' · '),
    value: capitalised([reason, from && `(because of ${from})`].filter(Boolean).join(' ')),
    ...(developer && { pill: `${weight > 0 ? '+' : ''}${weight}` }),
  };
}

/**
 * Size ignores the sign, so a strong bad reason ranks above a mild good one: -5 comes before 3. A
 * missing value becomes 0, which keeps the sort's subtraction a number.
 */
const sizeOf = ({ value }: MoodReason): number => Math.abs(value || 0);

/** The boxes Doing now and Feeling now. `unread` says why the game could not be asked, if so. */
export function moodBoxes(
  feelings: Feelings | null | undefined,
  { own, developer, unread = '' }: { own: boolean; developer: boolean; unread?: string },
): [doing: NowBox, feeling: NowBox] {
  const { mood, doing } = feelings ?? {};
  // Sorted in a copy, because the answer is shared with other draws and `sort` changes its array
  // in place.
  const reasons = [...(feelings?.reasons ?? [])].sort((a, b) => sizeOf(b) - sizeOf(a));
  // With no mood, activity or reason at all, both boxes give the same explanation, and `unread`
  // goes before the general one.
  if (!mood && !doing && reasons.length === 0) {
    const none = own
      ? 'The game has no mood for them right now.'
      : 'Not nearby, so the game has no mood for them right now.';
    return [{ nothing: unread || none }, { nothing: unread || none }];
  }
  const nothing = 'Nothing in particular.';
  // Zero or less when all reasons fit. Five reasons show three rows and "And 2 smaller ones.",
  // four end in "And 1 smaller one.", and three have no tail.
  const smaller = reasons.length - NOW_BIG;
  const rows = reasons.slice(0, NOW_BIG).map((reason) => reasonRow(reason, developer));
  return [
    { nothing, rows: doing?.name ? [{ label: doing.name, value: doing.hint ?? '' }] : [] },
    {
      nothing,
      rows: mood ? [{ label: 'Mood', value: mood }, ...rows] : rows,
      tail: smaller > 0 ? `And ${smaller} smaller ${smaller === 1 ? 'one' : 'ones'}.` : undefined,
    },
  ];
}

/** What started a quirk. `reaction` is the brain's own phrase for that cause, where it has one. */
export function causeWords(cause = '', reaction?: unknown): string {
  // The order matters: no cause gives no words, a `Dev_` cause is told apart before any lookup,
  // and the fixed words win over the brain's phrase. Only what is left is spelled out from the id.
  if (!cause) return '';
  if (cause.startsWith('Dev_')) return 'forced by hand';
  const known = CAUSE_WORDS[cause];
  if (known) return known;
  if (reaction && typeof reaction === 'string')
    return `since they ${reaction.replace(/\{other\}/g, 'someone')}`;
  // Drops the first prefix, splits the joined words and lowers them: "Push_LongWait" becomes
  // "LongWait", then "Long Wait", and ends as "since long wait".
  return `since ${spaced(cause.replace(/^[a-z]+_/i, '').replace(/([a-z])([A-Z])/g, '$1 $2')).toLowerCase()}`;
}

/**
 * `cause` is already in words here. It stands in as the value when there is no line, and is in the
 * pill either way; a strength of 0 is still shown to a developer.
 */
export function growthRow({ q, s }: Growth, line: string, cause: string, developer: boolean): NowRow {
  // Takes off the lead-in and one closing full stop, which is put back below, so a line with or
  // without one ends alike: "Lately: naps more" becomes "Naps more."
  const sentence = line
    .replace(/^Lately:\s*/i, '')
    .trimEnd()
    .replace(/\.$/, '');
  return {
    label: capitalised(spaced(q)),
    value: capitalised(sentence ? `${sentence}.` : cause),
    pill: developer && s !== undefined ? `${cause} · strength ${s}` : cause,
  };
}

/**
 * A flavor set by hand is marked as such even if it was also rerolled.
 */
function flavorRow({ name, flavor, hand, rerolled }: Flavor): NowRow {
  const row = { label: name, value: capitalised(spaced(flavor)) };
  if (hand) return { ...row, pill: 'set by hand' };
  return rerolled ? { ...row, pill: 'made different' } : row;
}

export function quirkRows(flavors: readonly Flavor[], habits: readonly Habit[]): NowRow[] {
  // A habit comes as a bare id or as an object with one; an entry without an id turns into empty
  // text and is filtered out below.
  const ids = habits.map((habit) => (typeof habit === 'string' ? habit : (habit?.id ?? '')));
  const words = ids.map((id) => HABIT_WORDS[id] ?? spaced(id)).filter(Boolean);
  const rows = flavors.map(flavorRow);
  // All habits share one row, added only when there are any, so a Zoi with no flavors and no
  // habits gives an empty list and the box shows its `nothing` line.
  return words.length > 0 ? [...rows, { label: 'Texting', value: capitalised(words.join(', ')) }] : rows;
}
