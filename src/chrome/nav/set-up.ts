import { isCloud, onWaitlist } from '../../ai/providers/providers';
import { el } from '../../core/basics/dom';
import { QB } from '../../core/build';
import { door } from '../../core/door';
import { sharedCfg } from '../../core/settings';
import { askConfirm, confirmShowing } from '../dialogs/confirm';
import { CONFIRM_MS } from '../dialogs/dialog';
import { type ScreenName, screens } from '../screens';
import { tour } from '../tour';
import { keepMoving, stopMoving, thereAndBack } from '../tween';
import { goHome, nav } from '.';
import { AI_ALERTS, type AiAlert, PROFILE_ALERT } from './set-up-alerts';

/** A screen change closes the Confirm at once, so whoever wants its fade seen waits this long. */
const AFTER_CONFIRM_MS = CONFIRM_MS + 30;
const PULSE_MS = 2600;
const GLOW_OUT_MS = 360;
const FADING_TILES = ['halcyra', 'list', 'people'];

const tile = (app: string) => document.querySelector(`.hub2-tile[data-app="${app}"]`);

export const aiReady = (): boolean => door.setUp.aiReady();

/** Nobody is asked for their name while the settings that hold it are still on their way. */
export const profileReady = (): boolean =>
  !door.setUp.settingsRead() || Boolean(sharedCfg().playerName?.trim());

const IS_READY = { profile: profileReady, ai: aiReady };

/** Whether the screen needs this and it is not set up. The tour shows every screen, whatever is missing. */
const lacks = (name: ScreenName, what: keyof typeof IS_READY): boolean =>
  Boolean(screens.get(name)?.needs?.includes(what)) && !tour.active() && !IS_READY[what]();

export const lacksAny = (name: ScreenName): boolean => lacks(name, 'profile') || lacks(name, 'ai');

/** True when the screen needs the player's name and there is none; the player has then been told. */
export function profileBlocks(name: ScreenName): boolean {
  const blocks = lacks(name, 'profile');
  if (blocks) needProfile();
  return blocks;
}

/** The same for a screen that needs an AI. */
export function aiBlocks(name: ScreenName): boolean {
  const blocks = lacks(name, 'ai');
  if (blocks) askChooseAi();
  return blocks;
}

export function needProfile(): void {
  if (confirmShowing()) return;
  const showYouTile = () => {
    goHome('pop');
    nudgeYou(true);
  };
  askConfirm({
    ...PROFILE_ALERT,
    tone: 'primary',
    single: true,
    onYes: () => setTimeout(showYouTile, AFTER_CONFIRM_MS),
  });
}

/** Each host has its own page for the choice of an AI. */
const aiChoice = (): ScreenName => (screens.has('provider') ? 'provider' : 'ai');

/** The phone's settings never name the provider, so there it is always the choice, whose page says the rest. */
function missingForAi(): AiAlert {
  if (!isCloud(sharedCfg())) return 'choice';
  if (QB) return 'key';
  return onWaitlist(sharedCfg()) ? 'seat' : 'link';
}

export function askChooseAi(): void {
  const { leadsTo, ...words } = AI_ALERTS[missingForAi()];
  askConfirm({ ...words, tone: 'primary', onYes: () => nav(leadsTo ?? aiChoice()) });
}

let youNudgeOn = false;

/** Points at the hub's You tile, for as long as the player has no name. Without `on` it only redraws. */
export function nudgeYou(on = youNudgeOn): void {
  youNudgeOn = on;
  const you = tile('you');
  if (!you) return;
  const pointing = on && !profileReady();
  const glow = you.querySelector<HTMLElement>('.nudge-glow:not(.out)');
  you.classList.toggle('nudge', pointing);
  if (pointing && !glow) {
    const added = you.appendChild(el('span', 'nudge-glow'));
    keepMoving(added, PULSE_MS, (style, k) => (style.opacity = String(thereAndBack(k))));
  }
  if (pointing || !glow) return;
  glow.classList.add('out');
  stopMoving(glow);
  setTimeout(() => glow.remove(), GLOW_OUT_MS);
}

let tilesMarked = false;

/** Fades the chat tiles while something is not set up. An unlinked phone has a fade of its own. */
export function noAiApply(): void {
  if (!tilesMarked) {
    const tiles = FADING_TILES.map(tile);
    for (const found of tiles) found?.classList.add('needs-ai');
    tilesMarked = tiles.some(Boolean);
  }
  const root = document.documentElement.classList;
  root.toggle('hc-noai', !(aiReady() && profileReady()) && !tour.active() && !root.contains('hc-unlinked'));
}
