import { firstWord } from '../../core/basics/text';
import { closeUpStops, hasWords, type MaybeText, textOf } from '../words';
import {
  AFTER_A_PERSON,
  INVITE,
  MET_CLAIM,
  STATUS_HEAD,
  STATUS_TAIL,
  STOCK_SILENCE,
} from './first-text-patterns';

export interface FirstTextFacts {
  /** Game days since the chat's last text. */
  silenceDays?: number | null;
  /** The pair's memories and shared moments, as one text. */
  known?: MaybeText;
  /** They shared a moment lately. */
  recent?: boolean;
  /** The full names of the known Ruza. */
  names?: readonly string[] | null;
}

type Reason = 'status' | 'stock' | 'meeting';

interface FirstText {
  /** Empty when nothing honest is left. */
  text: string;
  cut: Reason[];
}

/** Gives what is left of the text, or null when it has nothing to cut. */
type Check = (text: string, facts: FirstTextFacts) => string | null;

const LONG_SILENCE_DAYS = 2;
const POSSESSIVE = /^['’]s/;
const STRAY_OPENING_MARK = /^\s*[,;]/;

const statusOpener: Check = (text) => {
  const opener = STATUS_HEAD.exec(text)?.[0];
  return opener && !INVITE.test(opener) ? text.slice(opener.length) : null;
};

const statusTail: Check = (text) => {
  const rest = text.replace(STATUS_TAIL, '');
  return rest !== text && hasWords(rest) ? closeUpStops(rest) : null;
};

const falseSilence: Check = (text, { silenceDays }) => {
  const reallyLong = typeof silenceDays === 'number' && silenceDays >= LONG_SILENCE_DAYS;
  return !reallyLong && STOCK_SILENCE.test(text) ? text.replace(STOCK_SILENCE, '') : null;
};

function claimsUnbackedMeeting(text: string, { recent, known, names }: FirstTextFacts): boolean {
  const claim = MET_CLAIM.exec(text);
  if (!claim) return false;
  const after = text.slice(claim.index + claim[0].length);
  const name = claim[2]?.toLowerCase();
  if (!name) return AFTER_A_PERSON.test(after) && !recent;
  const isZoi = !names?.length || names.some((full) => firstWord(textOf(full)).toLowerCase() === name);
  return isZoi && !POSSESSIVE.test(after) && !textOf(known).toLowerCase().includes(name);
}

// The whole text goes: rewriting it would take another request.
const madeUpMeeting: Check = (text, facts) => (claimsUnbackedMeeting(text, facts) ? '' : null);

const CHECKS: [Reason, Check][] = [
  ['status', statusOpener],
  ['status', statusTail],
  ['stock', falseSilence],
  ['meeting', madeUpMeeting],
];

/** Cuts from a text that a Zoi starts whatever is only filler or was made up. */
export function firstTextFix(written: MaybeText, facts: FirstTextFacts = {}): FirstText {
  let text = textOf(written);
  const cut: Reason[] = [];
  for (const [reason, check] of CHECKS) {
    const rest = check(text, facts);
    if (rest === null) continue;
    cut.push(reason);
    if (!hasWords(rest)) return { text: '', cut };
    text = rest;
  }
  return { text: text.replace(STRAY_OPENING_MARK, '').trim(), cut };
}
