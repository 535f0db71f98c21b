import { host as hostOf, isCloud, isLocalHost, isNimblaAi, onWaitlist } from '../../ai/providers/providers';
import { QB } from '../../core/build';
import { el } from '../../core/dom';
import { REMOTE } from '../../core/host-env';
import { services } from '../../core/services';
import { sharedCfg } from '../../core/settings';
import type { Settings } from '../../core/settings-record';
import { askConfirm, confirmShowing } from '../dialogs/confirm';
import { CONFIRM_MS } from '../dialogs/dialog';
import { neighbours } from '../neighbours';
import { type ScreenName, screens } from '../screens';
import { tourOn } from '../tour-state';
import { goHome, nav } from '.';
import { AI_ALERTS, type AiAlert, PROFILE_ALERT } from './set-up-alerts';

/** A screen change closes the Confirm at once, so whoever wants its fade seen waits this long. */
const AFTER_CONFIRM_MS = CONFIRM_MS + 30;
const GLOW_OUT_MS = 360;
const FADING_TILES = ['halcyra', 'list', 'people'];

const tile = (app: string) => document.querySelector(`.hub2-tile[data-app="${app}"]`);

/** A model on the player's own machine needs neither a key nor a name. */
function canAsk(settings: Readonly<Settings>): boolean {
  const url = settings.url?.trim() ?? '';
  if (isNimblaAi({ ...settings, url })) return Boolean(settings.cloud?.key || settings.key);
  if (!url) return false;
  return isLocalHost(hostOf(url)) || Boolean(settings.key?.trim() && settings.model?.trim());
}

export function aiReady(): boolean {
  if (REMOTE) return neighbours.replicaAiReady() !== false;
  // Nobody is sent to pick or link again while the saved keys are on their way back.
  return Boolean(services.HalcyraChat?.keysPending?.()) || canAsk(sharedCfg());
}

export const profileReady = (): boolean => Boolean(sharedCfg().playerName?.trim());

/** The tour shows every screen, whatever is missing. */
const needs = (name: ScreenName, what: 'profile' | 'ai'): boolean =>
  Boolean(screens.get(name)?.needs?.includes(what)) && !tourOn();

/** True when the screen needs the player's name and there is none; the player has then been told. */
export function profileBlocks(name: ScreenName): boolean {
  const blocks = needs(name, 'profile') && !profileReady();
  if (blocks) needProfile();
  return blocks;
}

/** The same for a screen that needs an AI. */
export function aiBlocks(name: ScreenName): boolean {
  const blocks = needs(name, 'ai') && !aiReady();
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

/** Where this build lacks the screen, the AI provider's stands in: Yes must lead somewhere. */
function openAiChoice(screen: ScreenName = REMOTE ? 'provider' : 'ai'): void {
  nav(screens.has(screen) ? screen : 'ai');
}

function missingForAi(): AiAlert {
  if (!isCloud(sharedCfg())) return 'choice';
  if (QB) return 'key';
  return onWaitlist(sharedCfg()) ? 'seat' : 'link';
}

export function askChooseAi(): void {
  const { leadsTo, ...words } = AI_ALERTS[missingForAi()];
  askConfirm({ ...words, tone: 'primary', onYes: () => openAiChoice(leadsTo) });
}

let youNudgeOn = false;

/** Points at the hub's You tile, for as long as the player has no name. Without `on` it only redraws. */
export function nudgeYou(on = youNudgeOn): void {
  youNudgeOn = on;
  const you = tile('you');
  if (!you) return;
  const pointing = on && !profileReady();
  const glow = you.querySelector('.nudge-glow:not(.out)');
  you.classList.toggle('nudge', pointing);
  if (pointing && !glow) you.append(el('span', 'nudge-glow'));
  if (pointing || !glow) return;
  glow.classList.add('out');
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
  root.toggle('hc-noai', !(aiReady() && profileReady()) && !tourOn() && !root.contains('hc-unlinked'));
}
