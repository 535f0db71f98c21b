/*
 * Draws the card of saved provider presets: hidden with none, a plain row for a single one, and a
 * summary row that opens a picker for two or more. The card takes a function rather than a list,
 * so the picker and the step after a delete work from the presets of that moment. A delete from
 * the single row or from the picker goes through the same question, but only the picker has
 * something to redraw or close afterwards.
 */
import { askConfirm } from '../../chrome/dialogs/confirm';
import { drawPicker, hidePicker, openPicker } from '../../chrome/dialogs/picker';
import { rowButton } from '../../chrome/kit/buttons';
import { fill } from '../../chrome/kit/page';
import { row } from '../../chrome/kit/rows';
import { setHidden } from '../../core/basics/dom';

/** A saved provider, as far as a screen may know it. */
export interface ShownPreset {
  name: string;
  host: string;
  model?: string;
  /** What the question before a delete says, where the usual words do not fit. */
  removes?: string;
  active: boolean;
  use(): void;
  /** Called once the player has confirmed. */
  remove(): unknown;
}

/**
 * An empty host reads "no URL", and a missing model drops out together with its dot.
 */
const presetSub = ({ host, model }: ShownPreset): string =>
  [host || 'no URL', model].filter(Boolean).join(' · ');

function deletePreset(preset: ShownPreset, after?: () => void): void {
  askConfirm({
    title: `Delete "${preset.name}"?`,
    msg:
      preset.removes ??
      "This removes the saved preset (its URL, key and model). The provider you're using now stays as it is.",
    yes: 'Delete',
    // `remove` may return a promise or a plain value, and the wrapping makes `after` wait for
    // either one. If the removal rejects, `after` does not run.
    onYes: () => Promise.resolve(preset.remove()).then(after),
  });
}

function openPresetPicker(presets: () => ShownPreset[]): void {
  // Counts what is left after the removal: going from 3 to 2 redraws the open picker, while going
  // from 2 to 1 closes it, since a single preset has no picker.
  const afterDelete = () => (presets().length > 1 ? drawPicker() : hidePicker());
  openPicker({
    title: 'Presets',
    rowClass: 'preset-row',
    items: () =>
      presets().map((preset) => ({
        title: preset.name,
        sub: presetSub(preset),
        checked: preset.active,
        onPick: preset.use,
        onDelete: () => deletePreset(preset, afterDelete),
      })),
  });
}

const onlyRow = (preset: ShownPreset): HTMLElement =>
  row({
    title: preset.name,
    sub: presetSub(preset),
    className: 'preset-row',
    checked: preset.active,
    trail: [rowButton('trash', 'Delete', () => deletePreset(preset))],
    onTap: preset.use,
  });

function summaryRow(presets: () => ShownPreset[]): HTMLElement {
  const all = presets();
  // None is active when the connection in use matches no preset, and the row then reads "Custom".
  const active = all.find((preset) => preset.active);
  return row({
    title: active?.name ?? 'Custom',
    sub: active ? presetSub(active) : `Not one of your ${all.length} presets`,
    value: `${all.length} presets`,
    oneLine: true,
    chevron: true,
    onTap: () => openPresetPicker(presets),
  });
}

/** Two or more stand behind one row, so that a long list never breaks up the screen. */
export function drawPresetCard(title: HTMLElement, card: HTMLElement, presets: () => ShownPreset[]): void {
  // The first two are enough to tell none, one and several apart.
  const [first, second] = presets();
  for (const part of [title, card]) setHidden(part, !first);
  fill(card, [second ? summaryRow(presets) : first && onlyRow(first)]);
}
