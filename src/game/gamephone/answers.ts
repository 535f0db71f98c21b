import { isNoAnswer } from '../../core/answer';
import type { AnswerStatus } from '../../core/commands';

/** Null for no answer, a refusal, and one that the host marked as failed. */
export const unlessFailed = <T extends AnswerStatus>(answer: T | null): T | null =>
  isNoAnswer(answer) ? null : answer;
