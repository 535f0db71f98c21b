import { findList } from '../../../core/answer';
import { isRecord } from '../../../core/basics/text';
import { call } from '../../../core/command';
import type { ParamsOf } from '../../../core/commands';
import type { Widget } from '../../../core/commands/ui';
import type { WindowList } from './windows';

/** A search that fails finds nothing. */
export const findWidgets = async (search: ParamsOf<'ui.find'>): Promise<Widget[]> =>
  (findList(await call('ui.find', search), 'matches') ?? []).filter(isRecord);

export function clickWidget(ref: string): void {
  void call('ui.click', { ref, force: true });
}

/** Null when the game gave no usable list, which never means that its windows have gone. */
export async function listWindows(): Promise<WindowList | null> {
  const answer = await call('ui.list_windows');
  return Array.isArray(answer?.windows) ? { ...answer, windows: answer.windows } : null;
}
