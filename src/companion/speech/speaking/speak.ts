/** Speaks a line by the best route that works: streamed, then in whole clips, then in the phone's own voice. */
import { callWords } from '../../../chatkit/speech/words';
import { oneLine } from '../../../chatkit/words';
import { fresh } from '../../../core/async';
import { clamp } from '../../../core/basics/numbers';
import { errorText } from '../../../core/basics/text';
import type { MoodPart } from '../../link/protocol/calls';
import { quietly, speech } from '../../native';
import type { SpeakResult } from '../../native/speech';
import { voiceBlock } from '../prefs';
import { voiceState } from '../state';
import { type Reasons, reasonFor } from '../statuses';
import { limitText, outOfMinutes, setLimit } from './limit';
import { nativeSpeak } from './phone-voice';
import { listsOf, type MoodPlan } from './plan';
import {
  currentVoice,
  langOf,
  limited,
  makerService,
  moodPlan,
  say,
  streamOn,
  styled,
  ttsArgs,
  ttsOn,
  ttsOwn,
} from './routes';
import { scriptOk } from './wording';

/** How long the maker's stream is left alone, in seconds. */
const BACK_OFF = { failed: 300, busy: 30, least: 15, most: 60 };

const MAKER_REASONS: Reasons = {
  key: 'Nimbla did not accept your key for voices.',
  busy: 'The voice server is busy right now.',
  refused: 'That voice is not available on the server any more.',
  other: "Nimbla's voice could not be reached.",
};

const OWN_REFUSED = 'Your voice service refused that voice or model.';
const OWN_REASONS: Reasons = {
  key: 'Your voice service did not accept the key.',
  busy: 'Your voice service says too many requests.',
  refused: OWN_REFUSED,
  unusable: OWN_REFUSED,
  other: 'Your voice service could not be reached.',
};

/** A line on its way through the routes. */
interface Line {
  plan: MoodPlan;
  /** All of it, for when no clip could be asked for. */
  text: string;
  /** False once it has been hushed: no later route may take it up. */
  wanted(): boolean;
}

/**
 * Goes up with each hush. A line takes its `wanted` from the count at its start, so one hush turns
 * away every line begun before it and none begun after.
 */
let hushes = 0;

const notHushed = (): (() => boolean) => fresh(() => [hushes]);

/** Stops every sound of speech, and an answer that is still being written. */
export function hush(): void {
  // Counted first: a plugin call that settles because its sound is cut off must already find its
  // line unwanted, or the next route would speak the rest.
  hushes++;
  void quietly(() => speech('chatAbort')?.chatAbort());
  void quietly(() => speech('hush')?.hush());
  void quietly(() => globalThis.speechSynthesis?.cancel());
}

function noteLimit(): void {
  if (!voiceState.limitNoted) Object.assign(voiceState, { limitNoted: true, speakNote: limitText() });
}

function hitLimit(result: SpeakResult): void {
  setLimit(result);
  noteLimit();
}

const restOf = ({ plan }: Line, from: number): string => plan.sentences.slice(from).join(' ');

async function handToPhone(line: Line, rest: string, reason?: string): Promise<void> {
  if (!line.wanted()) return;
  // From here on `ttsOn` is false, so later lines go straight to the phone. A hushed line has
  // returned above, and so cannot switch the voice service off.
  voiceState.ttsDown = true;
  if (reason) voiceState.speakNote = `${reason} This phone's voice is used for the rest of this call.`;
  await nativeSpeak(rest, line.wanted);
}

async function speakWhole(line: Line, from: number): Promise<void> {
  const clips = listsOf(line.plan, from);
  const { speechUrl = '', speechModel } = voiceBlock();
  if (clips.sentences.length === 0 || !line.wanted()) return;
  // Always the maker's server: an own service is only streamed, and its failures go to the phone.
  const request = { ...clips, ...makerService(speechUrl), model: speechModel || 'nimbla-tts', speed: 1 };
  const result = await quietly(async () => (await speech('speakRemote')?.speakRemote(request)) ?? {});
  // A request that threw tells neither a status nor how far it got, so no reason is noted. The
  // phone says everything from `from` on, or the whole text when no clip was played before.
  if (!result) return handToPhone(line, from ? restOf(line, from) : line.text);
  // `played` counts within the clips sent, not within the plan. Of three clips, with one streamed
  // and one more played here, `from + played` is 2, and the phone says the third.
  const { failed, played = 0, status } = result;
  if (outOfMinutes(result)) hitLimit(result);
  else if (failed && played < clips.sentences.length)
    await handToPhone(line, restOf(line, from + played), reasonFor(status, MAKER_REASONS));
}

/** Sees to whatever a streamed or a live line left unspoken. */
export async function afterStream(line: Line, result: SpeakResult): Promise<void> {
  const { failed, played = 0, status, retry } = result;
  if (outOfMinutes(result) && !ttsOwn()) return hitLimit(result);
  if (!failed || !line.wanted() || played >= line.plan.sentences.length) return;
  if (ttsOwn()) return handToPhone(line, restOf(line, played), reasonFor(status, OWN_REASONS));
  // A busy server's `retry` is held between 15 and 60 seconds: 5 becomes 15, 200 becomes 60, and
  // none or 0 gives 30. After any other failure the stream rests for 300.
  const seconds =
    status === 429 ? clamp(retry || BACK_OFF.busy, BACK_OFF.least, BACK_OFF.most) : BACK_OFF.failed;
  voiceState.streamOff = { at: Date.now(), ms: seconds * 1000 };
  await speakWhole(line, played);
}

async function speakStreamed(line: Line): Promise<void> {
  const { plan } = line;
  // Tags go only into what is sent. The plan keeps the bare clips, so the phone does not read a
  // tag aloud when it takes over.
  const sentences = plan.sentences.map((clip, at) => styled(clip, plan.names[at]));
  let result: SpeakResult;
  voiceState.lastTiming = null;
  try {
    result = (await speech('speakStream')?.speakStream({ ...listsOf(plan), sentences, ...ttsArgs() })) ?? {};
  } catch (failure) {
    // For the maker, a rejection becomes a failed result with nothing played, and `afterStream`
    // then tries whole clips from the first. An own service's line goes to the phone at once.
    const status = errorText(failure) === 'nokey' ? 401 : 0;
    if (ttsOwn()) return handToPhone(line, line.text, reasonFor(status, OWN_REASONS));
    result = { failed: true, status };
  }
  voiceState.lastTiming = result.timing ?? null;
  await afterStream(line, result);
}

/** Settles when the line has been spoken, or cannot be. It never rejects. */
export async function speak(shown: string, moodParts?: MoodPart[]): Promise<unknown> {
  const wanted = notHushed();
  const text = say(shown);
  // Only the maker's voices are checked for script. Text they cannot read goes to the phone for
  // this line alone, as `ttsDown` stays false.
  if (!ttsOn() || !(ttsOwn() || scriptOk(text, langOf(currentVoice())))) return nativeSpeak(text, wanted);
  if (limited()) return noteLimit();
  const parts = moodParts?.length
    ? moodParts.map(({ t, mood }) => ({ t: say(t ?? ''), mood }))
    : [{ t: text }];
  if (!streamOn()) return speakWhole({ plan: moodPlan(parts, 1), text, wanted }, 0);
  const words = parts.map((part) => ({ ...part, t: oneLine(callWords(part.t)) })).filter(({ t }) => t);
  return words.length > 0 && speakStreamed({ plan: moodPlan(words, 1), text, wanted });
}
