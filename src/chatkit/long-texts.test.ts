import { expect, it } from 'vitest';
import { jsonExtras } from './model/extras';
import { historyText, stripPet } from './model/history';
import { aiTags } from './model/tags';
import { nearCopies } from './repeats/copies';
import { freshTexts } from './repeats/fresh';
import { stripEmojiText } from './style/emoji';
import { firstTextFix } from './style/first-text';
import { applyHabits, HABIT_RATE } from './style/habits';
import { tameLaughs } from './style/laughs';
import { plainType } from './style/plain';
import { recase } from './style/recase';
import { stripSignature } from './style/signature';
import { unstock } from './style/stock';

const RULES: ((text: string) => unknown)[] = [
  aiTags,
  stripEmojiText,
  plainType,
  jsonExtras,
  historyText,
  stripPet,
  firstTextFix,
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
  const run = unit.repeat(5000 / unit.length);
  const started = performance.now();
  for (const text of [`hey${run}x lol sounds good`, `[Sun,${run}`]) for (const rule of RULES) rule(text);
  expect(performance.now() - started).toBeLessThan(4000);
});
