import { withoutThinking } from '../../ai/inline-thinking';
import { jsonObjects, namesReplyField, withJsonMarks } from '../../ai/reply/repair';
import { clamp } from '../../core/basics/numbers';
import type { BondKind, TapbackKind } from '../../core/records/conversation';
import { pattern } from '../pattern';
import { kindOf } from '../thread/bubbles/tapbacks';
import { type MaybeText, parsedObject } from '../words';
import { saysNothing } from './nothing';

/** How the texter's texts came across. */
export const TONES = ['kind', 'encouraging', 'flirty', 'neutral', 'pushy', 'cold', 'hostile'] as const;
export type Tone = (typeof TONES)[number];

export const BOND_KINDS: readonly BondKind[] = ['Friendship', 'Romance', 'Business', 'Family'];
export const NUDGE_MAX = 3;
export const WAIT_DAYS_MAX = 10;

/** Whole steps from -3 to 3, never 0. */
export type Nudges = Partial<Record<BondKind, number>>;

/** What a reply carries besides its status, texts and thought. Null where it gave nothing usable. */
export interface ReplyExtras {
  react: TapbackKind | null;
  /** The number of the text that the reply quotes. */
  replyN: number | null;
  feel: string | null;
  bond: Nudges | null;
  tone: Tone | null;
  /** The Zoi blocks the texter: the reason, which may be empty. */
  block: string | null;
  unblock: boolean | null;
  /** Game days until the Zoi thinks about the block again. */
  waitDays: number | null;
  /** What a friend will say to the one who blocked the texter. */
  plead: string | null;
  /** The Zoi would rather ring. */
  call: boolean | null;
  mood: string | null;
  do: string | null;
  /** Somebody whose number the Zoi saved. */
  save: string | null;
  /** Which of the prompt's reasons for texting first was taken. */
  reason: number | null;
  about: { who: string; bond: Nudges } | null;
  texterMood: string | null;
}

const WHO_MAX = 60;

const JSON_STRING = /"(?:[^"\\]|\\[\s\S])*"/;
const STRING_VALUE = pattern()`(${JSON_STRING})`;
const BLOCK_VALUE = pattern()`(${JSON_STRING}|true|false|null)`;
const FLAT_OBJECT = /(\{[^{}]*\})/;

function unquoted(jsonString: string): string {
  try {
    return String(JSON.parse(jsonString)).trim();
  } catch {
    return jsonString.slice(1, -1).trim();
  }
}

function wordsOf(jsonString: string): string | null {
  const words = unquoted(jsonString);
  return saysNothing(words) ? null : words;
}

function blockOf(value: string): string | null {
  if (!value.startsWith('"')) return value === 'true' ? '' : null;
  const reason = unquoted(value);
  // "No, we're good" is no reason either.
  return saysNothing(reason.split(/[,،，、]/)[0] ?? '') ? null : reason;
}

const isYes = (value: string): boolean => /true|yes/i.test(value);

const toneOf = (value: string): Tone | null =>
  TONES.find((tone) => tone === value.trim().toLowerCase()) ?? null;

function nudgesOf(object: Record<string, unknown> | null): Nudges | null {
  const nudges: Nudges = {};
  for (const [key, value] of Object.entries(object ?? {})) {
    const kind = BOND_KINDS.find((name) => name.toLowerCase() === key.trim().toLowerCase());
    const steps = Math.round(Number(value));
    if (kind && Number.isFinite(steps) && steps !== 0) nudges[kind] = clamp(steps, -NUDGE_MAX, NUDGE_MAX);
  }
  return Object.keys(nudges).length > 0 ? nudges : null;
}

function aboutOf(value: string): ReplyExtras['about'] {
  const object = parsedObject(value);
  const who = object?.who;
  const bond = nudgesOf(object);
  return bond && typeof who === 'string' && who.trim() && who.length <= WHO_MAX
    ? { who: who.trim(), bond }
    : null;
}

/** Where the fields stand. What a model writes around its reply may speak of a field, or quote the player's. */
function fieldsIn(answer: string): string {
  const replies = jsonObjects(answer).filter(namesReplyField);
  return replies.length > 0 ? replies.join('\n') : answer.slice(answer.search(/\{|$/));
}

/** Reads each field on its own, by pattern, so that a reply whose JSON is broken still gives all it holds. */
export function jsonExtras(raw?: MaybeText): ReplyExtras {
  const fields = fieldsIn(withJsonMarks(withoutThinking(raw)));
  function field<T>(key: string, value: RegExp, read: (found: string) => T): T | null {
    const found = pattern(value.flags)`"${key}"\s*:\s*${value}`.exec(fields)?.[1];
    return found === undefined ? null : read(found);
  }
  return {
    react: field('react', /"([^"]*)"/, kindOf),
    replyN: field('reply_to', /"?#?(\d+)/, Number),
    feel: field('feel', STRING_VALUE, wordsOf),
    bond: field('bond', FLAT_OBJECT, (found) => nudgesOf(parsedObject(found))),
    tone: field('tone', /"([^"]{1,24})"/, toneOf),
    block: field('block', BLOCK_VALUE, blockOf),
    unblock: field('unblock', /(true|false|"(?:yes|no|true|false)")/i, isYes),
    waitDays: field('wait_days', /"?(\d{1,3})/, (found) => clamp(Number(found), 1, WAIT_DAYS_MAX)),
    plead: field('plead', STRING_VALUE, wordsOf),
    call: field('call', /(true|false)/i, isYes),
    mood: field('mood', STRING_VALUE, wordsOf),
    do: field('do', STRING_VALUE, wordsOf),
    save: field('save', STRING_VALUE, wordsOf),
    reason: field('reason', /"?(\d{1,2})/, Number),
    about: field('about', FLAT_OBJECT, aboutOf),
    texterMood: field('texter_mood', STRING_VALUE, wordsOf),
  };
}
