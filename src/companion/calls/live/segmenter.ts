/** Cuts a reply into sentences to speak while it is still arriving. */
import { withoutThinkingAtEnd, withoutThinkingSoFar } from '../../../ai/inline-thinking';
import { sentenceEnds } from '../../../chatkit/speech/turn';
import { keepStress } from '../../../chatkit/speech/words';
import { isMood, type Mood } from '../../speech/speaking/tables';
import { quotedOnly, REACH, sayable, withoutDirections } from './filters';

/** In characters. A shorter sentence is spoken together with the next. */
const SHORTEST = 24;
const MOST_SAID = 600;

const JSON_START = /^(?:\{|```|\[\s*["{])/;
const STARRED = /^\*+([^*]+)\*+/;

type Emit = (sentence: string, mood: Mood) => void;
type Mode = 'json' | 'quoted' | 'text';

function modeOf(reply: string, atEnd: boolean): Mode | null {
  const start = reply.trimStart();
  if (!start || (!atEnd && start.length < 3 && /^[[`]/.test(start))) return null;
  if (JSON_START.test(start)) return 'json';
  return /^["“]/.test(start) ? 'quoted' : 'text';
}

/** Gathers words, and gives out each sentence as soon as it is whole. */
function sentenceMaker(emit: Emit, english: boolean) {
  const state = { sentence: '', mood: 'neutral' as Mood, given: 0 };

  function giveOut(length = state.sentence.length): void {
    const words = sayable(state.sentence.slice(0, length));
    state.sentence = state.sentence.slice(length);
    if (!words || state.given >= MOST_SAID) return;
    state.given += words.length;
    emit(words, state.mood);
  }

  /** As if a letter followed: a stop at the very end may be part of "3.5", while "。" ends its sentence at once. */
  const firstEnd = (): number | undefined =>
    sentenceEnds(`${state.sentence}x`, english).find(
      (end) => state.sentence.slice(0, end).replace(/\s/g, '').length >= SHORTEST,
    );

  return {
    soFar: () => state.sentence,
    end: () => giveOut(),
    add(words: string): void {
      state.sentence += words;
      for (let end = firstEnd(); end; end = firstEnd()) giveOut(end);
    },
    setMood(mood: Mood): void {
      if (mood !== state.mood) giveOut();
      state.mood = mood;
    },
  };
}

type Sentences = ReturnType<typeof sentenceMaker>;

/** Reads what `text` begins with, and says how many characters that was: none while it must wait for more. */
type Reader = (text: string, atEnd: boolean, sentences: Sentences) => number;

const readWords: Reader = (text, _atEnd, sentences) => {
  const [words = ''] = text.split(/[[*]/, 1);
  sentences.add(words);
  return words.length;
};

const readTag: Reader = (text, atEnd, sentences) => {
  const close = text.indexOf(']');
  if (close < 0) return atEnd ? text.length : Number(text.length > REACH);
  const tag = text.slice(1, close).toLowerCase();
  if (isMood(tag)) sentences.setMood(tag);
  else sentences.add(' ');
  return close + 1;
};

/** Only the word after the stars tells a stressed word from an action. */
const readStars: Reader = (text, atEnd, sentences) => {
  const [block, inner = ''] = STARRED.exec(text) ?? [];
  if (!block) return atEnd || text.length > REACH ? text.search(/[^*]|$/) : 0;
  const after = text.slice(block.length);
  if (!atEnd && !after.trim()) return 0;
  sentences.add(keepStress(sentences.soFar(), inner, after) ? inner : ' ');
  return block.length;
};

const READERS: Record<string, Reader> = { '[': readTag, '*': readStars };

export function liveSegmenter(emit: Emit, english = true) {
  const fresh = () => ({
    taken: '',
    pending: '',
    mode: null as Mode | null,
    quoted: quotedOnly(),
    undirected: withoutDirections(),
    sentences: sentenceMaker(emit, english),
  });
  let raw = '';
  let state = fresh();

  function read(reply: string, atEnd: boolean): void {
    // What was taken so far has turned out to be thinking.
    if (!reply.startsWith(state.taken)) state = fresh();
    state.mode ??= modeOf(reply, atEnd);
    if (!state.mode) return;
    const piece = reply.slice(state.taken.length);
    state.taken = reply;
    if (state.mode === 'json') return;
    state.pending += state.undirected(state.mode === 'quoted' ? state.quoted(piece) : piece, atEnd);
    while (state.pending) {
      const length = (READERS[state.pending.charAt(0)] ?? readWords)(state.pending, atEnd, state.sentences);
      if (length === 0) return;
      state.pending = state.pending.slice(length);
    }
  }

  return {
    feed(piece: string): void {
      raw += piece;
      read(withoutThinkingSoFar(raw), false);
    },
    end(): void {
      read(withoutThinkingAtEnd(raw), true);
      state.sentences.end();
    },
    /** Nothing of a JSON reply is given out: the game reads it. */
    json: (): boolean => state.mode === 'json',
  };
}
