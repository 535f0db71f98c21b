/** Listening by a recorded clip, which the maker's server (the "rig") or the player's own service turns into words. */
import { MAKER_DOMAIN } from '../../../ai/providers/hosts';
import { within } from '../../../core/async';
import { errorText } from '../../../core/basics/text';
import { PLUGIN_MS, quietly, speech } from '../../native';
import { fetchGameKey, gameHoldsKey, hasVault, keyAdvice, keys, refreshKey } from '../keys';
import { callLanguage } from '../languages';
import { byok, pref, route, voiceBlock } from '../prefs';
import { foreignLanguage, voiceState } from '../state';
import { type Reasons, reasonFor, succeeded } from '../statuses';
import { type Listener, MIC_FAILED, MIC_REFUSED } from './listener';

const OWN_REASONS: Reasons = {
  key: 'Your speech service did not accept the key.',
  busy: 'Your speech service says too many requests.',
  other: 'Your speech service could not turn that into words.',
};

const MAKER_REASONS: Reasons = {
  key: 'Nimbla did not accept your voice key (it may not be allowed to use speech).',
  busy: 'Too many voice requests for now.',
  refused: "Nimbla's speech recognition is not available right now.",
  other: "Nimbla's speech recognition could not be reached.",
};

/**
 * Without `tryAgain`, so it ends the use of clips just as a refusal by the service does.
 */
const FAILED = { reason: 'The recording failed.' };
const KEY_JUST_CAME = 'Your Nimbla key has just reached this phone. Say that again.';

/**
 * Needs an address from the settings, a key in the vault and a plugin that records. `keys.stt` is
 * unset until `refreshKey()` has had its answer, so this is false before then.
 */
export const sttOwn = (): boolean => Boolean(byok().stt?.url && keys.stt && speech('recStart'));

/**
 * A player who chose their own service is never passed on to the maker's when theirs is
 * incomplete.
 */
const rigAvailable = (): boolean =>
  pref() === 'own' ? sttOwn() : Boolean(hasVault() && keys.maker && voiceBlock().url);

/** The next recording is a recorded clip. */
export const rigOn = (): boolean => rigAvailable() && pref() !== 'phone' && !voiceState.rigDown;

function transcriber(own: boolean) {
  // Without a language the service finds it out for itself.
  const language = foreignLanguage() ? '' : callLanguage();
  // An empty model falls to the default below as well as a missing one, because of `||`.
  const { url = '', model } = (own ? byok().stt : voiceBlock()) ?? {};
  return own
    ? { url: route(url, 'transcriptions'), model: model || 'whisper-1', slot: 'stt', language }
    : { url, model: model || 'nimbla-stt', slot: '', language };
}

/**
 * With a key in the vault and "nokey" still the answer, the address must be the obstacle, so that
 * case comes first.
 */
function whyNoKey(): string {
  if (keys.maker)
    return `This phone sends your Nimbla key only to ${MAKER_DOMAIN}, and the game's Nimbla AI address is another one.`;
  return gameHoldsKey()
    ? "The game's Nimbla key has not reached this phone."
    : `No Nimbla key yet. ${keyAdvice('')}`;
}

/**
 * Told apart by the presence of `text`. An empty text is still an answer: nothing was said, and
 * nothing failed.
 */
type Transcribed = { text: string } | { reason: string; tryAgain?: boolean };

/**
 * The key is fetched before `keys` is read anew, since `keys` is only a snapshot of the vault.
 * This recording is lost either way, so a key that has just come asks the player to repeat.
 */
async function withoutMakerKey(): Promise<Transcribed> {
  const came = await fetchGameKey();
  await refreshKey();
  return came && keys.maker ? { reason: KEY_JUST_CAME, tryAgain: true } : { reason: whyNoKey() };
}

async function transcribe(own: boolean): Promise<Transcribed> {
  try {
    const answer = await speech('recStop')?.recStop(transcriber(own));
    // No answer or a skipped one counts as silence, which leaves clips in use.
    if (!answer || answer.skipped) return { text: '' };
    if (succeeded(answer.status)) return { text: answer.text ?? '' };
    return { reason: reasonFor(answer.status, own ? OWN_REASONS : MAKER_REASONS) };
  } catch (failure) {
    if (errorText(failure) !== 'nokey') return FAILED;
    return own ? { reason: "Your speech service's key is not saved on this phone." } : withoutMakerKey();
  }
}

export const clipListener: Listener = {
  async begin(_keep, stillWanted) {
    voiceState.lastError = '';
    try {
      await speech('recStart')?.recStart();
    } catch (failure) {
      throw new Error(errorText(failure) === 'permission' ? MIC_REFUSED : MIC_FAILED);
    }
    // The start may have been cancelled or replaced during the wait, and then readiness must not
    // be announced.
    if (stillWanted()) voiceState.onReady();
  },

  async finish() {
    // Remembered before the wait, which can outlast the call. Otherwise an old failure would
    // switch off clips and show its error in the next call.
    const call = voiceState.speakCallId;
    const result = await within<Transcribed>(PLUGIN_MS, transcribe(pref() === 'own'), FAILED);
    if ('text' in result) return result.text;
    if (call !== voiceState.speakCallId) return '';
    // `rigOn()` reads this at the next start, so after a lasting failure the listener chosen is
    // another one. A key that has just come keeps clips on.
    voiceState.rigDown = !result.tryAgain;
    voiceState.lastError = result.tryAgain
      ? result.reason
      : `${result.reason} This phone's own recognizer is used for the rest of this call.`;
    // The caller gets no words, and the reason is left in `lastError`.
    return '';
  },

  cancel: () => void quietly(() => speech('recCancel')?.recCancel()),
};
