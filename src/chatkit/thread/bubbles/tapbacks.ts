import { el } from '../../../core/basics/dom';
import { msSince } from '../../../core/basics/numbers';
import { cutAt } from '../../../core/basics/text';
import type { TapbackKind } from '../../../core/records/conversation';
import { oneLine, textOf } from '../../words';
import { icon } from '../icon';
import { firstId } from '../rules/ids';

export interface Reaction {
  id: TapbackKind;
  /** How a prompt says it. */
  label: string;
  /** The hover text of its button. */
  title: string;
}

export interface Badge {
  kind: string;
  /** The player's side gave it. */
  mine: boolean;
}

/** In the order of the tapback bar. */
export const REACTIONS: readonly Reaction[] = [
  { id: 'love', label: 'loved', title: 'Love' },
  { id: 'like', label: 'liked', title: 'Like' },
  { id: 'dislike', label: 'disliked', title: 'Dislike' },
  { id: 'haha', label: 'laughed at', title: 'Haha' },
  { id: 'emph', label: 'emphasized', title: 'Emphasize' },
  { id: 'question', label: 'questioned', title: 'Question' },
];

export const KINDS: readonly TapbackKind[] = REACTIONS.map(({ id }) => id);

/** Other words that a model writes for a tapback. */
const ALIASES: Record<TapbackKind, readonly string[]> = {
  love: ['heart', 'loved'],
  like: ['thumbsup', 'thumbs_up', 'liked'],
  dislike: ['thumbsdown', 'thumbs_down'],
  haha: ['laugh', 'lol', 'laughed'],
  emph: ['emphasize', 'emphasis', 'exclaim', '!!'],
  question: ['?', 'questioned'],
};

const POP_MS = 1500;

/** When each side last added a tapback to a message. */
const popped = new Map<string, number>();

export const label = (kind?: string | null): string =>
  REACTIONS.find(({ id }) => id === kind)?.label ?? 'reacted to';

export function kindOf(word?: string | null): TapbackKind | null {
  const plain = textOf(word).trim().toLowerCase().replace(/\s+/g, '_');
  return KINDS.find((kind) => kind === plain || ALIASES[kind].includes(plain)) ?? null;
}

/** The text on one line, at most `max` long. */
export function snippet(text: string | null | undefined, max: number): string {
  const line = oneLine(textOf(text));
  return line.length > max ? cutAt(line, max - 1, '…') : line;
}

const popKey = (id: string, mine: boolean): string => `${firstId(id)}:${mine ? 'me' : 'them'}`;

/** The badge of that side pops in when it is next drawn. */
export function pop(id: string, mine: boolean): void {
  popped.set(popKey(id, mine), Date.now());
}

export function justPopped(id: string, mine: boolean): boolean {
  const key = popKey(id, mine);
  const at = popped.get(key);
  if (at !== undefined && msSince(at) <= POP_MS) return true;
  popped.delete(key);
  return false;
}

function badge({ kind, mine }: Badge, id?: string): HTMLElement {
  const node = el('div', `rx-badge ${mine ? 'me' : 'them'}`);
  if (id && justPopped(id, mine)) node.classList.add('pop');
  node.title = mine ? `You ${label(kind)} this` : label(kind);
  node.appendChild(icon(`rx-${kind}-c`));
  return node;
}

/** The tapbacks of one message, to go inside its bubble. */
export function badges(rx: readonly Badge[], id?: string): HTMLElement {
  const row = el('div', 'rx-badges');
  for (const entry of rx) row.appendChild(badge(entry, id));
  return row;
}
