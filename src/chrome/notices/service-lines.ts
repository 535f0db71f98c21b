/** The status bar's lines about the maker's AI service, which the game finds out and tells the phone app. */
import { CLOUD_TROUBLE, limitText } from '../../ai/providers/cloud';
import { statusBar } from './status-bar';

const LIMIT_PRIORITY = 50;

const CLOUD_LINES = new Map<unknown, [text: string, tone: string, priority: number]>([
  ['maint', [CLOUD_TROUBLE.maint, 'info', 30]],
  ['down', [CLOUD_TROUBLE.down, 'warn', 30]],
  ['slow', [CLOUD_TROUBLE.slow, 'info', 25]],
]);

/** Any other state takes the line down. */
export function drawCloudLine(state: unknown): void {
  const line = CLOUD_LINES.get(state);
  if (line) statusBar.set('cloud', ...line);
  else statusBar.clear('cloud');
}

export const drawLimitLine = (secondsLeft: number | undefined): void =>
  statusBar.set('limit', limitText(secondsLeft), 'limit', LIMIT_PRIORITY);
