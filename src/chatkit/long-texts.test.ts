import { expect, it } from 'vitest';
import { nearCopies } from './copies';
import { stripEmojiText } from './emoji';
import { jsonExtras } from './extras';
import { firstTextFix } from './first-text';
import { freshTexts } from './fresh';
import { applyHabits, HABIT_RATE } from './habits';
import { historyText, stripPet } from './history';
import { tameLaughs } from './laughs';
import { plainType } from './plain';
import { recase } from './recase';
import { stripSignature } from './signature';
import { unstock } from './stock';
import { aiTags } from './tags';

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
