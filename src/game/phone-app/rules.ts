/*
 * Holds the wording and the checks for linking the game to a phone: a title and text for each link
 * state, a sentence for each problem word, and the function that turns a typed code into the
 * settings record. That function gives a record on success and a string on refusal, so its caller
 * tells the two apart by type and does the storing itself.
 */
import { PHONE_RELAY } from '../../ai/providers/hosts';
import { plainDigits } from '../../core/basics/text';
import type { PhoneLinkState } from '../../core/phone-link';
import type { Settings } from '../../core/records/settings-record';

/**
 * Measured after the spaces around the code are trimmed: 120 characters pass, 121 are refused.
 */
const CODE_MAX = 120;
const RELAY_ADDRESS = /^wss?:\/\/\S+$/i;

/**
 * The Record type makes the compiler demand an entry for each link state, while a lookup in the
 * PA_PROBLEMS map can come back undefined.
 */
export const STATE_WORDS: Record<PhoneLinkState, { title: string; text: string }> = {
  off: {
    title: 'Play on your phone',
    text: 'Install the Nimbla app on your Android phone and type the code it shows here.',
  },
  connecting: {
    title: 'Linking...',
    text: 'Waiting for the link service. The game keeps trying; check that this PC is online.',
  },
  connected: {
    title: 'Linked',
    text: 'This game is linked to your phone. If the phone shows a code, tap Unlink first.',
  },
};

/** By the word that the game's end of the link reports. */
export const PA_PROBLEMS = new Map([
  ['bad_code', 'That code is not right. Check it on the phone and type it again.'],
  ['code_expired', 'That code ran out. Get a new one on the phone (Settings > Game link) and type it here.'],
  ['rate_limited', 'Too many tries. Wait a bit, then try again.'],
  ['unpaired', 'The link was removed from the phone, so this game is unlinked.'],
  ['refused', 'The link service did not accept that code. Check it on the phone and try again.'],
  ['room_full', 'That phone link already has the most phones it can have.'],
  [
    'replaced',
    'Another game connected with this link, so this one stopped. It tries again in a few minutes.',
  ],
]);

type PhoneLink = NonNullable<Settings['phoneLink']>;

/** The record to store for a typed code, or the words that refuse it. `developerUrl` is empty for players. */
export function linkFor(typed: string, developerUrl: string, saved?: PhoneLink): PhoneLink | string {
  // Trimming forgives spaces around the code; one left inside it is refused below.
  const token = plainDigits(typed).trim();
  if (!token) return 'Type the code from the phone app first.';
  if (token.length > CODE_MAX || /\s/.test(token)) return 'That does not look like a link code.';
  const url = developerUrl.trim() || (saved?.on ? saved.url : PHONE_RELAY);
  return RELAY_ADDRESS.test(url)
    ? { on: true, url, token }
    : 'The relay address should start with ws:// or wss://';
}
