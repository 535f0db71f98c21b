/*
 * Answers what the phone asks about calls and voices. A spoken turn takes one of two ways:
 * `call.open` and `call.say` ask the AI here and return the whole answer, while `call.prep` gives
 * the phone a request to stream by itself and `call.done` brings back what came of it. Both ways
 * end in `answered`, which completes the transcript and tells whether the call is over.
 */
import { CLOUD } from '../../../../src/ai/providers/cloud';
import type { MoodPart, Prep, SpokenAnswer, VoiceBlock } from '../../../../src/companion/link/protocol/calls';
import { partsOf, requestFor } from '../../calls/ask';
import {
  type Call,
  callNamed,
  callStart,
  endCall,
  historyOf,
  setHistory,
  voiceTraits,
} from '../../calls/line';
import { changeVoices, voices } from '../../calls/voices';
import { settings } from '../../settings/record';
import { globals } from '../../surroundings';
import { type Answers, list, need, phone, text, zoi } from '../reach';

const DONE = { ok: true };
const OVER = { ok: false, end: true, error: 'That call is over.' };
/**
 * Tested on the player's line. "Talk to you later" matches, but "See you later" doesn't, because
 * "later" counts only after "talk".
 */
const GOODBYE = /\b(?:(?:good)?bye|good ?night|gotta go|talk (?:to you )?later)\b/i;

/**
 * The order matters, as later spreads win: the owner's saved pick replaces the empty `pick` and
 * 'English', and the traits go over both. An owner without a pick keeps the defaults.
 */
export const voiceBlock = (owner: string): VoiceBlock => ({
  engine: voices().engine,
  url: `${CLOUD.url}/v1/audio/transcriptions`,
  model: 'nimbla-stt',
  speechUrl: `${CLOUD.url}/v1/audio/speech`,
  speechModel: 'nimbla-tts',
  pick: '',
  presets: voices().presets,
  lang: 'English',
  speed: 1,
  ...voices().picks[owner],
  ...voiceTraits(owner),
});

/** The player's line stays in the transcript only once it has been answered. */
function dropUnanswered({ lines }: Call): void {
  if (lines.at(-1)?.r === 'me') lines.pop();
}

function heard(call: Call, words: string): Call {
  // A line still waiting for its answer gives way to the new one. If `call.prep` falls back and
  // the phone sends the same words with `call.say`, they stand in the transcript once.
  dropUnanswered(call);
  call.lines.push({ r: 'me', t: text(words) });
  return call;
}

/** In this town a goodbye is always answered by hanging up. */
function answered(call: Call, parts: MoodPart[]): SpokenAnswer {
  const words = parts.map(({ t }) => text(t)).join(' ');
  // Has to be read before the transcript changes below, while the player's line is still the last
  // one.
  const end = GOODBYE.test(call.lines.at(-1)?.t ?? '');
  if (!words) {
    dropUnanswered(call);
    return { ok: false };
  }
  call.lines.push({ r: 'zoi', t: words });
  call.hungBy = end ? 'zoi' : 'me';
  return { ok: true, text: words, parts, end };
}

async function answerWhole(call: Call): Promise<SpokenAnswer> {
  const { messages, maxTokens, young } = need(await requestFor(call));
  const asked = need(globals.HalcyraNet).chat(settings.getCfg(), messages, { tag: 'call', maxTokens, young });
  // A failed request counts as an empty answer, so the player's line is dropped and the phone gets
  // `ok: false` instead of an error.
  return answered(call, partsOf(call, await asked.catch(() => '')));
}

/** The phone has only the maker's key, so it can stream from no other provider. */
async function prepare(call: Call): Promise<Prep> {
  const { provider, model = CLOUD.model } = settings.getCfg();
  if (provider !== 'cloud') return { ok: false, fallback: true };
  const { messages, maxTokens, young } = need(await requestFor(call));
  return { ok: true, stream: { url: `${CLOUD.url}/v1/chat/completions`, model, messages, maxTokens, young } };
}

const onCall =
  <Args extends { id: string }, Answer>(work: (call: Call, args: Args) => Answer) =>
  (args: Args) => {
    // Looked up anew for each request. A call that can't be found gets `OVER` as a normal result,
    // which tells the phone to end it.
    const call = callNamed(text(args.id));
    return call ? work(call, args) : OVER;
  };

export const callAnswers: Answers<`call.${string}` | `voice.${'set' | 'save' | 'delete'}`> = {
  'voice.set': ({ voice, lang = 'English' }, owner) =>
    changeVoices({ picks: { ...voices().picks, [owner]: { pick: text(voice), lang: text(lang) } } }),
  'voice.save'({ name, voice }) {
    const saved = { id: `v${Date.now().toString(36)}`, name: text(name), voice: text(voice) };
    return changeVoices({ presets: [...voices().presets, saved] });
  },
  'voice.delete': ({ id }) => changeVoices({ presets: voices().presets.filter((saved) => saved.id !== id) }),

  'call.start': ({ other }) => callStart(other === undefined ? other : zoi(other), 'out'),
  'call.answer': ({ id }) => need(phone().answerCall)(text(id)),
  'call.decline': ({ id }) => need(phone().declineCall)(text(id)),
  'call.pickup': onCall((call) => {
    call.pickedUpAt = Date.now();
    return DONE;
  }),
  'call.open': onCall(answerWhole),
  'call.say': onCall((call, args) => answerWhole(heard(call, args.text))),
  'call.prep': onCall((call, args) => prepare(heard(call, args.text))),
  'call.done': onCall((call, args) =>
    answered(call, list(args.said).length ? args.said : partsOf(call, text(args.text))),
  ),
  'call.abort': onCall(dropUnanswered),
  'call.alert': onCall(() => ({ ...DONE, none: true })),
  'call.timing': ({ t }) => globals.HalcyraLog?.debug('call', 'a turn was spoken', { ...t }),
  'call.end': ({ id }) => endCall(text(id)),
  'call.delete': ({ id }, owner) =>
    setHistory(
      owner,
      historyOf(owner).filter((call) => call.id !== id),
    ),
};
