/** Hanging up, as the game is told of it. A call whose end it never hears of goes on there until the next one. */
import { device } from '../../core/host-env';
import { gameWasAway, link } from '../link';
import { call } from './state';

const ENDS_KEY = 'hc_call_ends';

/** The calls whose end has not arrived, by id: the one that is on as well. */
function untold(): string[] {
  const stored: unknown = device.getJson(ENDS_KEY);
  return Array.isArray(stored) ? stored.map(String) : [];
}

function store(ids: string[]): void {
  if (ids.length > 0) device.setJson(ENDS_KEY, ids);
  else device.remove(ENDS_KEY);
}

async function send(id: string): Promise<void> {
  const away = await link.request('call.end', { id }).then(() => false, gameWasAway);
  if (!away) store(untold().filter((other) => other !== id));
}

/** From its first moment on, because an app that is killed hangs up without a word. */
export const oweEnd = (id: string): void => store([...new Set([...untold(), id])]);

/** It names no Zoi, since a call outlasts a swap. */
export function tellEnd(id: string): void {
  oweEnd(id);
  void send(id);
}

export function resendEnds(): void {
  for (const id of untold()) if (id !== call.id) void send(id);
}
