/*
 * Turns the delivery status of a sent text into what its bubble shows: receipt icon and wording, a
 * line on why no reply has come, the box for a text that failed, and the chip for its progress
 * with the AI. Each function works from its arguments alone and keeps no state. The status strings
 * come in loosely typed, so unknown or missing values fall through to a neutral result instead of
 * throwing.
 */
import { el } from '../../../core/basics/dom';
import type { Message, OwedReply } from '../../../core/records/conversation';
import { icon, iconFile } from '../icon';

export type AiStage = 'wait' | 'out' | 'failed';
type Staged = Pick<Message, 'rc' | 'aiStage'> | null | undefined;
type Owed = Partial<Pick<OwedReply, 'status' | 'asleep'>> | null | undefined;

export const AI_FAILED = 'Could not send to the AI';

/** How the AI client words a message limit that is used up. */
const LIMIT_WORDS = 'will not answer any more messages';
const NOT_DELIVERED: readonly unknown[] = ['failed', 'gone', 'blocked', 'jailed'];
const CHIP_ICONS: Record<string, string> = { out: 'rc-ai-sent', failed: 'rc-ai-fail' };

export const notDelivered = (rc?: string): boolean => NOT_DELIVERED.includes(rc);

export const dayDivider = (label: string): HTMLElement => el('div', 'day-divider', label);

/**
 * A missing or unknown status gets the sent icon here, while rcText gives it no words at all.
 */
export function receiptSrc(rc?: string): string {
  if (notDelivered(rc)) return iconFile('rc-failed');
  return iconFile(rc === 'read' || rc === 'delivered' ? `rc-${rc}` : 'rc-sent');
}

export function rcText(rc?: string, readWord?: string): string {
  if (rc === 'read') return readWord || 'Read';
  if (rc === 'delivered') return 'Delivered';
  return rc === 'sent' ? 'Sent' : '';
}

/**
 * Being asleep outranks the status, so a sleeping contact with a read text still gives the asleep
 * line. Empty means there is nothing to explain.
 */
export function waitLine(owed: Owed): string {
  if (owed?.asleep) return 'Asleep. They will see it when they wake up.';
  if (owed?.status === 'read') return 'Read. No reply yet.';
  return owed?.status === 'unread' ? 'Delivered. They have not looked yet.' : '';
}

/** Makes a receipt icon say why no reply has come yet. */
export function waitIcon(img: HTMLElement | null | undefined, owed: Owed): void {
  const line = waitLine(owed);
  if (!img || !line) return;
  img.title = line;
  // A text read by someone awake gets only the hover text; its icon and class stay as they were.
  if (!owed?.asleep && owed?.status === 'read') return;
  const look = owed?.asleep ? 'rc-asleep' : 'rc-unread';
  img.setAttribute('src', iconFile(look));
  img.className = `rc ${look}`;
}

/** The box under a text that did not get through. */
export function undelivered(
  reason?: string | null,
  onRetry?: (() => void) | null,
  title?: string,
): HTMLElement {
  const box = el('div', onRetry ? 'undelivered retry' : 'undelivered');
  // The limit is recognised by wording inside the reason, and its title then wins over the
  // caller's.
  const limit = reason?.includes(LIMIT_WORDS);
  if (limit) box.classList.add('limit');
  box.appendChild(el('div', 'nd-title', limit ? 'Message limit reached' : title || 'Not Delivered'));
  box.appendChild(el('div', 'nd-sub', reason || 'Tap to try again'));
  if (onRetry) box.addEventListener('click', () => onRetry());
  return box;
}

/** Where a text stands with the AI; empty once that is over. */
export function aiStage(message: Staged): AiStage | '' {
  if (message?.rc === 'failed') return 'failed';
  // The stage counts only while the receipt is sent or delivered, so a read text has none, even
  // with a stage still stored.
  return message?.rc === 'sent' || message?.rc === 'delivered' ? (message.aiStage ?? '') : '';
}

export const aiShown = (message: Staged): boolean => aiStage(message) !== '';

export function aiChip(stage: string): HTMLElement {
  const chip = el('span', `rc-ai rc-ai-${stage}`);
  chip.appendChild(icon(CHIP_ICONS[stage] ?? 'rc-ai-wait', 'rc rc-ai-mark'));
  if (stage === 'out') {
    const dots = chip.appendChild(el('span', 'rc-ai-dots'));
    for (const strength of ['faint', 'half', 'full']) dots.appendChild(el('span', `rc-ai-dot ${strength}`));
  }
  return chip;
}
