/*
 * Keeps the service's status visible in three places: a value in the settings, a banner in the
 * status bar and a screen of its own. A timer runs fetchServiceStatus, which reads the page and
 * then updates the value and the banner, whichever screen is open. The status screen runs the same
 * read through refresh, redraws itself from statusPage and plans its next round for as long as it
 * stays open. Both paths share `reading`, so that their reads do not overlap.
 */
import { CLOUD_TROUBLE } from '../../ai/providers/cloud';
import { STATUS_BASE } from '../../ai/providers/hosts';
import { isCloud } from '../../ai/providers/providers';
import { onTap } from '../../chrome/kit/buttons';
import { type Tone, tag } from '../../chrome/kit/marks';
import { classes, fill } from '../../chrome/kit/page';
import { row } from '../../chrome/kit/rows';
import { setStatus } from '../../chrome/kit/states';
import { statusBar } from '../../chrome/notices/status-bar';
import { defineScreen, route } from '../../chrome/screens';
import { $, setHidden, setText } from '../../core/basics/dom';
import { sharedCfg } from '../../core/settings';
import { onTimer } from '../../core/timers';
import { openUrlOrCopy } from '../web-pages';
import { cloudOnFreshPage, readStatusPage, type StatusAnswer, statusPage } from './page';
import { headline, incidentWords, STATE_WORDS, serviceLine, settingsValue } from './words';

/**
 * Counted from the end of one read to the start of the next, so a slow answer stretches the
 * rhythm.
 */
const REFRESH_MS = 30_000;
const DOT_COLOURS = ['ok', 'slow', 'down', 'maint'];
/**
 * A state that is missing here gets the tone 'good' in serviceRow, as 'up' does.
 */
const PILL_TONES: Record<string, Tone> = { slow: 'caution', down: 'warm' };

/** One below the game's own check of the service, which says the same sooner. */
const BANNERS = new Map<string, [text: string, tone: string, priority: number]>([
  ['down', [CLOUD_TROUBLE.down, 'warn', 29]],
  ['maint', [CLOUD_TROUBLE.maint, 'info', 29]],
  ['slow', [CLOUD_TROUBLE.slow, 'info', 24]],
]);

const reading = { busy: false, refresh: undefined as ReturnType<typeof setTimeout> | undefined };

export function applyServiceStatus(): void {
  setText($('set-status-value'), settingsValue(statusPage.svcData));
  // With a provider that is not the cloud this is false, and a state such as 'ok' has no entry.
  // Both lead to the clear below, which also takes away a banner from an earlier call.
  const banner = isCloud(sharedCfg()) && BANNERS.get(cloudOnFreshPage());
  if (banner) statusBar.set('cloudsvc', ...banner);
  else statusBar.clear('cloudsvc');
}

/** Ends at once while another read is under way. */
async function fetchServiceStatus(): Promise<void> {
  if (reading.busy) return;
  reading.busy = true;
  await readStatusPage();
  reading.busy = false;
  applyServiceStatus();
}

function serviceRow({ name = '', state = '' }: StatusAnswer['comps'][number]): HTMLElement {
  const word = STATE_WORDS.get(state);
  return row({
    title: String(name),
    sub: serviceLine(String(name)),
    trail: [word && tag(word, PILL_TONES[state] ?? 'good')],
  });
}

/**
 * The heading goes with its card, so an empty section leaves no lone title behind.
 */
function drawSection(title: HTMLElement, card: HTMLElement, rows: HTMLElement[]): void {
  for (const part of [title, card]) setHidden(part, rows.length === 0);
  fill(card, rows);
}

function drawStatusScreen(): void {
  const { svcData: answer, svcFailed } = statusPage;
  const [title, line] = headline(answer, svcFailed, Date.now());
  setHidden($('st-overall'), answer?.overall === 'ok');
  $('st-dot').className = classes(
    'st-dot state-dot',
    DOT_COLOURS.find((name) => name === answer?.overall),
  );
  setText($('st-title'), title);
  setText($('st-sub'), line);
  drawSection($('st-services-sec'), $('st-list'), answer?.comps.map(serviceRow) ?? []);
  drawSection(
    $('st-problems-sec'),
    $('st-problems'),
    answer?.incidents.map((incident) => row(incidentWords(incident))) ?? [],
  );
}

async function refresh(): Promise<void> {
  // If the timer's read is under way, this returns at once and the drawing below shows the answer
  // held so far.
  await fetchServiceStatus();
  drawStatusScreen();
  // Opening the screen again while a round is pending would otherwise leave two chains of timers
  // running.
  clearTimeout(reading.refresh);
  if (route.screen === 'status') reading.refresh = setTimeout(refresh, REFRESH_MS);
}

function showStatusScreen(): void {
  setStatus($('st-note'), '');
  // Draws what is already held, so the screen has words while the new read runs.
  drawStatusScreen();
  void refresh();
}

export function installStatus(): void {
  defineScreen({ name: 'status', depth: 2, onShow: showStatusScreen });
  onTap($('st-open'), () => openUrlOrCopy(`${STATUS_BASE}/`, 'st-note'));
  onTimer('service status page', fetchServiceStatus);
}
