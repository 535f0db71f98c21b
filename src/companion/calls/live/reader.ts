import { callPacker } from '../../../chatkit/speech/clips';
import { callTurn } from '../../../chatkit/speech/turn';
import type { MoodPart } from '../../link/protocol/calls';
import { scriptOk } from '../../speech/speaking/wording';
import { liveSegmenter } from './segmenter';

/** Reads one streamed turn, in English or not: pieces of the reply go in, and clips for a voice of that language come out. */
export function turnReader(language: string, inEnglish: boolean, speakClip: (clip: MoodPart) => void) {
  const english = inEnglish && ['', 'en'].includes(language);
  const cutter = callTurn({ english });
  const packer = callPacker();
  /** From the first sentence on that the voice cannot read, so that nothing is heard out of turn. */
  const unread: string[] = [];
  /** What the turn says, with the sentences of one mood run together. */
  const said: MoodPart[] = [];

  const segmenter = liveSegmenter((sentence, mood) => {
    const t = cutter.take(sentence);
    const last = said[said.length - 1];
    if (!t) return;
    if (last?.mood === mood) last.t += ` ${t}`;
    else said.push({ t, mood });
    if (unread.length > 0 || !scriptOk(t, language)) unread.push(t);
    else packer.add(t, mood).forEach(speakClip);
  }, english);

  return {
    said,
    unread: (): string => unread.join(' '),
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
