/*
 * Checks how a chat is cut down to a token budget: whole blocks of old texts first, then the
 * prompt's extras, then single memories. Messages of equal size keep the sums easy to follow, and
 * the expected steps show what was given up. The cutter changes the array it is given, so several
 * tests look at that array as well as the result.
 */
import { afterEach, expect, it } from 'vitest';
import type { ChatMessage } from '../messages';
import { LIVE_MARK } from '../messages';
import { ctxCap, estimateTokens, fitToBudget, setMemoryTrimmer } from './budget';

const ROLES = { s: 'system', u: 'user', a: 'assistant' } as const;
/** Each message is 35 characters: 14 tokens. */
const chatOf = (roles: string): ChatMessage[] =>
  [...roles].map((role) => ({ role: ROLES[role as keyof typeof ROLES], content: 'x'.repeat(35) }));
const said = (...paragraphs: string[]): ChatMessage => ({ role: 'user', content: paragraphs.join('\n\n') });

// The trimmer is kept in the module, so one left in place would reach the next test.
afterEach(() => setMemoryTrimmer(null));

// In the third row 168 tokens exceed 130. Dropping the two opening model messages leaves 140, and
// the next block of three leaves 98, so five texts go. The fourth row keeps everything, since its
// first block would leave five messages where six must stay.
it.each([
  ['exactly at the budget', 'suauauauau', 140, 'suauauauau', []],
  ['one token over', 'suauauauau', 139, 'suauauau', ['texts:2']],
  ['a history that opens on the model', 'saauaauauauu', 130, 'suauauu', ['texts:5']],
  ['a block that would leave five', 'suaauauau', 1, 'suaauauau', []],
  ['a long newest run', 'suauuuuuuu', 1, 'suuuuuuu', ['texts:2']],
  ['no system prompt', 'uauauauauau', 1, 'uauauauauau', []],
  ['no newest text of the user', 'suauauauaua', 1, 'suauauauaua', []],
])('cuts the oldest texts: %s', (_, roles, cap, left, steps) => {
  const messages = chatOf(roles);
  const tokens = left.length * 14;
  expect(fitToBudget(messages, cap)).toEqual({
    messages: chatOf(left),
    steps,
    tokens,
    start: roles.length * 14,
    cap,
    over: tokens > cap,
  });
  expect(messages).toHaveLength(left.length);
});

it('gives up the extras in their order, and stops once it fits', () => {
  const kept = ['[Your memories from the game] a wedding', 'hi'];
  const messages = [said(`${LIVE_MARK}[People near you] Mina`, '[People who came up] Jun', ...kept)];
  // The budget is exactly what the two kept paragraphs need along with 70 further characters, so
  // the memories extra survives although it is on the list too.
  const { steps } = fitToBudget(messages, estimateTokens([said(...kept)], 70), 70);
  expect(steps).toEqual(['extra:[People near you]', 'extra:[People who came up']);
  expect(messages).toEqual([said(...kept)]);
});

it('empties one memory paragraph before it touches the next', () => {
  // Removes the first item of the paragraph, and returns null once there is none, which sends the
  // cutter on to the next paragraph.
  setMemoryTrimmer((paragraph) => (paragraph.includes('\n- ') ? paragraph.replace(/\n- .*/, '') : null));
  const messages = [
    said('Your memories\n- the first\n- the second', 'Your memories\n- the third\n- the fourth'),
  ];
  const left = [said('Your memories', 'Your memories\n- the fourth')];
  expect(fitToBudget(messages, estimateTokens(left))).toMatchObject({
    messages: left,
    steps: ['memories:3'],
    over: false,
  });
});

it.each([
  ['changes nothing', (paragraph: string) => paragraph],
  ['adds to it', (paragraph: string) => `${paragraph}!`],
  ['throws', (paragraph: string) => JSON.parse(paragraph)],
])('ends with a trimmer that %s', (_, trimmer) => {
  // A result that is not shorter counts as no cut, so the loop ends and the request is reported as
  // still over.
  setMemoryTrimmer(trimmer);
  expect(fitToBudget([said('Your memories\n- one')], 1)).toMatchObject({ steps: [], over: true });
});

// A model's built-in cap beats the default override. An override of 0 falls through to the
// built-in cap, while -1 is taken and raised to 0, which means no budget.
it.each([
  ['nimbla-altavo', { default: 5 }, 31_000],
  ['nimbla-chat', { 'nimbla-chat': 0 }, 11_000],
  ['nimbla-chat', { 'nimbla-chat': -1 }, 0],
  ['nimbla-typed', { default: 5 }, 5],
])('budgets %s with %j', (model, contextCaps, cap) => {
  expect([ctxCap({ provider: 'cloud', contextCaps }, model), ctxCap({ contextCaps }, model)]).toEqual([
    cap,
    0,
  ]);
});
