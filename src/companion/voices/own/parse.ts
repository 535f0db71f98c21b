/** Reads the lists of voices and models that services give, each in its own way. */
import { jsonOf } from '../../../ai/json';
import { capitalised } from '../../../chatkit/words';
import { isRecord } from '../../../core/basics/text';

const SUB_MAX = 240;

export interface ListItem {
  id: string;
  name: string;
  sub: string;
  /** A free sample clip. */
  preview?: string;
}

function subOf(entry: Record<string, unknown>): string {
  const labels = isRecord(entry.labels) ? entry.labels : {};
  const about =
    labels.descriptive || labels.description || entry.description || labels.use_case || entry.category;
  return String(entry.sub || [labels.accent, labels.gender, labels.age, about].filter(Boolean).join(' · '));
}

function asVoice(entry: unknown): ListItem[] {
  if (typeof entry === 'string') return entry ? [{ id: entry, name: capitalised(entry), sub: '' }] : [];
  if (!isRecord(entry)) return [];
  const id = entry.voice_id || entry.model_id || entry.id || entry.name || entry.voice;
  if (!id) return [];
  const clip = entry.preview_url;
  const item = { id: String(id), name: String(entry.name || id), sub: subOf(entry).slice(0, SUB_MAX) };
  return [typeof clip === 'string' && /^https:\/\//i.test(clip) ? { ...item, preview: clip } : item];
}

/** Of equal ids the first stays. */
export function itemsOf(list: unknown): ListItem[] {
  const items = new Map<string, ListItem>();
  for (const item of Array.isArray(list) ? list.flatMap(asVoice) : [])
    if (!items.has(item.id)) items.set(item.id, item);
  return [...items.values()];
}

/** The entries of a body that is a list, or holds one. */
export function entriesIn(body: string, key: string): unknown[] {
  const whole = jsonOf(body);
  const list = isRecord(whole) ? whole[key] || whole.voices || whole.data || whole.items : whole;
  return Array.isArray(list) ? list : [];
}

export const parseList = (body: string, key: string): ListItem[] => itemsOf(entriesIn(body, key));
