import { aiStats } from '../../../ai/queue';
import { $, setText } from '../../../core/basics/dom';
import { gate } from '../../../core/gate';

const KEPT = 20;

/** In ms: between the starts of two looks, until a look's first answers, and of one search for the icons. */
const timings = { gaps: [] as number[], list: [] as number[], find: [] as number[] };
let lastLookAt = 0;

export function noteTiming(kind: keyof typeof timings, ms: number): void {
  timings[kind] = [...timings[kind], ms].slice(-KEPT);
}

export function noteLookStart(now: number): void {
  if (lastLookAt) noteTiming('gaps', now - lastLookAt);
  lastLookAt = now;
}

function meanAndMost(values: number[]): string {
  if (values.length === 0) return '-';
  const mean = values.reduce((sum, ms) => sum + ms) / values.length;
  return `${Math.round(mean)} / ${Math.max(...values)} ms`;
}

/** Fills the readouts of the Developer tools screen. */
export function drawDiag(): void {
  const { perSecond, rate, queued, refused } = gate.status();
  const { busy, waiting } = aiStats();
  const rows = {
    'diag-gap': meanAndMost(timings.gaps),
    'diag-list': meanAndMost(timings.list),
    'diag-find': meanAndMost(timings.find),
    'diag-gate': `${perSecond}/s (pace ${rate}/s) · ${queued} waiting`,
    'diag-refused': refused ? `${refused} (all resent)` : 'none',
    'diag-ai': `${busy} running · ${waiting} waiting`,
  };
  for (const [id, text] of Object.entries(rows)) setText($(id), text);
}
