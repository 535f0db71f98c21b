import type { WireKind } from '../../core/records/settings-record';
import { withoutThinkingAtEnd, withoutThinkingSoFar } from '../inline-thinking';
import { jsonOf, listOf } from '../json';

interface Utterance {
  content?: unknown;
  refusal?: unknown;
  reasoning?: unknown;
  reasoning_content?: unknown;
}

type Part = { type?: unknown; text?: unknown; thought?: unknown } | null;

/** One event of a stream, or a whole plain answer, of any wire kind. A server may leave out or mistype anything. */
export interface AnswerObject {
  choices?: ({ delta?: Utterance; message?: Utterance; finish_reason?: unknown } | null)[];
  usage?: {
    prompt_tokens?: unknown;
    completion_tokens?: unknown;
    cache_read_input_tokens?: unknown;
    prompt_tokens_details?: { cached_tokens?: unknown };
    completion_tokens_details?: { reasoning_tokens?: unknown };
    output_tokens_details?: { thinking_tokens?: unknown };
  };
  error?: { message?: unknown; code?: unknown } | string;

  type?: unknown;
  delta?: { text?: unknown; stop_reason?: unknown };
  content?: Part[];
  stop_reason?: unknown;

  candidates?: ({ content?: { parts?: Part[] }; finishReason?: unknown } | null)[];
  promptFeedback?: { blockReason?: unknown };
  usageMetadata?: { thoughtsTokenCount?: unknown };
}

export interface ReadAnswer {
  objects: AnswerObject[];
  /** The reply, without any thinking. */
  text: string;
  /** Thinking stood in the reply itself, and was taken out. */
  thinkingInline: boolean;
  /** It came as events, not as one JSON body. */
  streamed: boolean;
}

/** The most bytes of a character that can arrive without the rest of it. */
const CUT_CHARACTER_MAX = 3;

const textIn = (value: unknown): string => (typeof value === 'string' ? value : '');

const textParts = (parts: Part[] | undefined): string =>
  listOf(parts).reduce((text, part) => (part?.type === 'text' ? text + textIn(part.text) : text), '');

/** Some reasoning models send a list of thinking parts and text parts in place of a text. */
function contentText(said: Utterance | undefined): string | null {
  if (Array.isArray(said?.content)) return textParts(said.content);
  return typeof said?.content === 'string' ? said.content : null;
}

function openAiText(object: AnswerObject, streamed: boolean): string {
  const choice = object.choices?.[0];
  const [usual, other] = streamed ? [choice?.delta, choice?.message] : [choice?.message, choice?.delta];
  return contentText(usual) ?? contentText(other) ?? '';
}

function anthropicText(object: AnswerObject): string {
  return object.type === 'content_block_delta' ? textIn(object.delta?.text) : textParts(object.content);
}

function geminiText(object: AnswerObject): string {
  const parts = listOf(object.candidates?.[0]?.content?.parts);
  return parts.reduce((text, part) => (part?.thought ? text : text + textIn(part?.text)), '');
}

const TEXT_OF = { openai: openAiText, anthropic: anthropicText, gemini: geminiText };

function objectIn(json: string): AnswerObject | null {
  const value = jsonOf(json);
  return typeof value === 'object' ? value : null;
}

/** What a line of server-sent events carries; empty for event names, comments and the end marker. */
function eventData(line: string): string {
  const trimmed = line.trim();
  const data = trimmed.startsWith('data:') ? trimmed.slice('data:'.length).trim() : '';
  return data === '[DONE]' ? '' : data;
}

/**
 * Reads one answer, streamed or plain, while its body grows. Each call takes the whole body so far, but
 * a finished line is parsed only once, so following a stream costs no more than reading it at its end.
 */
export function answerReader(kind: WireKind): {
  textSoFar(body: string): string;
  whole(body: string): ReadAnswer;
} {
  const textOf = TEXT_OF[kind] ?? openAiText;
  const objects: AnswerObject[] = [];
  let written = '';
  let streamed = false;
  let lineStart = 0;
  let searched = 0;

  function take(object: AnswerObject | null): void {
    if (!object) return;
    objects.push(object);
    written += textOf(object, streamed);
  }

  function takeLine(line: string): void {
    const data = eventData(line);
    if (!data) return;
    streamed = true;
    take(objectIn(data));
  }

  function takeFinishedLines(body: string): void {
    for (let end = body.indexOf('\n', searched); end >= 0; end = body.indexOf('\n', lineStart)) {
      takeLine(body.slice(lineStart, end));
      lineStart = end + 1;
    }
    // A character cut in two may stand as a few placeholders at the end until its rest arrives.
    searched = Math.max(lineStart, body.length - CUT_CHARACTER_MAX);
  }

  return {
    textSoFar(body) {
      takeFinishedLines(body);
      const data = eventData(body.slice(lineStart));
      const open = data || (streamed ? '' : body.trimEnd());
      const object = open.endsWith('}') ? objectIn(open) : null;
      return withoutThinkingSoFar(object ? written + textOf(object, data !== '') : written);
    },
    whole(body) {
      takeFinishedLines(body);
      takeLine(body.slice(lineStart));
      if (!streamed) take(objectIn(body));
      const text = withoutThinkingAtEnd(written);
      return { objects, text, thinkingInline: text !== written, streamed };
    },
  };
}

const readWhole = (kind: WireKind, body: string): ReadAnswer => answerReader(kind).whole(textIn(body));

export const answerObjects = (body: string): AnswerObject[] => readWhole('openai', body).objects;

export const fromResponse = (kind: WireKind, body: string): string => readWhole(kind, body).text;

export const readBody = (body: string): string => fromResponse('openai', body);
