// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { loadPage } from '../../../tests/support/page';
import { $ } from '../../core/basics/dom';
import { fittingSize, statusBar } from './status-bar';

it('shows the highest line, and of equals the one that was put up first', () => {
  loadPage();
  statusBar.set('cloud', 'slow', 'info', 30);
  statusBar.set('nokey', 'no key', 'warn', 30);
  statusBar.set('limit', 'limit', 'limit', 50);
  // Replacing a line keeps its place in the Map, so this one still comes before the equal 'nokey'
  // line, and an unknown tone falls back to info.
  statusBar.set('cloud', 'down', 'unheard of', 30);
  expect(statusBar.text()).toBe('limit');
  statusBar.clear('limit');
  expect([statusBar.text(), $('status-bar').className]).toEqual(['down', 'tone-info']);
  statusBar.set('cloud', '');
  expect(statusBar.text()).toBe('no key');
  statusBar.clear('nokey');
  expect([statusBar.text(), document.documentElement.className]).toEqual(['', '']);
});

// With 50 letters, 628 / 29 is 21.65, floored to 21 and halved to 10.5; 40 and 80 letters give
// 13.5 and 6.5, which the clamp brings to 11 and 8.
it.each([
  [40, 11],
  [50, 10.5],
  [80, 8],
])('fits %i letters at %d px', (letters, size) => {
  expect(fittingSize(letters, 314)).toBe(size);
});
