/*
 * Runs short text conversations through agreementIn at one fixed moment and compares the result as
 * a line of text. outcome splits a conversation into what went before, what was asked and what was
 * answered, and turns the agreement into words such as 'not Dinner, Dinner Wednesday 09:00 PM', or
 * into 'nothing' for null. The tables cover new plans, moved plans, cancellations and talk that
 * settles nothing. The last two tests run agrees and refuses over the topics' own lines, so that a
 * new line there is not misheard here.
 */
import { describe, expect, it } from 'vitest';
import { agrees, refuses } from '../ai/character/invitations';
import { INVITATION, NEW_TIME } from '../ai/character/topics/plans';
import { SMALL_TALK } from '../ai/character/topics/small-talk';
import { sentencesIn } from '../ai/character/words';
import { minuteCount, momentAt, timeText } from '../world/calendar';
import { PLACES } from '../world/places';
import type { Appointment } from '../world/world';
import { agreementIn } from './agreement';

/**
 * The weekdays in the expected texts follow from this day number: 1003 is Wednesday, 1005 Friday
 * and 1006 Saturday.
 */
const TUESDAY = 1002;
/**
 * Five past the hour matters: a usual hour of 13:00 is already over, while a dinner at 20:00 is
 * still to come.
 */
const NOW = minuteCount(TUESDAY, 13, 5);

const plan = (what: string, day: number, hour: number): Appointment => ({
  id: what,
  people: [],
  what,
  doing: '',
  site: PLACES.pier,
  start: minuteCount(day, hour, 0),
});
/**
 * Both plans are ahead of NOW and Karaoke is the sooner. Rows with both keep that order, since an
 * Exchange lists the next plan first.
 */
const KARAOKE = plan('Karaoke', TUESDAY, 19);
const DINNER = plan('Dinner', TUESDAY + 1, 20);

/** The last text is the answer, and the one before it was asked. */
function outcome(talk: string[], plans: Appointment[], dropped: Appointment[] = []): string {
  // With four texts, the first two go to before, the third is asked and the fourth answered. With
  // two texts, before is empty.
  const [asked = '', answered = ''] = talk.slice(-2);
  const before = talk.slice(0, -2);
  const agreement = agreementIn({ before, asked: [asked], answered: [answered], plans, dropped }, NOW);
  if (!agreement) return 'nothing';
  const { old, next, place } = agreement;
  const when = next && momentAt(next.start);
  // A part that is missing is filtered out, so a cancellation gives only 'not Dinner', a new plan
  // only its name and time, and a move both. The place comes last, if the words name one.
  return [old && `not ${old.what}`, next && when && `${next.what} ${when.weekday} ${timeText(when)}`, place]
    .filter(Boolean)
    .join(', ');
}

// The yes can come from either side. In 'karaoke on friday at 9?', 'yes!!', 'Eeee!' the asked text
// is 'yes!!', which suggests nothing itself and so settles the idea still open from before. A
// dinner on Sunday beside DINNER on Wednesday is a second plan, as no word asks for a change.
describe('an agreement', () => {
  // 'dinner tomorrow at 8?' gives day 1003 at 20:00. Without an hour the usual one holds, unless
  // it is past: coffee's 13:00 is over at 13:05, so coffee today moves to 14:00. 'lunch today at
  // 12?' names its hour, so it is not moved and comes to nothing.
  it.each<[talk: string[], outcome: string, plans?: Appointment[]]>([
    [['dinner tomorrow at 8?', 'Yes!'], 'Dinner Wednesday 08:00 PM'],
    [['wanna get dinner tmrw at 8', 'Dinner tomorrow at 8.'], 'Dinner Wednesday 08:00 PM'],
    [['dinner tonight at 8?', "I'm in."], 'Dinner Tuesday 08:00 PM'],
    [['Coffee on Friday?', 'Sounds good'], 'Coffee Friday 01:00 PM'],
    [['breakfast sat at half 9?', 'Love to'], 'Breakfast Saturday 09:30 AM'],
    [['are you free for a run tomorrow morning at 6', 'See you there'], 'A run Wednesday 06:00 AM'],
    [['wanna come over tonight?', 'Yes please'], 'A catch-up Tuesday 07:00 PM, mine'],
    [['lunch at 1 tomorrow in the park?', 'ok'], 'Lunch Wednesday 01:00 PM, park'],
    [
      ['wanna grab dinner?', 'Count me in. When were you thinking?', 'tomorrow at 8', 'Perfect'],
      'Dinner Wednesday 08:00 PM',
    ],
    [['dinner?', 'What time?', '8', 'At 8 it is.'], 'Dinner Tuesday 08:00 PM'],
    [['are you free tomorrow?', 'Wide open. Why?', 'dinner at 8?', 'Yes'], 'Dinner Wednesday 08:00 PM'],
    [['karaoke on friday at 9?', 'yes!!', 'Eeee!'], 'Karaoke Friday 09:00 PM'],
    [['lunch at the cafe?', 'When?', 'dinner fri 8pm at the pier', 'Yes!'], 'Dinner Friday 08:00 PM, pier'],
    [['movie this weekend?', 'Yes!'], 'A film Saturday 08:00 PM'],
    [['date night friday?', 'Yes!'], 'Date night Friday 07:00 PM'],
    [['lunch this monday?', 'Yes!'], 'Lunch Monday 12:00 PM'],
    [['wanna get coffee today?', 'Yes!'], 'Coffee Tuesday 02:00 PM'],
    [['drinks sat night at 9?', 'Yes!'], 'A drink Saturday 09:00 PM'],
    [['drinks after work on friday?', 'Yes!'], 'A drink Friday 07:00 PM'],
    [['dinner, friday at 8?', 'Yes!'], 'Dinner Friday 08:00 PM'],
    [
      ['dinner?', 'When were you thinking?', 'i was thinking friday at 8', 'Perfect'],
      'Dinner Friday 08:00 PM',
    ],
    [['Are you around later?', 'sure, tea at 5?', 'At 5 it is.'], 'Tea Tuesday 05:00 PM'],

    [['can we make it 9', '9 works.'], 'not Dinner, Dinner Wednesday 09:00 PM', [DINNER]],
    [['dinner sat?', 'Yes!', 'saturday is bad, can we do sunday lunch?', 'Yes!'], 'Lunch Sunday 12:00 PM'],
    [['so no dinner tomorrow', 'Ah well.'], 'not Dinner', [DINNER]],
    [['sunday instead?', 'Sunday works.'], 'not Dinner, Dinner Sunday 08:00 PM', [DINNER]],
    [
      ['what time was dinner again?', 'Dinner is at 8 on Wednesday, The Pier.', 'sunday instead', 'Sure'],
      'not Dinner, Dinner Sunday 08:00 PM',
      [DINNER],
    ],
    [['can we push our meeting to friday', 'Sure'], 'not Karaoke, Karaoke Friday 07:00 PM', [KARAOKE]],
    [
      ['dinner tomorrow?', 'Yes', 'at 7', 'At 7 it is.'],
      'not Dinner, Dinner Wednesday 07:00 PM',
      [KARAOKE, DINNER],
    ],
    [['can we move dinner to 9?', 'Sure'], 'not Dinner, Dinner Wednesday 09:00 PM', [KARAOKE, DINNER]],
    [
      ['i cant make it tomorrow. sunday instead?', 'Sunday works.'],
      'not Dinner, Dinner Sunday 08:00 PM',
      [DINNER],
    ],
    [
      ['cant make it tomorrow, friday instead?', 'Friday works.'],
      'not Dinner, Dinner Friday 08:00 PM',
      [DINNER],
    ],
    [['sunday instead?', 'No, I can’t.'], 'nothing', [DINNER]],
    [['dinner tomorrow at 8?', 'Absolutely not.'], 'nothing'],
    [['dinner tomorrow at 8?', 'Yes', 'how was school today?', 'Good, yes'], 'nothing', [DINNER]],
    [['dinner on sunday at 7?', 'Yes'], 'Dinner Sunday 07:00 PM', [DINNER]],
    [['sorry i cant make it', 'Oh no!'], 'not Karaoke', [KARAOKE, DINNER]],
    [['sorry cant make dinner', 'Oh no!'], 'not Dinner', [KARAOKE, DINNER]],
    [['can we skip karaoke tonight', 'Oh no!'], 'not Karaoke', [KARAOKE, DINNER]],
    [['sorry i cant make it tomorrow', 'Oh no!'], 'not Dinner', [KARAOKE, DINNER]],
    [['dinner tomorrow at 8?', 'Yes', 'sorry i cant make it', 'Oh no!'], 'not Dinner', [KARAOKE, DINNER]],

    [['dinner tomorrow at 8?', 'Not for you.'], 'nothing'],
    [['dinner tomorrow at 8?', 'Who is paying?'], 'nothing'],
    [['dinner tomorrow at 8?', 'I don’t think so.', 'ok', 'Good.'], 'nothing'],
    [['I have an exam tomorrow at 9', 'Yes, you will be great!'], 'nothing', [DINNER]],
    [['when is your exam?', 'Tomorrow. Yours?', 'tomorrow at 9', 'Sure you will pass!'], 'nothing', [DINNER]],
    [['what time was dinner again?', 'At 8. See you there!'], 'nothing', [DINNER]],
    [['are we still on for dinner tomorrow?', 'Yes!'], 'nothing', [DINNER]],
    [['can we fix the roof tomorrow?', 'Sure'], 'nothing', [DINNER]],
    [['lunch today at 12?', 'Yes'], 'nothing'],
    [['wanna get dinner?', 'Yes! When?'], 'nothing'],
    [['sorry i cant make it', 'Make what?'], 'nothing'],
    [
      ['are you free tonight?', 'Wide open.', 'movie at 8?', 'At 8 is free.', 'ok great', 'Cool'],
      'nothing',
      [plan('A film', TUESDAY, 20)],
    ],
  ])('%j comes to %s', (talk, expected, plans = []) => {
    // Plans default to none, so a row that expects a 'not' has to pass the plan that is given up.
    expect(outcome(talk, plans)).toBe(expected);
  });

  it.each([
    ['saturday instead?', 'Dinner Saturday 08:00 PM'],
    ['friday at 9?', 'Dinner Friday 09:00 PM'],
  ])('gives a plan that was called off another day: %s', (asked, expected) => {
    // 'Yes' closes the first suggestion and the new day names no activity, so planMeant has to
    // find DINNER among the dropped plans, although Karaoke still stands. DINNER lends its 20:00
    // to Saturday, while 'friday at 9?' replaces that with 21:00.
    const talk = [
      'dinner tomorrow at 8?',
      'Yes',
      'sorry i cant make it',
      'Another day, then?',
      asked,
      'Sure!',
    ];
    expect(outcome(talk, [KARAOKE], [DINNER])).toBe(`not Dinner, ${expected}`);
  });

  it.each([INVITATION, NEW_TIME])('takes the town at its word, also at half of it', ({ lines = {} }) => {
    // Lines under these three cues must not count as a yes, and lines under the other cues must.
    const refusals = ['sour', 'disliked', 'tiedUp'];
    for (const [cue, said] of Object.entries(lines)) {
      const slots: Record<string, string> = { '{plan}': 'dinner', '{when}': 'tomorrow at 8' };
      const sentences = said.flatMap((line) =>
        sentencesIn(line.replace(/\{\w+\}/g, (slot) => slots[slot] ?? 'x')),
      );
      // Questions are skipped. The sentence stands in both compared pairs, so a failure shows
      // which one was misread.
      for (const sentence of sentences.filter((one) => !one.endsWith('?')))
        expect([sentence, agrees(sentence)]).toEqual([sentence, !refusals.includes(cue)]);
    }
  });

  it('hears no refusal in the small talk beside a yes', () => {
    // One refusal among the answers makes madeOrMoved return null even beside a yes, so these
    // lines must not sound like one. The sour ones are taken out first.
    const said = SMALL_TALK.flatMap(({ lines: { sour, ...kind } = {} }) => Object.values(kind).flat());
    expect(said.filter(refuses)).toEqual([]);
  });
});
