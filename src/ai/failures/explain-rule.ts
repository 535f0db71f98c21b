import type { Provider } from '../providers/providers';

/** A request that failed. Status 0 stands for no answer at all, and 408 for our own time-out. */
export interface FailedAnswer {
  cfg: Provider;
  status: number;
  body: string;
  gateway: boolean;
}

export interface Explanation {
  why: string;
  fatal: boolean;
  keyRefused?: boolean;
  guard?: boolean;
  /** Seconds of the player's message limit, or -1 when the server named none. */
  limit?: number;
  /** The same, told in the refusal of a text that a Zoi started; 0 when the player's own limit is not up. */
  playerCap?: number;
}

/** A rule fits when every condition that it names holds. */
export interface Rule {
  status?: readonly number[];
  says?: RegExp;
  when?(answer: FailedAnswer): boolean;
  means: Explanation | ((answer: FailedAnswer) => Explanation);
}

export const fatal = (why: string): Explanation => ({ why, fatal: true });
export const passing = (why: string): Explanation => ({ why, fatal: false });

export function firstThatFits(rules: readonly Rule[], answer: FailedAnswer): Explanation | null {
  const rule = rules.find(
    ({ status, says, when }) =>
      (status?.includes(answer.status) ?? true) &&
      (says?.test(answer.body) ?? true) &&
      (when?.(answer) ?? true),
  );
  if (!rule) return null;
  return typeof rule.means === 'function' ? rule.means(answer) : { ...rule.means };
}
