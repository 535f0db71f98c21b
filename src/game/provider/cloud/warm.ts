/** A model that has been idle takes minutes to load, so one tiny request wakes it before the first real text. */
import { hintsOf } from '../../../ai/failures/failure';
import { host, isCloud } from '../../../ai/providers/providers';
import { chat } from '../../../ai/queue';
import { setStatus } from '../../../chrome/kit/states';
import { $ } from '../../../core/basics/dom';
import { msSince } from '../../../core/basics/numbers';
import { errorText } from '../../../core/basics/text';
import { devOn } from '../../../core/build';
import { toast } from '../../../core/command';
import { log } from '../../../core/log';
import { sharedCfg } from '../../../core/settings';
import { inSeconds } from '../../../screens/provider/words';

const CLOUD_WARM_GAP_MS = 600_000;
const CLOUD_TYPING_GAP_MS = 240_000;
const START_LOOK_MS = 3000;
const START_LOOKS = 21;
const TOAST_S = 5;
const GATEWAY_TIMEOUT = 524;

/** A switch of provider or model is no reason: a warm-up is a real request, and quick switching added them up. */
const REASONS = new Map([
  ['load', { gapMs: CLOUD_WARM_GAP_MS, quiet: false }],
  ['start', { gapMs: CLOUD_WARM_GAP_MS, quiet: true }],
  ['typing', { gapMs: CLOUD_TYPING_GAP_MS, quiet: true }],
  ['manual', { gapMs: 0, quiet: false }],
]);

const warmth = { cloudWarmAt: 0, cloudWarming: false };

function cloudToast(words: string): void {
  setStatus($('cloud-status'), `Nimbla AI: ${words}`);
  if (devOn()) toast(`Nimbla AI: ${words}`, TOAST_S);
}

async function wake(why: string, say: (words: string) => void): Promise<void> {
  const cfg = sharedCfg();
  const sentAt = Date.now();
  Object.assign(warmth, { cloudWarmAt: sentAt, cloudWarming: true });
  say(`warming up ${cfg.model}...`);
  log.info('cloud', 'warm-up sent', { why, host: host(cfg.url), model: cfg.model });
  try {
    await chat(cfg, [{ role: 'user', content: 'hi' }], { tag: 'cloud', maxTokens: 1 });
    const ms = Date.now() - sentAt;
    log.info('cloud', 'warm-up ok', { ms, why });
    say(`ready (${inSeconds(ms)} s).`);
  } catch (failure) {
    const [ms, error] = [Date.now() - sentAt, errorText(failure) || 'error'];
    const advice = hintsOf(failure).status === GATEWAY_TIMEOUT ? ' The model may still be loading.' : '';
    log.warn('cloud', 'warm-up failed', { ms, error, why });
    say(`warm-up failed after ${Math.round(ms / 1000)} s (${error}).${advice}`);
  } finally {
    warmth.cloudWarming = false;
  }
}

export function warmCloud(why: string): void {
  const cfg = sharedCfg();
  const reason = REASONS.get(why);
  // A hosted model has nothing to wake, and each request to it is charged.
  if (!reason || !isCloud(cfg) || warmth.cloudWarming || /altavo/i.test(cfg.model ?? '')) return;
  if (!cfg.key) {
    if (why === 'manual') cloudToast('add a key first.');
  } else if (msSince(warmth.cloudWarmAt) >= reason.gapMs) {
    void wake(why, reason.quiet ? () => {} : cloudToast);
  }
}

/** A reload of the mod has no save load, and the settings may come late: it looks for a minute. */
export function warmAtStart(looksLeft = START_LOOKS): void {
  if (isCloud(sharedCfg()) && sharedCfg().key) warmCloud('start');
  else if (looksLeft > 1) setTimeout(warmAtStart, START_LOOK_MS, looksLeft - 1);
}
