/*
 * Holds one playthrough: ids by part, the ties between its people, and a few chats. `chatWith`
 * looks two people up in `PARK_PEOPLE`, has `storedChat` build their record and files it under the
 * pair's key; `chats` spreads those one-entry objects into a single record, and the save hands
 * that function on uncalled. The chat lines and `pairs` write ids as bare numbers, so a changed id
 * has to be changed there, in `CAST` and among the people together.
 */
import type { Conversation } from '../../../src/core/records/conversation';
import { chatKey, type Line, storedChat } from './chats';
import { PARK_PEOPLE } from './park-people';
import type { Save } from './save';

/** The people whom tests ask for by their part, all as seen from the played Zoi. */
export const CAST = {
  played: 101,
  spouse: 102,
  /** Plays the second household. Her chat starts with unread texts. */
  bestFriend: 103,
  child: 104,
  teen: 105,
  mother: 106,
  dead: 107,
  /** Nine and ten sort one way as numbers and the other way as text. Neither has a chat yet. */
  nine: 9,
  ten: 10,
  boss: 112,
  samRivera: 115,
  samWhitlock: 116,
  blocker: 120,
  knownWithoutNumber: 127,
  townsperson: 900,
} as const;

/**
 * Returns an object with a single entry, ready to be spread beside others. `hoursAgo` counts back
 * from the real clock at the moment of the call and has no link to the game days in `lines`: 5
 * puts `last` 18,000,000 ms before now, whatever day the texts carry.
 */
function chatWith(id: number, hoursAgo: number, lines: Line[], more?: Partial<Conversation>) {
  // `map` keeps the order, so the played person comes first and is the one from whose side the
  // chat is stored. Swapping the two would mark the wrong person's texts as the AI's.
  const [mine, other] = [CAST.played, id].map((wanted) => PARK_PEOPLE.find((one) => one.id === wanted));
  // `find` gives undefined for an id that nobody has, and `storedChat` needs two real people. The
  // error comes when `chats` is called, not when the module loads.
  if (!mine || !other) throw new Error(`nobody has the id ${id}`);
  // `more` is spread last, so a field in it replaces the one from `storedChat` whole and is not
  // merged into it: the best friend's `unread` takes the place of the empty one. The key sorts ids
  // as text, so 101 and 102 give 101_102, but 9 and 101 would give 101_9.
  return { [chatKey(mine.id, id)]: { ...storedChat(mine, other, lines, hoursAgo), ...more } };
}

/**
 * Stays a function so that each call reckons `last` from the current time and builds new objects.
 * The hours make the best friend's chat the most recent, then the spouse's, the mother's and the
 * blocker's. Game times must fit the save's start on day 1002 at 13:05: the newest text is from
 * 12:58 that day, and the start falls between the block's day 1000 and its `nextDay` 1004. A
 * second chat with the same person would overwrite the first, as both share a key.
 */
const chats = (): Record<string, Conversation> => ({
  ...chatWith(
    CAST.bestFriend,
    0,
    [
      [101, 1001, '18:40', 'Thank you for the emergency latte. You saved a book cover today'],
      [103, 1001, '18:42', 'i accept payment in gossip ☕'],
      [103, 1002, '12:58', 'MINA'],
      [103, 1002, '12:58', 'felix just ordered TWO coffees and walked toward the clinic 👀'],
    ],
    { unread: { [CAST.played]: true } },
  ),
  ...chatWith(CAST.spouse, 1, [
    [101, 1002, '08:31', 'Did I leave my sketchbook in the kitchen?'],
    [102, 1002, '08:34', 'In the fridge. Next to the soup.'],
  ]),
  ...chatWith(CAST.mother, 5, [
    [
      106,
      1001,
      '09:02',
      'The tulips your father planted have come up... Will you come and see them on Sunday?',
    ],
    [101, 1001, '09:20', "Wouldn't miss it ❤️"],
    [106, 1001, '09:26', 'Good. Bring a proper jacket. Love, Mum'],
  ]),
  ...chatWith(
    CAST.blocker,
    30,
    [
      [101, 1000, '16:10', 'It was an affectionate drawing, Victor'],
      [120, 1000, '16:15', 'You gave me the body of a goose.'],
    ],
    {
      block: {
        by: String(CAST.blocker),
        day: 1000,
        why: 'the caricature at the spring fair',
        kind: 'fedUp',
        nextDay: 1004,
      },
    },
  ),
});

/**
 * `tiesFrom` splits each pair into two ties: 'Son/Mother' for 101 and 104 makes 104 the son in
 * 101's tie, with friendship 70, and 101 the mother in the tie back, with 76. A label without a
 * slash serves both ways, and a kind left out counts as 0. Written pairs win over the ties that a
 * shared home or workplace would give.
 */
export const PARK_SAVE: Save = {
  title: 'The Parks',
  folder: 'Park_01',
  slot: 'Park_slot_1',
  savedTime: '2025-03-04 18:30:00',
  start: { day: 1002, hour: 13, minute: 5 },
  played: CAST.played,
  people: PARK_PEOPLE,
  homes: {
    1: 'Park House',
    2: 'The Loft',
    3: 'Yoon Cottage',
    4: 'The Flatshare',
    5: 'Harbour View',
    6: 'The Old Chapel',
    7: 'Marino House',
    8: 'Nair House',
    9: 'Gull Cottage',
    10: 'Hale Villa',
    11: 'Haddad House',
    12: 'Bell Cottage',
  },
  pairs: [
    [101, 102, 'Spouse', { Friendship: [78, 84], Romance: [82, 88], Family: [80, 85] }],
    [101, 104, 'Son/Mother', { Friendship: [70, 76], Family: [92, 90] }],
    [101, 105, 'Daughter/Mother', { Friendship: [58, 41], Family: [90, 72] }],
    [101, 106, 'Mother/Daughter', { Friendship: [52, 66], Family: [78, 94] }],
    [101, 107, 'Father/Daughter', { Friendship: [74, 77], Family: [90, 93] }],
    [101, 108, 'Brother/Sister', { Friendship: [55, 63], Family: [68, 64] }],
    // Mina's nine friends: enough for their group to start folded.
    [101, 103, 'Best Friend', { Friendship: [86, 92] }],
    [101, 9, 'Close Friend', { Friendship: [64, 58] }],
    [101, 10, 'Friend', { Friendship: [41, 47] }],
    [101, 109, 'Friend', { Friendship: [44, 60] }],
    [101, 116, 'Friend', { Friendship: [33, 28] }],
    [101, 117, 'Friend', { Friendship: [52, 49] }],
    [101, 119, 'Friend', { Friendship: [30, 38] }],
    [101, 124, 'Close Friend', { Friendship: [61, 66] }],
    [101, 126, 'Friend', { Friendship: [36, 54] }],
    [101, 112, 'Boss/Coworker', { Friendship: [18, 26], Business: [52, 64] }],
    [101, 115, 'Coworker', { Friendship: [24, 35], Business: [38, 55] }],
    [101, 120, 'Rival', { Friendship: [-14, -48] }],
    [101, 121, '...', { Friendship: [2, 4] }],
    [101, 127, 'Acquaintance', { Friendship: [4, 1] }, 'no numbers'],
    [102, 104, 'Son/Father', { Friendship: [72, 80], Family: [93, 91] }],
    [102, 105, 'Daughter/Father', { Friendship: [60, 52], Family: [91, 76] }],
    [102, 106, 'Mother-in-law/Son-in-law', { Friendship: [40, 57], Family: [45, 60] }],
    [102, 103, 'Friend', { Friendship: [31, 44] }],
    [102, 110, 'Friend', { Friendship: [46, 43] }],
    [102, 113, 'Friend', { Friendship: [39, 56] }],
    [102, 123, 'Best Friend', { Friendship: [76, 83] }],
    [104, 105, 'Sister/Brother', { Friendship: [62, 40], Family: [75, 70] }],
    [104, 106, 'Grandmother/Grandson', { Friendship: [66, 71], Family: [74, 93] }],
    [105, 106, 'Grandmother/Granddaughter', { Friendship: [50, 68], Family: [70, 92] }],
    [105, 108, 'Uncle/Niece', { Friendship: [66, 61], Family: [55, 58] }],
    [105, 122, 'Friend/Crush', { Friendship: [54, 62], Romance: [12, 40] }],
    [105, 114, 'Acquaintance', { Friendship: [8, 22] }],
    [106, 107, 'Late Husband/Wife', { Friendship: [88, 90], Romance: [80, 84], Family: [95, 96] }],
    [106, 108, 'Son/Mother', { Friendship: [58, 49], Family: [93, 80] }],
    [106, 109, 'Close Friend', { Friendship: [67, 72] }],
    [106, 126, 'Friend', { Friendship: [51, 59] }],
    [103, 111, 'Close Friend', { Friendship: [63, 69] }],
    [103, 10, 'Friend', { Friendship: [37, 25] }],
    [103, 118, 'Dating', { Friendship: [45, 58], Romance: [42, 61] }],
    [9, 10, 'Friend/Crush', { Friendship: [43, 56], Romance: [18, 46] }],
    [9, 118, 'Friend', { Friendship: [34, 50] }],
    [109, 110, 'Spouse', { Friendship: [80, 86], Romance: [71, 79], Family: [90, 92] }],
    [109, 111, 'Daughter/Mother', { Friendship: [64, 53], Family: [94, 82] }],
    [110, 111, 'Daughter/Father', { Friendship: [57, 60], Family: [91, 86] }],
    [111, 127, 'Crush/Acquaintance', { Friendship: [15, 9], Romance: [44, 6] }, 'no numbers'],
    [112, 113, 'Spouse', { Friendship: [74, 81], Romance: [66, 75], Family: [82, 84] }],
    [112, 114, 'Daughter/Mother', { Friendship: [61, 68], Family: [90, 88] }],
    [113, 114, 'Daughter/Father', { Friendship: [70, 55], Family: [92, 85] }],
    [116, 117, 'Spouse', { Friendship: [79, 75], Romance: [85, 83], Family: [78, 74] }],
    [120, 121, 'Spouse', { Friendship: [28, 11], Romance: [35, 14], Family: [55, 48] }],
    [120, 122, 'Son/Father', { Friendship: [30, 12], Family: [70, 52] }],
    [121, 122, 'Son/Mother', { Friendship: [52, 47], Family: [84, 76] }],
    [123, 124, 'Spouse', { Friendship: [83, 80], Romance: [87, 78], Family: [88, 86] }],
    [123, 125, 'Daughter/Father', { Family: [98, 90] }],
    [124, 125, 'Daughter/Mother', { Family: [97, 95] }],
    [128, 116, 'Friend', { Friendship: [48, 42] }],
  ],
  chats,
};
