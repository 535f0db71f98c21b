/*
 * Turns plain descriptions of controls into elements for the drawer. A section lists its controls,
 * drawControl picks the drawing function by kind, and the result pairs an element with a refresh
 * function. Values come in through the getters on refresh and go out through the setters when the
 * player changes something. Nothing here calls refresh, so a new control shows no value until its
 * owner does.
 */
import { fill, make } from '../dom';

export type Option = [value: string, label: string];

/** One lever of the drawer. What is a function is asked again whenever the drawer is refreshed. */
export type Control =
  | { kind: 'buttons'; buttons: [label: string, press: () => void][] }
  | { kind: 'switch'; label: string; get(): boolean; set(on: boolean): void }
  | { kind: 'choice'; label: string; options(): Option[]; get(): string; set(value: string): void }
  | { kind: 'text'; label: string; hint?: string; secret?: boolean; get(): string; set(value: string): void }
  | { kind: 'note'; text(): string }
  | { kind: 'log'; lines(): string[] };

export interface Section {
  title: string;
  controls: Control[];
}

/**
 * The element is made once and refresh updates it in place, so focus and handlers survive.
 */
export interface Drawn {
  element: HTMLElement;
  refresh(): void;
}

/**
 * Wrapping the input in its label ties the two together without an id.
 */
const row = (label: string, input: HTMLElement): HTMLElement =>
  make('label', {}, make('span', {}, label), input);

/**
 * The mapped type demands an entry for each kind, so a kind added to Control without a drawing
 * function fails the type check.
 */
const DRAW: { [Kind in Control['kind']]: (control: Extract<Control, { kind: Kind }>) => Drawn } = {
  buttons({ buttons }) {
    // The inner arrow keeps the click event from reaching press as an argument, which matters for
    // functions handed over bare.
    const drawn = buttons.map(([label, press]) =>
      make('button', { className: 'lever', onclick: () => press() }, label),
    );
    return { element: make('p', { className: 'buttons' }, ...drawn), refresh() {} };
  },

  switch({ label, get, set }) {
    const box = make('input', { type: 'checkbox', role: 'switch' });
    box.onchange = () => set(box.checked);
    // Setting checked from code fires no change event, so a refresh never calls set.
    return { element: row(label, box), refresh: () => Object.assign(box, { checked: get() }) };
  },

  choice({ label, options, get, set }) {
    const select = make('select');
    select.onchange = () => set(select.value);
    function refresh(): void {
      const offered = options();
      // Options come before the value, because a select can only take a value it already offers.
      fill(select, offered, () => offered.map(([value, words]) => make('option', { value }, words)));
      if (select.value !== get()) select.value = get();
    }
    return { element: row(label, select), refresh };
  },

  text({ label, hint = '', secret, get, set }) {
    const box = make('input', { type: secret ? 'password' : 'text', placeholder: hint, autocomplete: 'off' });
    box.onchange = () => set(box.value.trim());
    function refresh(): void {
      // A focused box is left alone, or the refresh would wipe out what is being typed.
      if (document.activeElement !== box) box.value = get();
    }
    return { element: row(label, box), refresh };
  },

  note({ text }) {
    const element = make('small');
    return { element, refresh: () => fill(element, text(), () => [text()]) };
  },

  log({ lines }) {
    const element = make('ol', { className: 'log' });
    function refresh(): void {
      const shown = lines();
      fill(element, shown, () => shown.map((line) => make('li', { title: line }, line)));
    }
    return { element, refresh };
  },
};

/**
 * The compiler cannot pair a union member with its own entry, hence the cast; looking up by the
 * control's own kind is what makes it hold.
 */
export const drawControl = (control: Control): Drawn =>
  (DRAW[control.kind] as (control: Control) => Drawn)(control);

export const buttons = (...all: [label: string, press: () => void][]): Control => ({
  kind: 'buttons',
  buttons: all,
});

export const note = (text: string): Control => ({ kind: 'note', text: () => text });
