/*
 * Posts a chat request and reads the streamed answer line by line, handing on each piece of text
 * as it arrives while the whole is collected for the result. A failure on the way, a refused key
 * included, ends in a result rather than a rejection. The abort lever reaches the request through
 * the controller that the two methods share.
 */
import type { CallSpeech } from '../../../src/companion/native/speech';
import type { SpeechHardware } from './hardware';
import type { KeyFor } from './microphone';

interface Choice {
  delta?: { content?: string };
  finish_reason?: string;
}

async function* choicesOf({ body }: Response): AsyncGenerator<Choice> {
  const reader = body?.pipeThrough(new TextDecoderStream()).getReader();
  let unread = '';
  for (let read = await reader?.read(); read?.value; read = await reader?.read()) {
    const lines = (unread + read.value).split('\n');
    // A chunk can end in the middle of a line, so the last part waits for the next chunk.
    unread = lines.pop() ?? '';
    for (const line of lines)
      if (line.startsWith('data: {')) yield JSON.parse(line.slice(6)).choices?.[0] ?? {};
  }
}

/** One streamed chat request at a time, sent with the maker's key. */
export function createChat(hardware: SpeechHardware, onPiece: (text: string) => void, keyFor: KeyFor) {
  let running = new AbortController();
  return {
    async chatStream({ url, json }) {
      running = new AbortController();
      const { signal } = running;
      // Status 0 remains when no response came at all.
      const result = { status: 0, text: '', blocked: false };
      try {
        const response = await hardware.post(url, json, await keyFor('', url), signal);
        result.status = response.status;
        for await (const { delta, finish_reason } of choicesOf(response)) {
          result.text += delta?.content ?? '';
          result.blocked ||= finish_reason === 'content_filter';
          if (delta?.content) onPiece(delta.content);
        }
      } catch {
        // What came before the break is the answer.
      }
      return { ...result, aborted: signal.aborted };
    },
    chatAbort: async () => running.abort(),
  } satisfies Partial<CallSpeech>;
}
