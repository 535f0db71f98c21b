import { msSince } from '../../../core/basics/numbers';
import type { BlockingReport } from '../../../core/commands/ui';

/** The kinds that the app steps aside for. */
const BLOCK_HIDES = ['loading', 'level_sequence', 'popup', 'game_menu', 'customize'];
const BLOCK_MAX_MS = 180_000;

const pausedFor = (report: BlockingReport | null, reason: string): boolean =>
  Array.isArray(report?.pause_reasons) && report.pause_reasons.includes(reason);

export const blockerName = (report: BlockingReport | null): string =>
  String(report?.primary_detail || report?.input_block_ui_type || '');

/** Empty when nothing blocks. */
export function blockerKind(report: BlockingReport | null): string {
  // The game does not call Create a Zoi blocked.
  if (pausedFor(report, 'CharacterCustomization')) return 'customize';
  if (report?.blocked !== true) return '';
  return report.loading === true ? 'loading' : String(report.primary_kind ?? '');
}

/** The same, with the game's own menus told from its other modal windows. */
export function screenKind(report: BlockingReport | null): string {
  const kind = blockerKind(report);
  const name = blockerName(report);
  // The game's phone and its cheat box are modal too.
  return kind === 'modal_ui' && name && !/phone|cheat/i.test(name) ? 'game_menu' : kind;
}

export const hidesApp = (kind: string): boolean => BLOCK_HIDES.includes(kind);

/** One screen of the game that the app steps aside for. */
export interface Blocker {
  kind: string;
  since: number;
  /** It has lasted too long to be believed. */
  gaveUp: boolean;
}

/** A screen that never ends costs the player three minutes at most; only Create a Zoi may really take longer. */
export function nextBlocker(blocker: Blocker | null, kind: string, now: number): Blocker | null {
  if (!hidesApp(kind)) return null;
  if (kind !== blocker?.kind) return { kind, since: now, gaveUp: false };
  return kind !== 'customize' && msSince(blocker.since, now) > BLOCK_MAX_MS
    ? { ...blocker, gaveUp: true }
    : blocker;
}

/** A social event's box can hold the game paused with no box on screen to answer. */
export const heldByUnseenBox = (report: BlockingReport | null): boolean =>
  pausedFor(report, 'SocialEventPopup') && !Number(report?.popup_count);
