import { isRecord } from '../../../core/basics/text';
import { type Answer, cut, type Fields } from './answers';

/** Times are ISO texts, empty when unknown. */
export interface Allowance {
  used: number;
  /** Null for no limit. */
  limit: number | null;
  resets: string;
  /** When the next one frees up. */
  next?: string;
  rolling?: boolean;
}

interface Messages extends Allowance {
  period: string;
  /** The last 24 hours, under a shorter limit. */
  day?: Messages;
}

interface Voice extends Allowance {
  included?: boolean;
}

export type Usage = {
  error: string;
  reason?: string;
  message?: string;
  blocked?: boolean;
  replaced_until?: number;
  tier?: string;
  messages?: Messages | null;
  voice?: Voice | null;
};

export type UsageAnswer = Answer<Usage>;

/** In place of the answer to a request that there was no key for. */
export const NO_KEY = { status: 0, body: { error: 'nokey' } };

const usNum = (value: unknown): number | null =>
  typeof value === 'number' && Number.isFinite(value) && value >= 0 ? value : null;

/** Seconds from now are preferred, so that a wrong clock on the server cannot shift the time. */
function usTime(block: Fields, name: 'resets' | 'next_free', now: number): string {
  const seconds = usNum(block[`${name}_in_s`]);
  return seconds === null ? cut(block[`${name}_at`], 40) : (new Date(now + seconds * 1000).toJSON() ?? '');
}

function usPart(block: Fields, usedName: string, limitName: string, now: number): Allowance | null {
  const used = usNum(block[usedName]);
  return used === null
    ? null
    : { used, limit: usNum(block[limitName]), resets: usTime(block, 'resets', now) };
}

function usMsgs(block: unknown, now: number): Messages | null {
  if (!isRecord(block)) return null;
  const part = usPart(block, 'used', 'limit', now);
  const [next, day] = [usTime(block, 'next_free', now), usMsgs(block.day, now)];
  const more = {
    ...(next && { next }),
    ...(day && { day }),
    ...(block.rolling === true && { rolling: true }),
  };
  return part && { ...part, ...more, period: cut(block.period, 20) };
}

function usVoice(block: unknown, now: number): Voice | null {
  if (!isRecord(block)) return null;
  if (block.included === false) return { used: 0, limit: null, resets: '', included: false };
  const part = usPart(block, 'used_minutes', 'limit_minutes', now);
  const rolling = block.rolling ? { rolling: true, next: usTime(block, 'next_free', now) } : {};
  return part && { ...part, ...(block.included === true && { included: true }), ...rolling };
}

/** The body of the service's usage answer, as both hosts use it. */
export const cleanUsage = (body: Fields, now: number): Usage => ({
  error: cut(body.error, 40),
  reason: cut(body.reason, 24),
  message: cut(body.message, 200),
  blocked: body.blocked === true,
  replaced_until: usNum(body.replaced_until) ?? 0,
  tier: cut(body.tier, 40),
  messages: usMsgs(body.messages, now),
  voice: usVoice(body.voice, now),
});
