import { asText, isRecord } from '../../core/basics/text';
import { WHY_DECLINED } from '../failures/words';
import type { AnswerObject, ReadAnswer } from './answers';

/** What an answer says beside its reply: errors, refusals, thinking and token counts. */

type Objects = readonly AnswerObject[];

const BLOCK_FINISH: readonly unknown[] = [
  'SAFETY',
  'PROHIBITED_CONTENT',
  'BLOCKLIST',
  'SPII',
  'RECITATION',
  'IMAGE_SAFETY',
  'OTHER',
  'LANGUAGE',
  'MODEL_ARMOR',
];
const WORDY_FIELDS = ['content', 'text', 'thinking', 'reasoning', 'reasoning_content', 'summary'];

const stoppedFor = (object: AnswerObject, reason: string): boolean =>
  object.stop_reason === reason || object.delta?.stop_reason === reason;

/** The error event inside a successful answer. */
export const errorEvent = ({ objects, streamed }: ReadAnswer): AnswerObject | undefined =>
  objects.find((object) => object.error && (streamed || !object.choices));

/** Its message, or empty. */
export function streamError(read: ReadAnswer): string {
  const error = errorEvent(read)?.error;
  if (!error) return '';
  return asText((typeof error === 'string' ? error : error.message) || 'error');
}

function blockReason(object: AnswerObject): unknown {
  const prompt = object.promptFeedback?.blockReason;
  if (prompt && prompt !== 'BLOCK_REASON_UNSPECIFIED') return prompt;
  const finish = object.candidates?.[0]?.finishReason;
  if (BLOCK_FINISH.includes(finish)) return finish;
  const choice = object.choices?.[0];
  if (choice?.finish_reason === 'content_filter') return 'content_filter';
  return choice?.message?.refusal || choice?.delta?.refusal || stoppedFor(object, 'refusal') ? 'refusal' : '';
}

/** The provider's own safety filter declined. The reason is for the log only. */
export function refusalIn(objects: Objects): { reason: string; why: string } | null {
  const reason = objects.map(blockReason).find(Boolean);
  return reason ? { reason: asText(reason), why: WHY_DECLINED } : null;
}

function countOf(value: unknown): number | undefined {
  return typeof value === 'number' && Number.isFinite(value) && value >= 0 ? Math.round(value) : undefined;
}

/** The token counts for the end of a log line. Only numbers ever enter it. */
export function usageSuffix(objects: Objects): string {
  const usage = objects.filter((object) => isRecord(object.usage)).pop()?.usage;
  const sent = countOf(usage?.prompt_tokens);
  const written = countOf(usage?.completion_tokens);
  if (sent === undefined && written === undefined) return '';
  const thinking = countOf(usage?.completion_tokens_details?.reasoning_tokens) ?? 0;
  const cached =
    countOf(usage?.prompt_tokens_details?.cached_tokens) ?? countOf(usage?.cache_read_input_tokens);
  const reply = written === undefined ? '?' : Math.max(written - thinking, 0);
  return [
    ` | tokens in ${sent ?? '?'} out ${written ?? '?'}`,
    thinking > 0 ? ` (thinking ${thinking}, reply ${reply})` : '',
    cached === undefined ? '' : ` cached ${cached}`,
  ].join('');
}

export interface ThinkingSigns {
  /** The token cap ran out. */
  cut: boolean;
  saw: boolean;
  /** Tokens spent on thinking; 0 when the answer does not say. */
  thought: number;
}

const ranOut = (object: AnswerObject): boolean =>
  object.choices?.[0]?.finish_reason === 'length' ||
  object.candidates?.[0]?.finishReason === 'MAX_TOKENS' ||
  stoppedFor(object, 'max_tokens');

function showsThinking(object: AnswerObject): boolean {
  const { message, delta } = object.choices?.[0] ?? {};
  return Boolean(
    message?.reasoning_content || message?.reasoning || delta?.reasoning_content || delta?.reasoning,
  );
}

const thoughtTokens = (object: AnswerObject): number =>
  Math.max(
    countOf(object.usage?.completion_tokens_details?.reasoning_tokens) ?? 0,
    countOf(object.usage?.output_tokens_details?.thinking_tokens) ?? 0,
    countOf(object.usageMetadata?.thoughtsTokenCount) ?? 0,
  );

export function thinkInfo({ objects, thinkingInline }: ReadAnswer): ThinkingSigns {
  const thought = objects.reduce((most, object) => Math.max(most, thoughtTokens(object)), 0);
  const saw = thinkingInline || thought > 0 || objects.some(showsThinking);
  return { cut: objects.some(ranOut), saw, thought };
}

/** The answer, or one event of it, as JSON with all that the model wrote emptied: its thoughts are about the player's chat. */
export function withoutWords(answer: Objects | AnswerObject): string {
  return JSON.stringify(answer, (field, value: unknown) =>
    typeof value === 'string' && WORDY_FIELDS.includes(field) ? '' : value,
  );
}
