import { withoutThinking } from '../../ai/inline-thinking';
import { LETTER } from '../../core/basics/text';
import type { TapbackKind } from '../../core/records/conversation';
import { pattern } from '../pattern';
import { kindOf } from '../thread/bubbles/tapbacks';
import { type MaybeText, textOf } from '../words';
import { saysNothing } from './nothing';

interface TagReading {
  /** The text without its tags and without the history's markers. */
  text: string;
  react: TapbackKind | null;
  /** The number of the text that this one answers. */
  replyN: number | null;
  feel: string | null;
  /** Somebody whose number the Zoi says they saved. */
  save: string | null;
}

const tag = (word: string, value: RegExp) => pattern('gi')`\[\s*${word}\s*[:：]${value}\]`;
const ANY_VALUE = /((?:[^[\]]|\[[^[\]]*\])*)/;
const REACT_TAG = tag('react', ANY_VALUE);
const REPLY_TAG = tag('reply', /\s*(?:#\s*)?(\d+)\s*/);
const FEEL_TAG = tag('feel', ANY_VALUE);
const SAVE_TAG = tag('save', ANY_VALUE);

/** Tags that the model got wrong. Without a colon they need their capitals: "[Save the date]" is no tag. */
const BROKEN_TAGS = [
  /\[\s*(?:react|reply|feel|save)\s*[:：][^\]\n]*\]?/gi,
  /\[\s*(?:REACT|REPLY|FEEL|SAVE)\b[^\]\n]*\]?/g,
];

const NUMBERS = /\[#\d+\](?:\s+\[#\d+\])*\s*/;
const OPENING_NUMBERS = pattern()`^\s*${NUMBERS}`;
const LATER_NUMBERS = pattern('g')`\s${NUMBERS}`;

const WEEKDAY = /(?:sun|mon|tue|wed|thu|fri|sat)[a-z]*/;
const AFTER_THE_WEEKDAY = [/\s+/, /,\s*\d+\s+days ago\s+/, /,[^\]\d]*\s/];
const STAMP = pattern('gi')`\[\s*(?:${WEEKDAY}${AFTER_THE_WEEKDAY})?\d{1,2}:\d{2}\s*\]\s*`;

/** In another language its words can only be told by their place. */
const OPENING_STAMP = pattern('u')`^\s*\[\s*(?:${LETTER}+[\s,、،]+){0,4}\d{1,2}:\d{2}\s*\]\s*`;

const BLANKS_AT_LINE_END = /(?<![ \t])[ \t]+(?=\n)/g;

/** Removes the "[#3]" numbers that a model copies from its history. */
export const stripNums = (text?: MaybeText): string =>
  textOf(text).replace(OPENING_NUMBERS, '').replace(LATER_NUMBERS, ' ');

/** Removes the "[Tuesday, yesterday 23:10]" stamps that a model copies from its history. */
export const stripStamps = (text?: MaybeText): string =>
  textOf(text).replace(OPENING_STAMP, '').replace(STAMP, '');

const wordsOrNull = (value: string): string | null => (saysNothing(value) ? null : value.trim());

/** Takes the square-bracket tags out of a reply's text. Of each kind, the first that says something counts. */
export function aiTags(raw?: MaybeText): TagReading {
  let text = withoutThinking(raw);
  function take<T>(kind: RegExp, read: (value: string) => T | null): T | null {
    let first: T | null = null;
    text = text.replace(kind, (_, value: string) => {
      first ??= read(value);
      return '';
    });
    return first;
  }
  const fields = {
    react: take(REACT_TAG, kindOf),
    replyN: take(REPLY_TAG, Number),
    feel: take(FEEL_TAG, wordsOrNull),
    save: take(SAVE_TAG, wordsOrNull),
  };
  text = BROKEN_TAGS.reduce((rest, broken) => rest.replace(broken, ''), text);
  return { text: stripStamps(stripNums(text)).replace(BLANKS_AT_LINE_END, '').trim(), ...fields };
}
