/*
 * Drives the alert card and the list picker by clicks and keys on a started host page, and checks
 * which callbacks ran and what is still on view. The two dialog modules load only after the host
 * is up and the app is open, whereas the list's filtering is tested as a plain function. The tests
 * share that one page, so a later one starts from what the earlier ones left.
 */
import { describe, expect, it, vi } from 'vitest';
import { key, mouse, pass, startHost } from '../../../tests/support/node';
import type { ConfirmOptions } from './confirm';
import { pickerPage } from './picker-rows';

const host = await startHost({ settings: { tourSeen: true } });
await host.openApp();
const { $ } = await import('../../core/basics/dom');
const { askConfirm, confirmShowing, hideConfirm } = await import('./confirm');
const { openPicker, pickerShowing } = await import('./picker');

describe('the Confirm', () => {
  it.each<[string, () => unknown, string[], ConfirmOptions?]>([
    ['Yes', () => $('cf-yes').click(), ['yes Mina']],
    ['Enter', () => key($('cf-input'), 'Enter'), ['yes Mina']],
    ['No', () => $('cf-no').click(), ['no']],
    ['a No without an action', () => $('cf-no').click(), [], { onNo: undefined }],
    ['Stay', () => $('cf-stay').click(), []],
    ['Escape', () => key($('cf-input'), 'Escape'), []],
    ['a tap outside', () => $('confirm').click(), []],
  ])('closes on %s and runs at most that action, once', async (_, answer, expected, more) => {
    const ran: string[] = [];
    askConfirm({
      stay: 'Stay',
      input: { value: ' Mina ' },
      onYes: (name) => ran.push(`yes ${name}`),
      onNo: () => ran.push('no'),
      ...more,
    });
    answer();
    // The options are dropped by now, so this late tap on Yes finds no action; in the Yes row it
    // would otherwise add a second "yes Mina". The wait then outlasts the fade-out, during which
    // `confirmShowing` is still true.
    $('cf-yes').click();
    await pass(200);
    expect(ran).toEqual(expected);
    expect(confirmShowing()).toBe(false);
  });

  it('keeps the lines of a text, and leaves a word that is being composed its keys', () => {
    const onYes = vi.fn();
    askConfirm({ input: { value: 'Buy milk\nCall mum' }, onYes });
    // The handler returns on a composing key before anything closes. The plain Enter further down
    // sends the text trimmed at its ends only, so the inner line break survives.
    for (const name of ['Enter', 'Escape'])
      $('cf-input').dispatchEvent(new KeyboardEvent('keydown', { key: name, isComposing: true }));
    expect(confirmShowing()).toBe(true);
    key($('cf-input'), 'Enter');
    expect(onYes).toHaveBeenCalledExactlyOnceWith('Buy milk\nCall mum');
  });

  it('takes the place of one that is fading out, and keeps nothing of it', async () => {
    askConfirm({
      title: 'Old',
      msg: 'Old',
      single: true,
      tone: 'primary',
      input: {},
      icon: 'icons/trash.svg',
    });
    hideConfirm();
    // Falls inside the nominal 160 ms fade-out, so the card reopens midway. Were the old fade
    // still to finish, it would hide the new card well before the 500 ms are up.
    await pass(80);
    askConfirm();
    await pass(500);
    const shown = $('confirm').querySelectorAll(
      '#cf-card > :not(.hidden, .dialog-buttons), .cf-btn:not(.hidden)',
    );
    expect([...shown].map((part) => part.textContent)).toEqual(['Are you sure?', 'Cancel', 'Clear']);
    expect(confirmShowing()).toBe(true);
  });
});

describe('the Picker', () => {
  const models = Array.from({ length: 120 }, (_, i) => ({ title: `Model ${i}` }));

  // " MODEL 11" is trimmed and matched whatever its case: Model 11 and Model 110 to 119 make 11.
  it.each([
    [models, '', 80, 'Showing 80 of 120. Type to narrow it down.'],
    [models, ' MODEL 11', 11, '11 of 120'],
    [models, 'Zebra', 0, 'Nothing matches "zebra".'],
    [[], '', 0, 'Nothing here.'],
  ])('narrows its list and says so (%#)', (items, typed, count, note) => {
    const page = pickerPage({ items, search: true, note: (shown, all) => `${shown} of ${all}` }, typed);
    expect([page.rows.length, page.note]).toEqual([count, note]);
  });

  it('heads each section once, whatever plain rows lie between', () => {
    const items = ['A', undefined, 'A', 'B'].map((section) => ({ title: 'row', section }));
    expect(pickerPage({ items }, '').rows.map(({ header }) => header)).toEqual([
      'A',
      undefined,
      undefined,
      'B',
    ]);
  });

  it('closes before it picks, picks once, and never by the bin', async () => {
    const [onClose, onPick, onDelete] = [vi.fn(), vi.fn(), vi.fn()];
    openPicker({ items: [{ title: 'row', onPick, onDelete }], onClose });
    mouse(document.querySelector('.row-btn'), 'click');
    expect(onDelete).toHaveBeenCalledOnce();
    expect(onPick).not.toHaveBeenCalled();

    mouse(document.querySelector('.model-row'), 'click');
    // The row is still on the page during the fade, but the picker has let go of its options, so
    // this tap picks nothing.
    mouse(document.querySelector('.model-row'), 'click');
    await pass(200);
    expect(onPick).toHaveBeenCalledOnce();
    expect(onClose).toHaveBeenCalledBefore(onPick);
    expect(pickerShowing()).toBe(false);
  });
});
