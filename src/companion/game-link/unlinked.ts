/** Until the phone is linked, what needs the game shows faded, and a tap on it says why. */
import { askConfirm } from '../../chrome/dialogs/confirm';
import { nav } from '../../chrome/nav';
import { noAiApply } from '../../chrome/nav/set-up';
import { tour } from '../../chrome/tour';
import { $ } from '../../core/basics/dom';
import { onTimer } from '../../core/timers';
import { link } from '../link';

/**
 * The data-app values of the hub tiles that need the game.
 */
const NEED_TILES = ['halcyra', 'list', 'people', 'you'];
/**
 * Compared with the visible titles of the settings rows, so a row whose title changes has to
 * change here too.
 */
const NEED_ROWS = [
  'Patreon',
  'AI text provider',
  'Voice provider',
  'Conversations',
  'Autonomy',
  'Memory',
  'Clear data',
];

const root = () => document.documentElement.classList;

/**
 * Runs once, at installation; parts added to the page later are not marked. The class alone
 * changes nothing in catchTap, which also wants hc-unlinked on the root.
 */
function markParts(): void {
  const tiles = NEED_TILES.map((app) => `.hub2-tile[data-app="${app}"]`);
  const onHub = $('scr-hub').querySelectorAll([...tiles, '.hub3-today-wrap'].join());
  const rows = [...$('scr-settings').querySelectorAll('.set-row')].filter((row) =>
    NEED_ROWS.includes(row.querySelector('.set-title')?.textContent?.trim() ?? ''),
  );
  for (const part of [...onHub, ...rows]) part.classList.add('needs-game');
}

function fade(): void {
  // During the tour nothing is faded, even on a phone without a link.
  const unlinked = link.status().pairing && !tour.active();
  // Called on every status and timer tick, so it stops here unless the state has turned.
  if (unlinked === root().contains('hc-unlinked')) return;
  root().toggle('hc-unlinked', unlinked);
  // The set-up fade gives way to this one, so that no tile is faded twice.
  if (unlinked) noAiApply();
}

function catchTap(event: Event): void {
  const onFadedPart = event.target instanceof Element && event.target.closest('.needs-game');
  if (!onFadedPart || !root().contains('hc-unlinked')) return;
  event.preventDefault();
  // Keeps the tap from the part's own handlers, which would otherwise open it behind the question.
  event.stopImmediatePropagation();
  askConfirm({
    title: 'Link your game first',
    msg: 'This part of Nimbla needs your game. Tap Open Game link for a code, then type it into the game on your PC, under Settings > Phone app in Nimbla.',
    yes: 'Open Game link',
    tone: 'primary',
    onYes: () => nav('gamelink'),
  });
}

export function installUnlinkedFade(): void {
  markParts();
  // Listens in the capture phase, so the tap is seen before it reaches the tile or row.
  document.addEventListener('click', catchTap, true);
  link.onStatus(fade);
  // The tour can begin or end without a new link status, so the fade is also checked on a timer.
  onTimer('unlinked fade', fade);
}
