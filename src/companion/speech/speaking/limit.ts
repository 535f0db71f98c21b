/** The month's minutes of the maker's voices. Once they are used up, nothing is asked of its server until they are back. */
import { device } from '../../../core/host-env';
import { niceDate } from '../../../screens/account/rules/dates';
import type { SpeakResult } from '../../native/speech';
import { serviceOption } from '../../provider/info';

const LIMIT_KEY = 'hc_voice_limit';
const DAY_MS = 86_400_000;

interface VoiceLimit {
  /** When the minutes return, as an ISO time. */
  at: string;
  min?: number;
  /** "No date": `at` is a guess. */
  nd?: 1;
  /** Whose minutes they are; absent when the game had not said. */
  of?: string;
}

/** Another key may be another member's, and another tier has other minutes. */
function member(): string | undefined {
  const service = serviceOption();
  return service?.keySet ? `${service.keyTag} ${service.tier}` : undefined;
}

export const outOfMinutes = (result: SpeakResult): boolean =>
  Boolean(result.failed) && result.limit === 'voice_minutes';

export function setLimit({ resets_at, limit_minutes }: SpeakResult): VoiceLimit {
  const back = new Date(resets_at ?? '').getTime();
  const minutes = Number(limit_minutes);
  const record: VoiceLimit = { at: new Date(back || Date.now() + DAY_MS).toISOString(), of: member() };
  if (Number.isFinite(minutes) && minutes > 0) record.min = minutes;
  if (!back) record.nd = 1;
  device.setJson(LIMIT_KEY, record);
  return record;
}

export function limit(): VoiceLimit | null {
  const stored = device.getJson<VoiceLimit>(LIMIT_KEY);
  if (!stored?.at) return null;
  const { at, of } = stored;
  const sameMember = !of || (member() ?? of) === of;
  if (sameMember && Date.parse(at) > Date.now()) return { ...stored, at };
  device.remove(LIMIT_KEY);
  return null;
}

export function limitText(record = limit()): string {
  if (!record) return '';
  const minutes = record.min ? ` (${record.min})` : '';
  const when = record.nd ? 'soon' : `on ${niceDate(new Date(record.at))}`;
  return `You have used this month's voice minutes${minutes}. Voice is back ${when}.`;
}
