import { setHidden, setText } from '../../core/basics/dom';

const STATUS_LOOKS = ['good', 'bad', 'busy'] as const;

/** Says what came of an action in a `status-line`, which is hidden while it is empty. */
export function setStatus(line: Element, words: string, look?: (typeof STATUS_LOOKS)[number]): void {
  for (const name of STATUS_LOOKS) line.classList.toggle(name, name === look);
  setHidden(line, !words);
  setText(line, words);
}
