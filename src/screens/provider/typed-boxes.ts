import { $ } from '../../core/basics/dom';

export type Texts = Readonly<Record<string, string | undefined>>;

/**
 * The text boxes of a form that has a Save button. A box shows what is stored until something else is put into it,
 * by the player or by a picker. That stays, whatever is stored meanwhile, until it is saved or dropped.
 */
export function typedBoxes() {
  /** What each box shows of itself, by the box's id. */
  const stored = new Map<string, string>();
  const box = (id: string) => $<HTMLInputElement>(id);
  const isTyped = (id: string): boolean => box(id).value !== (stored.get(id) ?? '');
  const texts = (): Texts => Object.fromEntries([...stored.keys()].map((id) => [id, box(id).value]));

  return {
    texts,
    isTyped,
    stored: (id: string): string | undefined => stored.get(id),
    /** The form's boxes are those that were ever named here. One that is not named stays as it is. */
    show(now: Texts): void {
      for (const [id, text = ''] of Object.entries(now)) {
        if (!isTyped(id)) box(id).value = text;
        stored.set(id, text);
      }
    },
    changed: (): boolean => [...stored.keys()].some(isTyped),
    /** Where saving takes time it is told the texts that were sent, because more may have been typed since. */
    saved(sent = texts()): void {
      for (const [id, text = ''] of Object.entries(sent)) stored.set(id, text);
    },
    /** Shows what is stored again. */
    drop(): void {
      for (const [id, text] of stored) box(id).value = text;
    },
  };
}
