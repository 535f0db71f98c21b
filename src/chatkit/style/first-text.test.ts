/*
 * Checks which openers firstTextFix cuts, with the reasons in the order of the cuts, and which it
 * must leave whole.
 */
import { expect, it } from 'vitest';
import { type FirstTextFacts, firstTextFix } from './first-text';

// Checks run on what the one before left: "Im eating. " goes as status, then the rest as stock,
// which leaves an empty text.
it.each<[string, FirstTextFacts, string, string[]]>([
  ["Heyy, I'm at the mall lol. you free later?", {}, 'you free later?', ['status']],
  ["I'm out getting groceries.", {}, '', ['status']],
  ["Thinking of you, since I'm home early !", {}, 'Thinking of you!', ['status']],
  ['Long time no talk! How have you been?', { silenceDays: 1 }, 'How have you been?', ['stock']],
  ["Im eating. It's been like ages", {}, '', ['status', 'stock']],
  ['Ran into Zoë today', { names: ['Zoë Lee'] }, '', ['meeting']],
  ['Ran into Rowan today', { names: ['Rowan Lee'], known: 'met Jo' }, '', ['meeting']],
  ['Just ran into him at work', {}, '', ['meeting']],
])('cuts %j', (written, facts, text, cut) => expect(firstTextFix(written, facts)).toEqual({ text, cut }));

// Near misses of the cuts above: two silent days make the stock phrase true, a known name counts
// in any letter case, and "Dune" is not among the names given.
it.each<[string, FirstTextFacts]>([
  ["I'm at the bar, wanna come?", {}],
  ["I'm at a loss", {}],
  ["I'm in the mood for pizza", {}],
  ["Hey! I'm doing really great", {}],
  ['Long time no talk!', { silenceDays: 2 }],
  ['Ran into Rowan today', { known: 'ROWAN came by' }],
  ['Saw Dune today', { names: ['Rowan Lee'] }],
  ["Saw Rowan's post", {}],
  ['saw her cat', {}],
  ['Just ran into him', { recent: true }],
])('leaves %j whole', (text, facts) => expect(firstTextFix(text, facts)).toEqual({ text, cut: [] }));
