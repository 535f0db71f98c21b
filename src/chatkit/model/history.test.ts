/*
 * Checks how older texts are made short and plain for the prompt, and how pet names are taken out
 * of them.
 */
import { expect, it } from 'vitest';
import { historyText, stripPet } from './history';

// The cut falls at a sentence end from index 40 on, else at a blank from there on, else at 200
// characters. In "Hi. aaa…" the sentence ends too early, at index 2, so the blank at 64 decides.
it.each([
  ['you **really** *need* to, I am _so_ sure', 'you really need to, I am so sure'],
  ['*yawns* morning *waves happily*\n\n## _so_ tired', 'morning\ntired'],
  ['I *really really really really* want it', 'I want it'],
  ['ok. *waves* bye', 'ok. waves bye'],
  ['*shrugs*', ''],
  ['(*^_^*) ok', '(*^_^*) ok'],
  ['*한숨* 나는 *안* 갈 거야', '나는 안 갈 거야'],
  [`${'a'.repeat(40)}! ${'b '.repeat(90)}`, `${'a'.repeat(40)}!`],
  [`Hi. ${'a'.repeat(60)} ${'b'.repeat(200)}`, `Hi. ${'a'.repeat(60)}`],
  ['a'.repeat(250), 'a'.repeat(200)],
])('history text %#', (text, plain) => expect(historyText(text)).toBe(plain));

// "hun" goes only where a comma sets it off, which keeps the Danish pronoun.
it.each([
  ['Babe, you there?', 'you there?'],
  ['Night, darling. Sleep well, hun.', 'Night. Sleep well.'],
  ['love you babe', 'love you'],
  ['hungry, baby?', 'hungry, baby?'],
  ['babe', 'babe'],
  ['hun er sød. jeg kender hun', 'hun er sød. jeg kender hun'],
  ['hun, you up? love you bae', 'you up? love you bae'],
])('stripPet makes %j %j', (text, bare) => expect(stripPet(text)).toBe(bare));
