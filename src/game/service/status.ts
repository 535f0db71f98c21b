import { limit, onLimit } from '../../ai/failures/limits';
import { limitText } from '../../ai/providers/cloud';
import { listModels } from '../../ai/setup/models';
import { statusBar } from '../../chrome/notices/status-bar';
import { log } from '../../core/log';
import { sharedCfg } from '../../core/settings';
import { onTimer } from '../../core/timers';

const STATUS_SLOW_MS = 4000;
const LIMIT_PRIORITY = 50;

/** Empty while the maker's service is not watched. */
type CloudState = '' | 'up' | 'slow' | 'down';

const LINES: Partial<Record<CloudState, [text: string, tone: string, priority: number]>> = {
  down: ['Nimbla AI is not answering right now', 'warn', 30],
  slow: ['Nimbla AI is slow right now', 'info', 25],
};

const cloudStatus = { state: '' as CloudState, checking: false };

export const cloudState = (): CloudState => cloudStatus.state;

/** A service that refuses the key has answered, and the chat itself says what is wrong. */
export function stateOf({ ok, status }: { ok: boolean; status?: number }, ms: number): CloudState {
  if (ok) return ms > STATUS_SLOW_MS ? 'slow' : 'up';
  return !status || status >= 500 ? 'down' : 'up';
}

function takeState(state: CloudState): void {
  cloudStatus.state = sharedCfg().provider === 'cloud' ? state : '';
  const line = LINES[cloudStatus.state];
  if (line) statusBar.set('cloud', ...line);
  else statusBar.clear('cloud');
}

/** Asks for the model list, which costs the player nothing. */
async function checkCloud(): Promise<void> {
  const cfg = sharedCfg();
  if (cfg.provider !== 'cloud') return takeState('');
  if (cloudStatus.checking || !cfg.key) return;
  cloudStatus.checking = true;
  const askedAt = Date.now();
  const list = await listModels(cfg);
  cloudStatus.checking = false;
  const ms = Date.now() - askedAt;
  const state = stateOf(list, ms);
  if (state !== cloudStatus.state)
    log.info('cloud', `Nimbla AI status: ${state}`, { status: list.status ?? 0, ms });
  takeState(state);
}

function drawLimitBanner(): void {
  statusBar.set('limit', limitText(limit()?.secs), 'limit', LIMIT_PRIORITY);
}

/** The status banner's lines about the maker's AI service. The phone app is told both by the game. */
export function installServiceStatus(): void {
  onLimit(drawLimitBanner);
  onTimer('message limit banner', drawLimitBanner);
  onTimer('service check', checkCloud);
}
