/*
 * Runs kit functions on an answer with a `<think>` block in front and expects the same result as
 * for the answer alone.
 */
import { expect, it } from 'vitest';
import { chatKit } from './index';

/**
 * Holds a tag and JSON that a careless reader would pick up.
 */
const THINKING = '<think>He lies. [react:haha] {"texts":["draft"],"block":"liar"}';

it.each([
  ['jsonExtras', '{"texts":["ok"],"feel":"calm"}'],
  ['aiTags', 'ok [react:love]'],
  ['partialText', '{"texts":["o'],
  ['emptyReply', '{"status":"reply","texts":[]}'],
  ['skippedReply', '{"status":"read"}'],
  ['callWords', 'Oh, sure.'],
  ['callTrim', 'Oh, sure.'],
] as const)('%s reads only what follows the thinking', (name, answer) => {
  const read = chatKit[name];
  expect(read(`${THINKING}</think>\n${answer}`)).toEqual(read(answer));
  // A block that never closes counts as thinking to its end.
  expect(read(THINKING)).toEqual(read(''));
});
