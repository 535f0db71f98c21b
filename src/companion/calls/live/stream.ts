/** Sends the chat request that the game has built, and speaks the reply while it is being written. */
import { bodyJson } from '../../../ai/request/http';
import { orElse, within } from '../../../core/async';
import { repliesInEnglish } from '../../../core/settings';
import type { MoodPart, PreparedStream } from '../../link/protocol/calls';
import { quietly, speech } from '../../native';
import type { ChatResult, SpeakResult } from '../../native/speech';
import { speedOf } from '../../speech/speaking/plan';
import { currentVoice, langOf, say, styled, ttsArgs, ttsOwn } from '../../speech/speaking/routes';
import { soundOf } from '../../speech/speaking/tables';
import { call, change, sameTurn } from '../state';
import { turnReader } from './reader';

/** A request whose connection has gone silent may never settle. */
const CHAT_MS = 60_000;

const NOT_SPOKEN: SpeakResult = { failed: true, status: 0, played: 0 };

/** The plugin's one listener hands each piece to the turn that is streaming, if any. */
const pieces = { hooked: false, sink: null as ((piece: string) => void) | null };

function sendPiecesTo(sink: (piece: string) => void): void {
  if (!pieces.hooked)
    void quietly(() =>
      speech('addListener')?.addListener('chatDelta', (delta) => pieces.sink?.(delta?.text ?? '')),
    );
  Object.assign(pieces, { hooked: true, sink });
}

const requestOf = ({ model, messages, maxTokens, young }: PreparedStream) => ({
  model,
  messages,
  stream: true,
  stream_options: { include_usage: true },
  max_tokens: maxTokens,
  metadata: {
    ...(young && { young_zoi: true }),
    // Lets the service's guard pass the reply on a sentence at a time.
    release: 'sentence',
    prompt_kind: 'call',
    spend_logs_metadata: { prompt_kind: 'call' },
  },
});

export type StreamedTurn = Awaited<ReturnType<typeof streamTurn>>;

/** Settles when the text has ended. The voice may go on until `sound` settles. */
export async function streamTurn(stream: PreparedStream) {
  const uninterrupted = sameTurn();
  const times = { t0: Date.now(), tFirst: 0 };
  const clips: MoodPart[] = [];
  let heard = '';

  const language = ttsOwn() ? '' : langOf(currentVoice());
  const reader = turnReader(language, repliesInEnglish(), ({ t, mood }) => {
    if (!uninterrupted()) return;
    const { pitch, volume, word } = soundOf(mood);
    const clip = { text: styled(say(t), mood), speed: speedOf(mood), pitch, volume, mood: word };
    clips.push({ t: say(t), mood });
    void quietly(() => speech('speakLiveAdd')?.speakLiveAdd(clip));
    if (call.act === 'thinking') change({ act: 'speaking' });
  });

  function sink(piece: string): void {
    times.tFirst ||= Date.now();
    heard += piece;
    reader.feed(piece);
  }

  sendPiecesTo(sink);
  const sound = orElse(async () => (await speech('speakLive')?.speakLive(ttsArgs())) ?? {}, NOT_SPOKEN);
  const request = { url: stream.url, json: bodyJson(requestOf(stream)) };
  const asked = orElse(() => speech('chatStream')?.chatStream(request), null);
  const answer = await within<ChatResult | null>(CHAT_MS, asked, null);
  if (pieces.sink === sink) pieces.sink = null;
  reader.end();
  // A hush has ended this turn's already, and the next turn's may be under way by now.
  if (uninterrupted()) {
    void quietly(() => speech('speakLiveEnd')?.speakLiveEnd());
    if (!answer) void quietly(() => speech('chatAbort')?.chatAbort());
  }
  const chat = answer ?? { text: heard, aborted: !uninterrupted() };
  return { chat, reader, clips, sound, times: { ...times, tAll: Date.now() } };
}
