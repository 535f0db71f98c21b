/** Turns a reply and its moods into the clips that a voice service is asked for. */
import { callClips, callPacker } from '../../../chatkit/speech/clips';
import { callSentences } from '../../../chatkit/speech/turn';
import { oneLine } from '../../../chatkit/words';
import { clamp } from '../../../core/basics/numbers';
import type { MoodPart } from '../../link/protocol/calls';
import type { ClipLists } from '../../native/speech';
import { knownMood, soundOf } from './tables';

const CJK = /[\u3040-\u30FF\u3400-\u9FFF]/;
const SENTENCE = /[\s\S]*?(?:[.!?…。！？।]+["')\]」”]*\s*|$)/g;

/** In characters: a clip shorter than `short` takes the next one in, and a last one shorter than `tail` is not left alone. */
const SIZES = { max: 150, short: 40, tail: 16, glue: ' ' };
const CJK_SIZES = { max: 60, short: 10, tail: 4, glue: '' };

type Sizes = typeof SIZES;

export interface MoodPlan extends ClipLists {
  speeds: number[];
  pitches: number[];
  volumes: number[];
  /** Each clip's mood. `moods` holds the voice server's words for them. */
  names: string[];
}

const sizesFor = (text: string): Sizes => (CJK.test(text) ? CJK_SIZES : SIZES);

function joinShort(pieces: MoodPart[], { max, short, glue }: Sizes): MoodPart[] {
  const clips: MoodPart[] = [];
  for (const { t, mood } of pieces) {
    const last = clips[clips.length - 1];
    if (!last || last.t.length >= short || last.t.length + t.length >= max) clips.push({ t, mood });
    else Object.assign(last, { t: last.t + glue + t, mood: last.mood === 'neutral' ? mood : last.mood });
  }
  return clips;
}

function joinTail(clips: MoodPart[], { tail, glue }: Sizes): MoodPart[] {
  const [before, last] = clips.slice(-2);
  if (!before || !last || last.t.length >= tail) return clips;
  return [...clips.slice(0, -2), { ...before, t: before.t + glue + last.t }];
}

export function sentences(text: string): string[] {
  const whole = oneLine(text);
  const sizes = sizesFor(whole);
  const pieces = (whole.match(SENTENCE) ?? []).flatMap((sentence) => callClips(sentence, sizes.max));
  const clips = joinShort(
    pieces.map((t) => ({ t })),
    sizes,
  );
  return clips.length > 0 ? joinTail(clips, sizes).map(({ t }) => t) : [whole];
}

function packed(parts: MoodPart[], english: boolean): MoodPart[] {
  const packer = callPacker();
  const ready = parts.flatMap(({ t, mood }) =>
    callSentences(t, english).flatMap((one) => packer.add(one, mood)),
  );
  return [...ready, ...packer.flush()];
}

/** `full` leaves the packer out, so that a sample keeps each of its moods. */
export function clipsOf(reply: MoodPart[], { full = false, english = true } = {}): MoodPart[] {
  const parts = reply.map(({ t, mood }) => ({ t, mood: knownMood(mood) }));
  const sizes = sizesFor(parts.map(({ t }) => t).join(''));
  if (sizes === SIZES && !full) return joinTail(packed(parts, english), sizes);
  const pieces = parts.flatMap(({ t, mood }) => sentences(t).map((piece) => ({ t: piece, mood })));
  return joinTail(joinShort(pieces, sizes), sizes);
}

export const speedOf = (mood: string | undefined, base = 1): number =>
  Math.round(clamp(base * soundOf(mood).speed, 0.6, 1.6) * 100) / 100;

/** Only the Qwen engine knows mood words. */
export const planOf = (clips: MoodPart[], base: number, moodWords: boolean): MoodPlan => ({
  sentences: clips.map(({ t }) => t),
  speeds: clips.map(({ mood }) => speedOf(mood, base)),
  pitches: clips.map(({ mood }) => soundOf(mood).pitch),
  volumes: clips.map(({ mood }) => soundOf(mood).volume),
  names: clips.map(({ mood }) => knownMood(mood)),
  ...(moodWords && { moods: clips.map(({ mood }) => soundOf(mood).word) }),
});

/** The plan as the plugin takes it, from that clip on. */
export const listsOf = (plan: MoodPlan, from = 0): ClipLists => ({
  sentences: plan.sentences.slice(from),
  speeds: plan.speeds.slice(from),
  pitches: plan.pitches.slice(from),
  volumes: plan.volumes.slice(from),
  moods: plan.moods?.slice(from),
});
