/*
 * Takes one textarea clamped to three lines through text that fits, text that does not, focus and
 * blur, reading its height and the display of its "more" block after each step.
 */
import { expect, it, vi } from 'vitest';
import { startHost } from '../../tests/support/node';

it('folds a clamped box that is longer than its lines, until it has the focus', async () => {
  await startHost();
  const { fitField } = await import('./growing-fields');
  // The page has no layout here, so a line of text counts as one line high.
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockImplementation(function (this: HTMLElement) {
    return this.textContent.split('\n').length * 20 + 4;
  });
  const box = document.body.appendChild(document.createElement('textarea'));
  box.dataset.clamp = '3';
  const look = () => [
    box.style.height,
    box.parentElement?.querySelector<HTMLElement>('.fit-more')?.style.display,
  ];
  function put(text: string) {
    box.value = text;
    fitField(box);
    return look();
  }

  expect(put('1\n2\n3')).toEqual(['64px', 'none']);
  // The empty fourth line counts: 4 * 20 + 4 = 84 is above the cap of 64 plus 4, so the box folds
  // back to 64.
  expect(put('1\n2\n3\n')).toEqual(['64px', 'flex']);
  box.focus();
  expect(look()).toEqual(['84px', 'none']);
  box.blur();
  expect(look()).toEqual(['64px', 'flex']);
});
