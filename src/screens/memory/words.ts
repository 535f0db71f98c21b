/*
 * Words a memory record and its cost per message as single lines.
 */
import type { Cost, MemoryRecord } from '../../core/brain/memory';

const CHARS_A_TOKEN = 4;

const keyMemories = (count: number): string => `${count} key ${count === 1 ? 'memory' : 'memories'}`;

export function rememberedLine(record: MemoryRecord | null, feeling = ''): string {
  const { summary = '', items = [] } = record ?? {};
  if (!summary && items.length === 0 && !feeling) return 'Nothing remembered yet';
  return [keyMemories(items.length), summary || feeling].filter(Boolean).join(' · ');
}

export function costLine(cost: Cost | null): string {
  if (!cost) return '';
  // Each figure is rounded by itself, so the parts may not add up to the total: three parts of 2
  // characters show as 1 token each, but as 2 together.
  const tokens = (chars: number) => Math.round(chars / CHARS_A_TOKEN);
  const { memory, recent, other, texts } = cost;
  return `About ${tokens(memory + recent + other)} tokens per message (memories ${tokens(memory)}, last ${texts} texts ${tokens(recent)}, the rest ${tokens(other)})`;
}
