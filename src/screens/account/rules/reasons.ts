/**
 * Holds the words and the follow-up for each way a key can stop working. `keyReasonInfo` looks a
 * reason word up and always gives a complete entry, so callers need no branch for words they don't
 * know. The types are derived from the table, so a new entry extends them by itself.
 */
export const ACCESS_OFF_TEXT =
  'Nimbla AI is turned off after three strikes; your strikes are in Settings > Patreon.';

/** Every way in which a key stops working. `link`: the account page offers to link again. Nothing links by itself. */
const KEY_REASONS = {
  seat_freed: {
    title: 'Your seat was freed',
    text: 'Nimbla is asking for your seat back by itself; if it stays off, link Patreon again.',
    link: true,
    act: 'rejoin',
  },
  deleted: {
    title: 'Your key was deleted',
    text: 'Link Patreon again to get a new key.',
    link: true,
    act: 'link',
  },
  replaced: {
    title: 'This key was replaced',
    text: 'You linked on another device; link again here to use Nimbla AI on this one.',
    link: true,
    act: 'link',
  },
  membership_ended: {
    title: 'Your Patreon membership ended',
    text: 'Follow or join the Nimbla page on Patreon again, then link.',
    link: true,
    act: 'join',
  },
  access_off: { title: 'Access turned off', text: ACCESS_OFF_TEXT, link: false, act: 'strikes' },
  blocked: {
    title: 'Your Nimbla AI key is turned off',
    text: 'Nimbla could not read why yet; try again in a few minutes.',
    link: false,
    act: 'later',
  },
  membership_paused: {
    title: 'Your Patreon membership is not active',
    text: 'Follow or join the Nimbla page on Patreon; Nimbla AI turns on by itself.',
    link: true,
    act: 'join',
  },
  free_closed: { title: 'Nimbla AI Free is closed', text: 'Check back later.', link: true, act: 'wait' },
  waitlisted: {
    title: "You're in line",
    text: 'Link Patreon again to keep your place.',
    link: true,
    act: 'wait',
  },
  later: {
    title: 'Nimbla could not check your key',
    text: 'Try again in a few minutes; your key is still saved.',
    link: false,
    act: 'later',
  },
  unknown: {
    title: "Your Nimbla key isn't working",
    text: 'Link again, or try again in a few minutes.',
    link: true,
    act: 'link',
  },
};

/**
 * Follows the table's keys: renaming one makes the compiler point at each typed use of the old
 * word.
 */
export type Reason = keyof typeof KEY_REASONS;

/**
 * Looks at the table's own keys only, so a word such as "toString", which every object inherits,
 * is not taken for a reason.
 */
export const isReason = (word: string): word is Reason => Object.keys(KEY_REASONS).includes(word);

/**
 * An unrecognised or empty word becomes `unknown`, and the returned `reason` says so too; the
 * original word is not passed on. The entry is copied into a new object, so changing the result
 * leaves the table as it was.
 */
export function keyReasonInfo(word: string) {
  const reason = isReason(word) ? word : 'unknown';
  return { reason, ...KEY_REASONS[reason] };
}

export type KeyInfo = ReturnType<typeof keyReasonInfo>;
