import { isRecord } from '../basics/text';
import { host } from '../host-env';
import { withoutHead } from './head';
import { redact } from './redact';

// These go straight to the host: the command wrapper would log the log's own failures.

const SECTION = 'ui/phone/log';
export const KEY = 'debug_log';
export const KEY_PREV = 'debug_log_prev';
/** The settings store refuses values of about 100 KB. */
export const FILE_MAX = 45_000;

export const modId = (): string => host.wf?.MOD_ID ?? '';
export const folder = (): string => `Documents/inZOI/Mods/.../${modId()}/${SECTION}/`;

/** Whether the game took it. A refusal may be an answer. */
export async function storeFile(key: string, value: string): Promise<boolean> {
  if (!modId()) return false;
  try {
    const answer = await host.wf?.cli('uimod.cfg_save', { mod_id: modId(), section: SECTION, key, value });
    return !isRecord(answer) || answer.success !== false;
  } catch {
    return false;
  }
}

type Stored =
  { value?: unknown; data?: { value?: unknown }; success?: boolean; message?: string } | null | undefined;

/** The file's lines, redacted; "" for a file never written; null when its content stays unknown. */
export async function readFile(key: string): Promise<string | null> {
  try {
    const answer = (await host.wf?.cli?.('uimod.cfg_load', {
      mod_id: modId(),
      section: SECTION,
      key,
    })) as Stored;
    const value = answer?.value ?? answer?.data?.value;
    if (typeof value === 'string') return withoutHead(redact(value));
    return answer?.success === false && !/not found/i.test(answer.message ?? '') ? null : '';
  } catch (refusal) {
    const words = isRecord(refusal) ? (refusal.message ?? refusal.reply) : refusal;
    return /key not found/i.test(String(words)) ? '' : null;
  }
}
