/** The game's last answers about each Zoi, so that a card still shows them with the game closed. */

import { isRecord } from '../../core/basics/text';
import type { ProfileFacts } from '../../core/brain/chat';
import type { PhoneCalendar } from '../../core/brain/modules';
import type { KnownItem } from '../../core/brain/news';
import type { Traits } from '../../core/brain/voice';
import { device } from '../../core/host-env';

const KEPT_KEY = 'hc_game_routes';
const MAX_IDS = 80;

interface Answers {
  facts?: ProfileFacts;
  traits?: Traits;
  quirks?: unknown;
  knows?: KnownItem[];
  calendar?: PhoneCalendar;
}

const kept = { byZoi: null as Record<string, (Answers & { at?: number }) | undefined> | null };

function all(): NonNullable<typeof kept.byZoi> {
  if (kept.byZoi) return kept.byZoi;
  const stored = device.getJson(KEPT_KEY);
  kept.byZoi = isRecord(stored) ? (stored as Record<string, Answers>) : {};
  return kept.byZoi;
}

export function forgetAnswers(): void {
  kept.byZoi = {};
  device.remove(KEPT_KEY);
}

export const keptFor = (id: string): Answers => all()[id] ?? {};

export function keep(id: string, answers: Answers): void {
  const { [id]: before, ...others } = all();
  const newestFirst = Object.entries(others).sort(([, a], [, b]) => (b?.at ?? 0) - (a?.at ?? 0));
  kept.byZoi = Object.fromEntries(newestFirst.slice(0, MAX_IDS - 1));
  kept.byZoi[id] = { ...before, ...answers, at: Date.now() };
  // In a full storage these are the cheapest thing to do without.
  if (!device.setJson(KEPT_KEY, kept.byZoi)) forgetAnswers();
}
