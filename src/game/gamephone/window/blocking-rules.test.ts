/*
 * Checks which blocking reports make the app step aside, and when a lasting screen is given up on.
 */
import { expect, it } from 'vitest';
import type { BlockingReport } from '../../../core/commands/ui';
import { hidesApp, nextBlocker, screenKind } from './blocking-rules';

const modal = { blocked: true, primary_kind: 'modal_ui' };

// Loading outranks the named kind, and a customization pause counts even when the game says it is
// not blocked. A modal without a name stays 'modal_ui', which hides nothing.
it.each<[BlockingReport | null, boolean]>([
  [null, false],
  [{ blocked: false, loading: true }, false],
  [{ blocked: true, loading: true, primary_kind: 'coach_mark' }, true],
  [{ blocked: true, primary_kind: 'coach_mark' }, false],
  [{ blocked: false, pause_reasons: ['CharacterCustomization'] }, true],
  [{ ...modal, primary_detail: 'GameMenu' }, true],
  [{ ...modal, input_block_ui_type: 'Settings' }, true],
  [{ ...modal, primary_detail: 'SmartPhone' }, false],
  [{ ...modal, primary_detail: 'UserCheat' }, false],
  [modal, false],
])('%j hides the app: %s', (report, hides) => {
  expect(hidesApp(screenKind(report))).toBe(hides);
});

// The limit must be exceeded, not just reached. A change of kind restarts the clock, so the popup
// at 180,001 ms is new.
it.each([
  ['loading', 'loading', 180_000, false],
  ['loading', 'loading', 180_001, true],
  ['customize', 'customize', 900_000, false],
  ['loading', 'popup', 180_001, false],
])('from %s to %s after %i ms, gives up: %s', (first, then, now, gaveUp) => {
  expect(nextBlocker(nextBlocker(null, first, 0), then, now)?.gaveUp).toBe(gaveUp);
});
