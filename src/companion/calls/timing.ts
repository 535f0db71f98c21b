import type { TurnTiming } from '../link/protocol/calls';
import type { SpeakTiming } from '../native/speech';

export interface TurnClock {
  route: TurnTiming['route'];
  /** When the turn began, when the first of its text came, and when all of it had. */
  t0: number;
  tFirst?: number;
  tAll?: number;
  text: string;
  cut: boolean;
}

/** What the game's log is told of a turn. A figure without a source is left out. */
export function turnTimes(
  { route, t0, tFirst, tAll, text, cut }: TurnClock,
  sound?: SpeakTiming | null,
): TurnTiming {
  const { clips = [], playAt, underruns = -1 } = sound ?? {};
  const since = (time?: number) => (time ? time - t0 : undefined);
  const gaps = clips.slice(1).map(({ gap }) => Math.max(0, Number(gap) || 0));
  const waits = clips.map(({ ask, first }) => Math.max(0, first - ask));
  return {
    route,
    words: text.split(/\s+/).filter(Boolean).length,
    cut,
    text_first_ms: since(tFirst),
    text_all_ms: since(tAll),
    audio_first_ms: since(playAt),
    underruns: typeof underruns === 'number' && underruns >= 0 ? underruns : undefined,
    ...(clips.length > 0 && {
      clips: clips.length,
      gap_max_ms: Math.max(0, ...gaps),
      gap_total_ms: gaps.reduce((sum, gap) => sum + gap, 0),
      tts_first_ms: waits[0],
      tts_slowest_ms: Math.max(...waits),
    }),
  };
}
