import { msSince } from '../../../core/basics/numbers';
import { log } from '../../../core/log';
import { view } from '../../../core/view';
import { bootHas, bootStep } from '../../boot-steps';
import { LUA_LINKED, readLua, tellLua } from './store';

const READY_EVERY_MS = 10_000;

const ready = { sent: '', asking: false, askedAt: 0 };
const hide = { sent: null as boolean | null };

/** The icon shows its loading ring again, until `markReady`. */
export function markLoading(): void {
  view.appReady = false;
  ready.sent = '';
  tellLua('ready', 'loading');
}

/** The Lua half writes a new session tag at each start, and turns a ring on its icon until the tag is echoed. */
export async function sayReady(): Promise<void> {
  if (!view.appReady || !LUA_LINKED || ready.asking) return;
  if (ready.sent && msSince(ready.askedAt) < READY_EVERY_MS) return;
  ready.asking = true;
  ready.askedAt = Date.now();
  const tag = await readLua('session');
  ready.asking = false;
  // A swap may have begun while the tag was read, and its ring must go on turning.
  if (!view.appReady || !tag || tag === ready.sent) return;
  ready.sent = tag;
  tellLua('ready', tag);
  if (bootHas('lua')) bootStep('done', 'lua');
  log.info('icon', 'told the Lua half Nimbla is ready (its loading ring goes away)', { session: tag });
}

/** The reads of the start, or of a swap, are over, well or badly. */
export function markReady(): void {
  view.appReady = true;
  void sayReady();
}

/** A child's phone has no icon. */
export function sendHide(hidden: boolean): void {
  if (hidden === hide.sent) return;
  hide.sent = hidden;
  tellLua('hide', hidden ? '1' : '0');
}
