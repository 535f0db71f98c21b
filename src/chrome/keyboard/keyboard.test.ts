// @vitest-environment happy-dom
import { beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { key, mouse, pass } from '../../../tests/support/node';
import { startPanel } from '../../../tests/support/panel';
import { $, el, setHidden } from '../../core/basics/dom';
import { host } from '../../core/host-env';
import { view } from '../../core/view';
import { askConfirm, hideConfirm } from '../dialogs/confirm';
import { focusField, releaseField } from '.';
import { isTextBox } from './boxes';

/** A game whose text input comes up only on an "on" that follows an "off". */
const game = { heard: [] as string[], keys: false, letters: false, scriptAwake: true, pageFocused: true };

/**
 * Any other request, such as the one for the view's focus, unhooks the letters but leaves the keys
 * where they are. That is the loose keyboard the tests below want repaired.
 */
function hear(_name: string, request: unknown): void {
  const { event, params } = JSON.parse(String(request));
  if (event !== 'ui.set_keyboard_focus') {
    game.letters = false;
    return;
  }
  const { focused } = JSON.parse(params);
  game.heard.push(focused ? 'on' : 'off');
  // Reads the old state before the next line replaces it: a second "on" in a row finds keys
  // already true and gives no letters.
  game.letters = focused && !game.keys;
  game.keys = focused;
}

/**
 * Looks up the engine's call each time, so the request passes through the wrapper that the app has
 * put around it and is overheard.
 */
const request = (message: object) => host.engine?.call('_uimod_request', JSON.stringify(message));
const gameSays = (focused: boolean) =>
  request({ type: 'event', event: 'ui.set_keyboard_focus', params: JSON.stringify({ focused }) });

function press(box: HTMLElement): void {
  mouse(box, 'mousedown');
  box.focus();
  mouse(box, 'mouseup');
}

let sheet: HTMLElement;
let box: HTMLInputElement;

beforeAll(() => {
  host.engine = { call: hear };
  vi.spyOn(document, 'hasFocus').mockImplementation(() => game.pageFocused);
  // Plays the game's own focus script, which reports "on" or "off" as a text box gains or loses
  // the focus. With scriptAwake false it stays silent.
  const focusScript = (on: boolean) => (event: Event) =>
    game.scriptAwake && isTextBox(event.target) && gameSays(on);
  document.addEventListener('focusin', focusScript(true));
  document.addEventListener('focusout', focusScript(false));
  startPanel();
  // This "off" comes from the app's start, which wants a known state before any box is focused.
  expect(game.heard).toEqual(['off']);
  view.panelOpen = true;
});

beforeEach(async () => {
  Object.assign(game, { scriptAwake: true, pageFocused: true });
  hideConfirm(true);
  releaseField();
  // Lets timers left by the last test run out before the list of messages is emptied, so that none
  // of them shows up in the next one.
  await pass(2000);
  sheet = document.body.appendChild(el('div'));
  box = sheet.appendChild(el('input'));
  game.heard = [];
});

describe('a box the player presses', () => {
  it('types at the first click although the game still has "on" from another', () => {
    gameSays(true);
    press(box);
    // The first "on" is the leftover one. The press has to put an "off" before its own, or the
    // game would hear two in a row.
    expect(game.heard).toEqual(['on', 'off', 'on']);
    expect(game.letters).toBe(true);
  });

  it('is renewed without a blur when it has the focus already', () => {
    press(box);
    press(box);
    // The second press moves no focus, so the focus script says nothing and the last "off" and
    // "on" come from the app.
    expect(game.heard).toEqual(['on', 'off', 'on']);
    expect(document.activeElement).toBe(box);
  });

  it('keeps its click from the mod host', () => {
    const modHost = vi.fn();
    document.body.addEventListener('click', modHost);
    mouse(box, 'click');
    mouse($('btn-send'), 'click');
    expect(modHost).not.toHaveBeenCalled();
  });
});

describe('a keyboard that came loose', () => {
  it.each([
    ['two "on" in a row', () => gameSays(true), () => box.focus()],
    ['the view focus request', () => box.focus(), () => request({ type: 'view', action: 'focus' })],
  ])('is renewed 150 ms after %s', async (_, first, second) => {
    first();
    // Longer than the 150 ms settling time, so the wait measured below starts from the second step
    // alone.
    await pass(200);
    second();
    await pass(149);
    expect(game.letters).toBe(false);
    await pass(1);
    expect(game.letters).toBe(true);
  });

  it('is repaired when keys type nothing, but not twice in 1500 ms nor after the box has typed', async () => {
    // Emptying the list first means that each answer covers just the 220 ms after its own key.
    const repairedAfterKey = async () => {
      game.heard = [];
      key(box, 'a');
      await pass(220);
      return game.heard.join() === 'off,on';
    };
    press(box);
    expect(await repairedAfterKey()).toBe(true);
    expect(await repairedAfterKey()).toBe(false);
    await pass(1500);
    // By now the 1500 ms have passed, so it is this input event, the sign that the box does type,
    // that holds the repair back.
    box.dispatchEvent(new Event('input', { bubbles: true }));
    expect(await repairedAfterKey()).toBe(false);
  });

  it('gets one more try when the app focused the box and the game said nothing', async () => {
    game.scriptAwake = false;
    focusField(box);
    await pass(1000);
    // The first "off" goes out before the focus, and no "on" follows. The check 150 ms later finds
    // that and sends "off" and "on" itself, once, since a retry sets no further check.
    expect(game.heard).toEqual(['off', 'off', 'on']);
  });
});

describe('the game gets its keyboard back', () => {
  it('when a sheet fades away over its focused box', async () => {
    press(box);
    await pass(160);
    // The sheet is hidden and not the box, which still has the focus, so the box counts as hidden
    // only through its parent.
    setHidden(sheet, true);
    await pass(90);
    expect(game.keys).toBe(false);
    expect(document.activeElement).not.toBe(box);
  });

  it.each([
    [399, true],
    [400, false],
  ])('after %i ms away from the window: still ours is %s', async (awayMs, ours) => {
    press(box);
    game.pageFocused = false;
    window.dispatchEvent(new Event('blur'));
    await pass(awayMs);
    game.pageFocused = true;
    await pass(500);
    expect(game.keys).toBe(ours);
  });
});

describe("a dialog's box", () => {
  it('takes the keyboard unclicked and hands it back on closing', async () => {
    askConfirm({ input: {} });
    await pass(1200);
    expect(game.heard).toEqual(['off', 'on']);
    hideConfirm();
    expect(game.heard).toEqual(['off', 'on', 'off']);
  });

  it('is typed for when the focus will not land', async () => {
    const input = $<HTMLTextAreaElement>('cf-input');
    // With a focus that does nothing, no focusin reaches the focus script, so the "on" has to come
    // from the app.
    const refusing = vi.spyOn(input, 'focus').mockImplementation(() => {});
    const onYes = vi.fn();
    askConfirm({ input: { value: 'old', max: 3 }, onYes });
    await pass(149);
    expect(game.keys).toBe(false);
    await pass(2000);
    expect(game.letters).toBe(true);

    // The old text starts out selected, so "n" replaces it; "e" and "x" follow, "y" would be a
    // fourth character and is refused, Backspace takes the "x", and "w" completes "new". Enter
    // then confirms. The keys go to the body, as no box has the focus.
    for (const name of ['n', 'e', 'x', 'y', 'Backspace', 'w', 'Enter']) key(document.body, name);
    expect(onYes).toHaveBeenCalledExactlyOnceWith('new');
    expect(game.keys).toBe(false);
    refusing.mockRestore();
  });
});

describe('the composer', () => {
  it.each([
    ['a redraw', true, () => {}],
    ['an Escape', false, () => key($('msg-input'), 'Escape')],
    ['a press outside it', false, () => mouse(sheet, 'mousedown')],
  ])('loses the focus after %s: takes it back is %s', async (_, takesBack, before) => {
    const composer = $('msg-input');
    // A composer on a hidden screen is not kept, so the thread has to be on show before the press.
    setHidden($('scr-thread'), false);
    press(composer);
    before();
    // The blur stands for the loss itself. After a mere redraw the composer is still the kept one;
    // Escape or a press elsewhere has ended that beforehand.
    composer.blur();
    await pass(300);
    expect(document.activeElement === composer).toBe(takesBack);
    expect(game.letters).toBe(takesBack);
  });
});
