/** The status bar's lines about the maker's AI service, as the game reports them with each snapshot. */
import { drawCloudLine, drawLimitLine } from '../../chrome/notices/service-lines';
import { statusBar } from '../../chrome/notices/status-bar';
import type { ServiceStatus } from '../link/protocol/snapshot';

type Timer = ReturnType<typeof setTimeout>;

const COUNTDOWN_MS = 30_000;
const KEY_LINES = ['key', 'keyold', 'seat', 'nokey'];
const KEY_LINE_MAX = 200;
const LINGER_MS = 100;
const PRIORITY = { key: 28, strikes: 31 };
const ACCESS_OFF = 'Your access to Nimbla AI has been turned off. See Settings > Patreon.';

const limit = { resetsAt: 0, countdown: undefined as Timer | undefined };
/** By line id, the timer that takes a passing line down. */
const takeDowns = new Map<string, Timer>();

function drawLimit(): void {
  const seconds = Math.round((limit.resetsAt - Date.now()) / 1000);
  drawLimitLine(seconds > 0 ? seconds : undefined);
  // Snapshots call this too, so ??= keeps a single interval running. Less than half a second left
  // rounds to 0 and ends it.
  if (seconds > 0) limit.countdown ??= setInterval(drawLimit, COUNTDOWN_MS);
  else {
    clearInterval(limit.countdown);
    Object.assign(limit, { resetsAt: 0, countdown: undefined });
  }
}

function drawKeyLines(lines: NonNullable<ServiceStatus['keyBanner']>): void {
  const listed = lines.filter(({ id, text }) => id && text);
  for (const { id, text, tone, pri, ms = 0 } of listed) {
    statusBar.set(
      id,
      String(text).slice(0, KEY_LINE_MAX),
      tone === 'warn' ? tone : 'info',
      pri || PRIORITY.key,
    );
    // The line's earlier timer goes first, or it would take down the text just set. A repeat
    // without ms then stays up.
    clearTimeout(takeDowns.get(id));
    if (ms > 0) takeDowns.set(id, setTimeout(statusBar.clear, Number(ms) + LINGER_MS, id));
  }
  // Only these ids are cleared when a snapshot leaves them out; a line with another id stays until
  // its own timer, if it has one.
  for (const id of KEY_LINES) if (!listed.some((line) => line.id === id)) statusBar.clear(id);
}

export function drawServiceLines({
  limit: seconds = 0,
  keyBanner = [],
  strikesOff,
  cloud,
}: ServiceStatus = {}): void {
  // Kept as a moment in time, so each redraw can work out what is left. A snapshot without a limit
  // gives 0, which stops the countdown at once.
  limit.resetsAt = seconds > 0 ? Date.now() + seconds * 1000 : 0;
  drawLimit();
  drawKeyLines(keyBanner);
  statusBar.set('strikes', strikesOff ? ACCESS_OFF : '', 'warn', PRIORITY.strikes);
  drawCloudLine(cloud);
}
