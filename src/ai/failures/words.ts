/*
 * Keeps the player's sentences as constants, so that code and tests can refer to the same text.
 * `QB` picks between two versions of some of them once, when the module loads, because the
 * settings page they point to differs.
 */
import { QB } from '../../core/build';

/** The player's words for a request that failed. They never quote a server, an address or a key. */

export const WHY_NO_URL = 'Add an API base URL first.';
export const WHY_DECLINED =
  'Your AI provider declined to answer that one (its own safety filter). Try again or put it another way; if it keeps happening, another model or provider may be less strict.';
export const WHY_LONG =
  'This chat has grown too long to read in one go. The older texts are being tucked into memory; try again in a moment.';

export const WHY_NO_KEY = QB
  ? 'Nimbla AI has no key yet. Paste one in Settings > Nimbla AI, or pick another provider.'
  : 'Nimbla AI has no key yet. Open Settings > Patreon to link.';
export const WHY_KEY = "Your Nimbla key isn't working. It may have expired or been switched off.";
export const WHY_WAIT = 'Your spot is not ready yet. Nimbla will link you when one opens.';
/**
 * Goes with `keyRefused`, so it advises waiting before linking again.
 */
export const WHY_PATREON =
  "Nimbla AI didn't accept your key just now. Give it a minute and try again. If it keeps happening, open Settings > Patreon and link again.";
export const WHY_DENIED = QB
  ? 'Nimbla AI turned this request down. Open Settings > Nimbla AI to see any notices.'
  : 'Nimbla AI turned this request down. Open Settings > Patreon to see your link and any notices.';
export const WHY_MODEL =
  'That model is not part of your Nimbla plan. Pick Standard in the model menu to keep chatting.';
export const WHY_ALLOWANCE = "You've used up your Nimbla allowance for now.";
export const WHY_REROLLS = 'That reply has been tried three times. Send a new text to move on.';
/**
 * For a passing refusal, unlike `WHY_ALLOWANCE`, which is fatal.
 */
export const WHY_LIMIT = 'That was more than Nimbla allows right now. Give it a minute.';
export const WHY_BUSY = 'Nimbla is busy right now.';
/**
 * Returned with `guard` set and `fatal` false.
 */
export const WHY_GUARD =
  'Your Zoi started to say something they decided not to send. Try the text again, or put it another way.';
/**
 * A bare 524 gets these words, while a 502 whose body says "Overloaded" gets `WHY_BUSY`. Neither
 * is fatal.
 */
export const WHY_DOWN = "Nimbla can't be reached (it may be restarting).";
