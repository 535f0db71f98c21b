import { modelTitle } from '../../ai/providers/cloud';
import { openPicker } from '../../chrome/dialogs/picker';

const SEARCH_OVER = 8;

interface ModelChoice {
  title: string;
  models: readonly string[];
  current: string;
  /** The maker's models go by their labels. */
  labelled?: boolean;
  note?(total: number): string;
  onPick(model: string): void;
}

/** A model in use that the provider does not list stands first. */
export const withCurrent = (models: readonly string[], current: string): string[] =>
  !current || models.includes(current) ? [...models] : [current, ...models];

export const modelCount = (count: number): string => `${count} ${count === 1 ? 'model' : 'models'}`;

/** For the `onPick` of a form, where only Save stores anything. */
export const pickInto =
  (box: HTMLInputElement, say: (words: string) => void, next = 'Tap Save to use it.') =>
  (model: string): void => {
    box.value = model;
    say(`Picked ${model}. ${next}`);
  };

export function pickModel({ title, models, current, labelled, note, onPick }: ModelChoice): void {
  const items = models.map((id) => {
    const label = labelled ? modelTitle(id) : id;
    return {
      title: label,
      sub: label === id ? undefined : id,
      checked: id === current,
      onPick: () => onPick(id),
    };
  });
  openPicker({
    title,
    items,
    search: models.length > SEARCH_OVER,
    note: note && ((_, total) => note(total)),
  });
}
