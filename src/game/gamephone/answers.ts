import type { Answer } from '../../core/command';

/** What the played Zoi is doing. */
export interface Interaction {
  interaction_bag_id: string;
  playing: boolean;
}

/** Null for no answer, a refusal, and one that the host marked as failed. */
export const unlessFailed = <T>(answer: Answer<T>): Answer<T> =>
  answer?._failed || answer?.success === false ? null : answer;
