/** Samples of the maker's voices. */
import { ownerFirst } from '../../core/session';
import { speech } from '../native';
import type { ClipLists } from '../native/speech';
import { autoQwen } from '../speech/catalogue/shown';
import { fetchGameKey, hasVault, keyAdvice, refreshKey } from '../speech/keys';
import { engine, voiceBlock } from '../speech/prefs';
import { limit, limitText, outOfMinutes, setLimit } from '../speech/speaking/limit';
import { listsOf } from '../speech/speaking/plan';
import { kokoroAuto, langOf, moodPlan, ttsReady } from '../speech/speaking/routes';
import { SAMPLES } from '../speech/speaking/tables';
import { type Reasons, reasonFor } from '../speech/statuses';
import { NO_VAULT, voiceNote } from './choice';
import { designOn, ensureAuto, madeVoice } from './made/voices';
import { KEY_NOT_ACCEPTED, SERVER_BUSY, UNREACHED } from './made/words';

/**
 * Lets the player hear the maker's voices before choosing. previewVoice speaks one line in the
 * language of the voice, and previewMoods speaks a line for each mood that suits the engine. Both
 * end in play, which checks readiness and the limit, sends the request to the native plugin and
 * puts the outcome in the voice note. Only previewVoice looks for a missing voice or key first.
 */
const REASONS: Reasons = {
  key: KEY_NOT_ACCEPTED,
  busy: SERVER_BUSY,
  refused: 'That voice is not available on the server.',
  other: UNREACHED,
};

/** Qwen has clips for only some of the moods. */
const MOOD_LINES = [
  { mood: 'neutral', t: "I'm just talking normally, nothing special going on.", qwen: true },
  { mood: 'happy', t: 'And this is me when something good happens today!', qwen: true },
  { mood: 'excited', t: 'Oh my gosh, you will never guess what just happened!' },
  { mood: 'teasing', t: "Oh, really? Well, that's not what I heard, you know." },
  { mood: 'sad', t: 'This one is for the days when everything feels heavy...', qwen: true },
  { mood: 'tired', t: "Honestly, I'm so tired I could fall asleep right here." },
  { mood: 'quiet', t: "And this is how I sound when I don't want to be heard.", qwen: true },
  { mood: 'annoyed', t: 'Seriously, I told you twice already, come on now.', qwen: true },
];

let fetchingKey = false;

const keyWords = (): string => (hasVault() ? keyAdvice(' to hear voices') : NO_VAULT);

async function play(voice: string, clips: ClipLists, reasons: Reasons): Promise<void> {
  if (!ttsReady()) return voiceNote(keyWords());
  voiceNote(limitText());
  // The limit text is already in the note by now, so a standing limit ends the preview without a
  // request.
  if (limit()) return;
  const { speechUrl: url = '', speechModel } = voiceBlock();
  try {
    const request = { ...clips, url, model: speechModel || 'nimbla-tts', voice, speed: 1 };
    const result = await speech('speakRemote')?.speakRemote(request);
    // Running out of minutes is handed to setLimit as well as shown; other failures are only
    // turned into words.
    if (result?.failed)
      voiceNote(outOfMinutes(result) ? limitText(setLimit(result)) : reasonFor(result.status, reasons));
  } catch {
    // A call that throws gives no status to explain, so the key advice stands in for a reason.
    voiceNote(keyWords());
  }
}

/** The game may hold a key that has not reached the phone yet. */
async function fetchKey(): Promise<void> {
  // A second tap during a fetch does not wait for it: its preview goes on to play, which reports
  // the key as it then stands.
  if (fetchingKey || !hasVault()) return;
  fetchingKey = true;
  if (await fetchGameKey()) await refreshKey();
  fetchingKey = false;
}

async function automaticVoice(): Promise<string> {
  // Kokoro has its own automatic choice. Otherwise a made voice comes first; with design on and
  // none made, the empty result leads on to ensureAuto instead of settling for a Qwen voice.
  const known = engine() === 'kokoro' ? kokoroAuto() : madeVoice() || (designOn() ? '' : autoQwen());
  if (known) return known;
  voiceNote(`Getting ${ownerFirst()}’s voice ready...`);
  return ensureAuto();
}

/** Empty is the Automatic voice. */
export async function previewVoice(id: string): Promise<void> {
  const voice = id || (await automaticVoice());
  if (!voice) return voiceNote(`Could not get a voice for ${ownerFirst()} yet.`);
  if (!ttsReady()) await fetchKey();
  // The name goes in through a function because replace would read signs such as `$&` in a plain
  // string as patterns. A language without a sample gives an empty line.
  const line = (SAMPLES[langOf(voice)] ?? '').replace('{n}', ownerFirst);
  await play(voice, { sentences: [line] }, REASONS);
}

export function previewMoods(voice: string): Promise<void> {
  // Kokoro gets all eight lines; any other engine gets the five marked for Qwen.
  const lines = MOOD_LINES.filter(({ qwen }) => qwen || engine() === 'kokoro');
  return play(voice, listsOf(moodPlan(lines, 1, true)), { ...REASONS, key: UNREACHED });
}
