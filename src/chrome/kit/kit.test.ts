// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { el } from '../../core/basics/dom';
import { actionRow, button, dropStrayClicks, rowButton, setBusy, setDisabled, textButton } from './buttons';
import { fieldRow, onTyped, textArea, textInput } from './fields';
import { drawMeter, meter, tag } from './marks';
import { card, fill, footnote, sectionTitle } from './page';
import { pickRow, row, textRow, tile } from './rows';
import { segments } from './segments';
import { setStatus } from './states';
import { wireSwitch } from './switch';

/** A setting that takes only the values that `accepts` lets through. */
function stored<Value>(value: Value, accepts = (_: Value) => true) {
  // The parameter itself holds the value. A refused one is dropped silently, so `get` goes on
  // returning the old one.
  return {
    get: () => value,
    set(next: Value) {
      if (accepts(next)) value = next;
    },
  };
}

it('keeps a tap on a button inside a row from the row, which the keyboard can still press', () => {
  const [onTap, onBin] = [vi.fn(), vi.fn()];
  const bin = rowButton('trash', 'Delete', onBin);
  // The bin in its trail makes this row a div that acts as a button, since a button can't hold
  // another.
  const made = row({ title: 'Preset', lead: tile('set-ai'), trail: [tag('New'), bin], onTap });
  bin.click();
  // Bubbles up to the row with the bin as its target, and the row answers only keys aimed at
  // itself. A scripted key doesn't press the bin either, so its count stays at one.
  bin.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
  expect([onBin.mock.calls.length, onTap.mock.calls.length]).toEqual([1, 0]);
  made.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
  expect(onTap).toHaveBeenCalledOnce();
});

it.each([
  ['a busy button', button, setBusy],
  ['a greyed action row', actionRow, setDisabled],
  ['a greyed text button', textButton, setDisabled],
])('takes no tap on %s', (_, make, hold) => {
  // The control is clicked once while held and once after: a single call shows both that the hold
  // blocks taps and that lifting it lets them through again.
  const tap = vi.fn();
  const control = make('Save', tap);
  hold(control, true);
  control.click();
  hold(control, false);
  control.click();
  expect(tap).toHaveBeenCalledOnce();
});

it('drops the second half of a double click on what has come up since the first', () => {
  const [page, pressed] = [el('div'), vi.fn()];
  const add = (words: string) => page.appendChild(button(words, () => pressed(words)));
  const click = (control: HTMLElement, detail: number) =>
    control.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }));
  dropStrayClicks(page);
  const more = add('+');
  click(more, 1);
  more.remove();
  // A new element, but an equal node to the plus sign pressed before, so this second half counts
  // and "+" is heard twice.
  click(add('+'), 2);
  const yes = add('Delete');
  // `dispatchEvent` returns false when a listener has prevented the default, which here is the
  // move of the focus. The event doesn't bubble, yet the page hears it, as it listens in the
  // capture phase.
  const takesFocus = yes.dispatchEvent(new MouseEvent('mousedown', { cancelable: true, detail: 2 }));
  expect(takesFocus).toBe(false);
  click(yes, 2);
  expect(pressed.mock.calls).toEqual([['+'], ['+']]);
  // A detail of 1 starts a new press, so the same button now answers.
  click(yes, 1);
  expect(pressed).toHaveBeenLastCalledWith('Delete');
});

it('shows on a switch what the setting holds after a tap, also when the change was refused', () => {
  // Only true is accepted: the first tap turns the setting on, the second asks for false and is
  // refused, and the switch has to stay on.
  const onlyOn = stored(false, (on) => on);
  const written = row({ title: 'In the page', trail: [el('span', 'toggle')] });
  wireSwitch(written, onlyOn);
  written.click();
  written.click();
  expect([written.getAttribute('aria-checked'), written.querySelector('.toggle.on') !== null]).toEqual([
    'true',
    true,
  ]);
});

it('marks the one segment that the setting holds', () => {
  const choices = ['short', 'normal', 'long'].map((value) => [value, value] as const);
  const group = segments(
    'Length',
    choices,
    stored('long', (value) => value !== 'short'),
  );
  const tap = (value: string) => {
    group.querySelector<HTMLElement>(`[data-value="${value}"]`)?.click();
    // Returns every marked segment, so a second mark left behind would show up in the result.
    return [...group.querySelectorAll('.on')].map(({ textContent }) => textContent);
  };
  // "short" is refused, so the mark goes back to "long"; "normal" is accepted and takes it over.
  expect([tap('short'), tap('normal')]).toEqual([['long'], ['normal']]);
});

it('hears each change of a box once, a Backspace without an input event too', () => {
  const [input, typed] = [textInput(), vi.fn()];
  onTyped(input, typed);
  input.value = 'ab';
  input.dispatchEvent(new Event('input'));
  // The words are still "ab", which the input event has reported, so this key release must add no
  // second call.
  input.dispatchEvent(new Event('keyup'));
  // Setting the value from code fires no event, so only the key release that follows can reveal
  // the change.
  input.value = 'a';
  input.dispatchEvent(new Event('keyup'));
  expect(typed.mock.calls).toEqual([['ab'], ['a']]);
});

// A share of 1.4 is clamped to 100%, and NaN counts as 0. From 0.5 to 0.2 the fill grows
// leftwards: it starts at 20% and is 50 - 20 = 30% wide.
it.each([
  [1.4, 0, '0%', '100%'],
  [Number.NaN, 0, '0%', '0%'],
  [0.2, 0.5, '20%', '30%'],
])('keeps a meter at %d from %d inside its track', (share, from, left, width) => {
  // Starts with a width of 50%, which no case expects, so a redraw that did nothing would fail.
  const bar = meter('Used', 0.5);
  drawMeter(bar, share, from);
  expect(bar.querySelector<HTMLElement>('.meter-fill')?.style).toMatchObject({ left, width });
});

it("drops a status line's earlier look, and hides it once it is empty", () => {
  const line = el('p', 'status-line');
  setStatus(line, 'Testing...', 'busy');
  setStatus(line, 'Test failed.', 'bad');
  // Compares the whole class name, so a leftover "busy" would fail too.
  expect(line.className).toBe('status-line bad');
  setStatus(line, '');
  expect(line.className).toBe('status-line hidden');
});

it('fills a page with words as text, with dots for its titles and hints for its boxes', () => {
  const [page, markup] = [el('div'), '<b>bold</b>'];
  fill(page, [
    sectionTitle(markup),
    card(textRow(markup, markup), pickRow({ title: markup, sub: markup, picked: true }), false),
    sectionTitle('Notes'),
    card(fieldRow(markup, textArea({ hint: 'Add a note' }))),
    footnote(markup),
  ]);
  // Markup parsed anywhere on the page would have made a `b` element.
  expect(page.querySelector('b')).toBeNull();
  // "Notes" is the second title, at place 1, and so gets `dot1`.
  expect(['.dot1', '.ph'].map((part) => page.querySelector(part)?.textContent)).toEqual([
    'Notes',
    'Add a note',
  ]);
});
