/*
 * Guards the text rules against patterns whose running time explodes on long runs of one
 * character. Each rule gets texts with such a run in the middle, and only the time is checked,
 * never the result. The first test looks for runaway backtracking with many kinds of characters,
 * the second for quadratic growth on much longer runs of whitespace.
 */
import { expect, it } from 'vitest';
import { jsonExtras } from './model/extras';
import { historyText, stripPet } from './model/history';
import { dropClock } from './model/live';
import { aiTags } from './model/tags';
import { nearCopies } from './repeats/copies';
import { freshTexts } from './repeats/fresh';
import { callTrim } from './speech/turn';
import { stripEmojiText } from './style/faces/emoji';
import { tameFaces } from './style/faces/faces';
import { tameLaughs } from './style/faces/laughs';
import { firstTextFix } from './style/first-text';
import { applyHabits, HABIT_RATE } from './style/habits';
import { plainType } from './style/plain';
import { recase } from './style/recase';
import { stripSignature } from './style/signature';
import { unstock } from './style/stock';

/**
 * Rules that need more than a text are wrapped, so that both tests can call each one with a single
 * string.
 */
const RULES: ((text: string) => unknown)[] = [
  aiTags,
  stripEmojiText,
  plainType,
  jsonExtras,
  historyText,
  stripPet,
  firstTextFix,
  dropClock,
  callTrim,
  (text) => tameFaces([text]),
  (text) => recase(text, 'lowercase'),
  (text) => stripSignature(text, 'Jo Lee'),
  (text) => tameLaughs([text], 'none'),
  (text) => unstock([text]),
  (text) => applyHabits([text], { habits: Object.keys(HABIT_RATE), rnd: () => 0 }),
  (text) => nearCopies([text], [`and ${text}`], [], { worn: true }),
  (text) => freshTexts([text]),
];

// A pattern that backtracks badly takes minutes here, and would freeze the game's view as long.
it.each(['o', ' ', '\n', '-', '.', ',', '*', '[', 'no ', '😀'])('no rule stalls on 5,000 of %j', (unit) => {
  // Dividing by the length keeps the runs near 5,000 UTF-16 units: the emoji counts as two, so it
  // is repeated 2,500 times.
  const run = unit.repeat(5000 / unit.length);
  const started = performance.now();
  for (const text of [`hey${run}x lol sounds good`, `[Sun,${run}`]) for (const rule of RULES) rule(text);
  expect(performance.now() - started).toBeLessThan(4000);
});

// All rules together take a few milliseconds; a single quadratic one takes several seconds.
it.each([' ', '\n', '\t', '\r', ' \n'])('every rule is linear in a run of %j', (unit) => {
  const run = unit.repeat(100_000);
  for (const text of [`hey${run}x lol sounds good`, `[Sun,${run}x`, `ok,${run}- Jo${run}x`]) {
    for (const rule of RULES) {
      // Timed rule by rule, and the rule's source is the failure message, so a slow one can be
      // told from the rest.
      const started = performance.now();
      rule(text);
      expect(performance.now() - started, String(rule)).toBeLessThan(1000);
    }
  }
});
