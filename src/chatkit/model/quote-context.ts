import { snippet } from '../thread/bubbles/tapbacks';

interface ChatEntry {
  id?: string;
  /** The sender, as the prompt names them. */
  who: string;
  text: string;
}

const TEXTS_AROUND = 2;
const LINE_MAX = 220;
const BETWEEN_BLOCKS = '\n  ...\n';

const lineOf = ({ who, text }: ChatEntry, quoted: boolean): string =>
  `${quoted ? '> ' : '  '}${who}: ${snippet(text, LINE_MAX)}`;

/**
 * For a prompt: each quoted text that is older than the history the model gets (which starts at `from`),
 * among the texts around it.
 */
export function replyContext(list: readonly ChatEntry[], from: number, ids: readonly string[]): string {
  const shown = new Set<number>();
  const blocks: string[] = [];
  for (const id of ids) {
    const quoted = list.findIndex((entry) => entry.id === id);
    if (quoted < 0 || quoted >= from || shown.has(quoted)) continue;
    const first = Math.max(0, quoted - TEXTS_AROUND);
    const block = list.slice(first, Math.min(from, quoted + TEXTS_AROUND + 1));
    for (const i of block.keys()) shown.add(first + i);
    blocks.push(block.map((entry, i) => lineOf(entry, first + i === quoted)).join('\n'));
  }
  return blocks.join(BETWEEN_BLOCKS);
}
