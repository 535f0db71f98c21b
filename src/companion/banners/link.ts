/** The status bar's lines about the link, and about the maker's planned maintenance. */
import { statusBar } from '../../chrome/notices/status-bar';
import { msSince } from '../../core/basics/numbers';
import { onTimer } from '../../core/timers';
import { askStatusPage } from '../../screens/status/page';
import { link } from '../link';
import type { LinkStatus } from '../link/status';
import { onCount, waitingCount, waitingElsewhere } from '../outbox/queue';
import { isUp, linkLine } from './link-words';

/** A reconnect that is quicker than this shows nothing. */
const OFFLINE_MS = 900;
const CHECK_GAP_MS = 60_000;
const PRIORITY = { link: 20, voice: 18 };

const maintenance = { link: false, voice: false, checkedAt: -Infinity };
const outage = { timer: undefined as ReturnType<typeof setTimeout> | undefined };

export const gameUp = (): boolean => isUp(link.status());

function drawLinkLine(): void {
  const status = link.status();
  // The game is not there to say how the AI service is.
  if (!status.pairing && !isUp(status)) statusBar.clear('cloud');
  // With the game there, a text for the played Zoi is on its way.
  const waiting = isUp(status) ? waitingElsewhere() : waitingCount();
  statusBar.set('link', linkLine(status, waiting, maintenance.link), 'info', PRIORITY.link);
}

async function checkMaintenance(): Promise<void> {
  maintenance.checkedAt = Date.now();
  const page = await askStatusPage();
  if (!page) return;
  const isDown = (part: string) => page.comps.some(({ id, state }) => id === part && state === 'maint');
  const now = { link: isDown('link'), voice: isDown('voice') };
  const changed = now.link !== maintenance.link || now.voice !== maintenance.voice;
  Object.assign(maintenance, now);
  statusBar.set(
    'voicemaint',
    now.voice ? 'Voice calls are down for maintenance' : '',
    'info',
    PRIORITY.voice,
  );
  if (changed && !gameUp()) drawLinkLine();
}

function settle(): void {
  clearTimeout(outage.timer);
  outage.timer = undefined;
  drawLinkLine();
}

function onStatus(status: LinkStatus): void {
  if (!status.relay && msSince(maintenance.checkedAt) >= CHECK_GAP_MS) void checkMaintenance();
  if (isUp(status)) settle();
  else outage.timer ??= setTimeout(settle, OFFLINE_MS);
}

export function installLinkBanner(): void {
  onTimer('first maintenance check', checkMaintenance);
  onTimer('maintenance check', checkMaintenance, () => !document.hidden);
}

export function startLinkBanner(): void {
  onCount(drawLinkLine);
  link.onStatus(onStatus);
}
