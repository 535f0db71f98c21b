import { clamp } from '../../core/basics/numbers';
import { oneLine } from '../words';

/** In characters: the longest clip, where a longer one is best cut, and the shortest piece a cut may leave. */
const CLIP = { max: 150, want: 110, least: 30 };
const CJK_CLIP = { max: 60, want: 45, least: 12 };
const CJK = /[\u3040-\u30FF\u3400-\u9FFF]/;
const PAUSES = [',', ';', '，', '、'];
/** A clip this long is worth a request of its own. */
const READY = 60;
const NEUTRAL = 'neutral';

interface Clip {
  t: string;
  mood: string;
}

/** Each member gives the clips that are ready to be spoken now. */
interface CallPacker {
  add(text: string, mood?: string): Clip[];
  /** After a pause in the stream. */
  tick(): Clip[];
  flush(): Clip[];
}

function cutPoint(text: string, want: number, least: number): number {
  const latest = clamp(want, 0, text.length - least - 1);
  const pause = Math.max(...PAUSES.map((mark) => text.lastIndexOf(mark, latest)));
  return [pause, text.lastIndexOf(' ', latest)].find((at) => at >= least) ?? latest;
}

/** One sentence in pieces that a voice server handles well. The words never change. */
export function callClips(text: string | null | undefined, max?: number): string[] {
  let rest = oneLine(text ?? '');
  const sizes = CJK.test(rest) ? CJK_CLIP : CLIP;
  const limit = max && max > 0 ? max : sizes.max;
  const clips: string[] = [];
  while (rest.length > limit) {
    const end = cutPoint(rest, Math.min(limit - 10, sizes.want), sizes.least) + 1;
    clips.push(rest.slice(0, end).trim());
    rest = rest.slice(end).trim();
  }
  return rest ? [...clips, rest] : clips;
}

function joined(pending: Clip, next: Clip): Clip | null {
  const length = pending.t.length + next.t.length;
  const tooShortAlone = pending.t.length < CLIP.least && length < CLIP.max;
  if (!tooShortAlone && !(pending.mood === next.mood && length < CLIP.want)) return null;
  return { t: `${pending.t} ${next.t}`, mood: pending.mood === NEUTRAL ? next.mood : pending.mood };
}

/** Packs a turn's sentences into a few clips, so that it takes one to three requests and not one a sentence. */
export function callPacker(): CallPacker {
  let pending: Clip | null = null;
  let speaking = false;

  function giveOut(atLeast: number): Clip[] {
    if (!pending || pending.t.length < atLeast) return [];
    const clip = pending;
    pending = null;
    speaking = true;
    return [clip];
  }

  function addClip(clip: Clip): Clip[] {
    const both = pending && joined(pending, clip);
    const ready = both ? [] : giveOut(0);
    pending = both ?? clip;
    return [...ready, ...giveOut(READY)];
  }

  return {
    add: (text, mood) => callClips(text).flatMap((t) => addClip({ t, mood: mood || NEUTRAL })),
    // The first clip goes early, so that the voice starts soon.
    tick: () => giveOut(speaking ? READY : CLIP.least),
    flush: () => giveOut(0),
  };
}
