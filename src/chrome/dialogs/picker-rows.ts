import { plainName } from '../../core/basics/text';

const ROWS_MAX = 80;

export interface PickerItem {
  title: string;
  sub?: string;
  /** The header of its group; rows of one group stand together. */
  section?: string;
  checked?: boolean;
  onPick?(row: HTMLElement): void;
  /** The Picker stays open when this row is tapped. */
  stay?: boolean;
  /** Adds a button that plays the row without choosing it. */
  onPlay?(button: HTMLElement): void;
  /** Adds a bin. The caller redraws afterwards. */
  onDelete?(): void;
}

export interface PickerOptions {
  title?: string;
  /** A function is asked again at every draw. */
  items: readonly PickerItem[] | (() => readonly PickerItem[]);
  search?: boolean;
  /** The most rows drawn. */
  max?: number;
  /** The note line, when the Picker has nothing of its own to say there. */
  note?(shown: number, total: number): string;
  /** The title of a `long-row` wraps, where any other is cut short. */
  rowClass?: 'model-row' | 'preset-row' | 'long-row';
  /** Runs whenever it closes, before the chosen row's `onPick`. */
  onClose?(): void;
}

interface PickerPage {
  /** A row with a header is the first of its group. */
  rows: { item: PickerItem; header?: string }[];
  note: string;
}

function withHeaders(items: readonly PickerItem[]): PickerPage['rows'] {
  let section: string | undefined;
  return items.map((item) => {
    if (!item.section || item.section === section) return { item };
    section = item.section;
    return { item, header: section };
  });
}

/** What the list shows for the words in the search box. */
export function pickerPage(options: PickerOptions, typed: string): PickerPage {
  const all = typeof options.items === 'function' ? options.items() : options.items;
  const query = options.search ? typed.trim().toLowerCase() : '';
  const matches = all.filter(({ title }) => plainName(title).includes(plainName(query)));
  const max = options.max || ROWS_MAX;

  function note(): string {
    if (matches.length === 0) return query ? `Nothing matches "${query}".` : 'Nothing here.';
    if (matches.length > max) return `Showing ${max} of ${matches.length}. Type to narrow it down.`;
    return options.note?.(matches.length, all.length) ?? '';
  }
  return { rows: withHeaders(matches.slice(0, max)), note: note() };
}
