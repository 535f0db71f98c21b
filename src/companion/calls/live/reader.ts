import { callPacker } from '../../../chatkit/speech/clips';
import { callTurn } from '../../../chatkit/speech/turn';
import type { MoodPart } from '../../link/protocol/calls';
import { scriptOk } from '../../speech/speaking/wording';
import { liveSegmenter } from './segmenter';

/** Reads one streamed turn: pieces of the reply go in, and clips for a voice of that language come out. */
export function turnReader(language: string, speakClip: (clip: MoodPart) => void) {
  const cutter = callTurn({ english: language === '' || language === 'en' });
  const packer = callPacker();
  /** What the turn says, with the sentences of one mood run together. */
  const said: MoodPart[] = [];

  const segmenter = liveSegmenter((sentence, mood) => {
    const t = cutter.take(sentence);
    const last = said[said.length - 1];
    if (!t) return;
    if (last?.mood === mood) last.t += ` ${t}`;
    else said.push({ t, mood });
    if (scriptOk(t, language)) packer.add(t, mood).forEach(speakClip);
  });

  return {
    said,
    cut: cutter.cut,
    json: segmenter.json,
    feed(piece: string): void {
      segmenter.feed(piece);
      packer.tick().forEach(speakClip);
    },
    end(): void {
      segmenter.end();
      packer.flush().forEach(speakClip);
    },
  };
}
