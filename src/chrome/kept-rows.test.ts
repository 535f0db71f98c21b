// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { el } from '../core/basics/dom';
import { keptList } from './kept-rows';

const wordsOf = (rows: Node[]) => rows.map((row) => row.textContent).join(' ');

// A moved row counts as taken out, hence "c" in "c a b". In "a a" the first "a" uses up the kept
// element, so the second is drawn anew.
it.each([
  ['a b c', ''],
  ['a B c', 'b'],
  ['new a c', 'b'],
  ['c a b', 'c'],
  ['a a', 'b c'],
])('redraws the list "a b c" as "%s", and takes out only "%s"', (after, takenOut) => {
  const list = el('div', '', 'Nothing yet.');
  const draw = keptList((word: string) => el('p', '', word));
  draw(list, ['a', 'b', 'c']);
  const watch = new MutationObserver(() => {});
  watch.observe(list, { childList: true });
  // Watched only from here on, so the first drawing, which drops the placeholder text, leaves no
  // records.
  draw(list, after.split(' '));
  expect(wordsOf([...list.childNodes])).toBe(after);
  expect(wordsOf(watch.takeRecords().flatMap(({ removedNodes }) => [...removedNodes]))).toBe(takenOut);
});
