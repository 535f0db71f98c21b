import { parseJSON } from '../../../core/answer';
import { isRecord } from '../../../core/basics/text';
import { call } from '../../../core/command';
import type { ParamsOf } from '../../../core/commands';
import type { Widget } from '../../../core/commands/ui';
import type { WindowList } from './windows';

function listInText(text: unknown): unknown {
  if (typeof text !== 'string' || !text.includes('[')) return null;
  try {
    return parseJSON(text.slice(text.indexOf('[')));
  } catch {
    return null;
  }
}

/** A search answers with a list, an object that holds it, or a text that holds it. */
export function asMatches(answer: unknown): unknown[] {
  const forms = isRecord(answer) ? [answer.matches, answer.message] : [answer];
  for (const form of forms) {
    const list = Array.isArray(form) ? form : listInText(form);
    if (Array.isArray(list)) return list;
  }
  return [];
}

/** A search that fails finds nothing. */
export const findWidgets = async (search: ParamsOf<'ui.find'>): Promise<Widget[]> =>
  asMatches(await call('ui.find', search)).filter(isRecord);

export function clickWidget(ref: string): void {
  void call('ui.click', { ref, force: true });
}

/** Null when the game gave no usable list, which never means that its windows have gone. */
export async function listWindows(): Promise<WindowList | null> {
  const answer = await call('ui.list_windows');
  return Array.isArray(answer?.windows) ? { ...answer, windows: answer.windows } : null;
}
