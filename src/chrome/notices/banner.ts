import { $, setHidden, setText } from '../../core/basics/dom';
import { frame, type Target } from '../frame';
import { motion } from '../tween';
import { fitText } from './banner-fit';

const BANNER_MS = 5000;
const BANNER_ANIM_MS = 220;
const BANNER_TRAVEL_PX = 14;
const APPS_WITH_ICON = ['talk', 'dms', 'backup'];

interface BannerRequest {
  /** The conversation it is about. Another request with this key, while it is up, only changes its words. */
  key: string;
  app: string;
  title?: string;
  text?: string;
  /** Where a tap leads. */
  target?: Target | null;
}

const banner = {
  phase: 'hidden' as 'hidden' | 'up' | 'leaving',
  key: '',
  target: null as Target | null,
  hideTimer: undefined as ReturnType<typeof setTimeout> | undefined,
};
const drop = motion();

/** From the start of the drop to the end of the slide away. */
export const bannerShown = (): boolean => banner.phase !== 'hidden';

/** 0 is out of sight, 1 in place. */
function pose(presence: number): void {
  const { style } = $('banner');
  const inPlace = presence === 1;
  style.opacity = inPlace ? '' : String(presence);
  style.transform = inPlace ? '' : `translateY(${((presence - 1) * BANNER_TRAVEL_PX).toFixed(1)}px)`;
}

function fill({ app, title, text }: BannerRequest): void {
  const icon = APPS_WITH_ICON.includes(app) ? app : 'dms';
  $('bn-app').className = icon;
  $('bn-icon').setAttribute('src', `icons/app-${icon}.svg`);
  setText($('bn-title'), title ?? '');
  setText($('bn-text'), fitText(text));
}

/** Drops a banner for five seconds. It never refuses: the caller decides what deserves one. */
export function notify(request: BannerRequest): true {
  const isUpdate = banner.phase === 'up' && banner.key === request.key;
  banner.key = request.key;
  banner.target = request.target ?? null;
  fill(request);
  clearTimeout(banner.hideTimer);
  banner.hideTimer = setTimeout(() => hideBanner(), BANNER_MS);
  if (isUpdate) return true;
  banner.phase = 'up';
  setHidden($('banner'), false);
  frame.layout();
  drop.start(BANNER_ANIM_MS, pose);
  return true;
}

function remove(): void {
  banner.phase = 'hidden';
  banner.target = null;
  setHidden($('banner'), true);
  pose(1);
  frame.layout();
}

export function hideBanner(instant = false): void {
  if (!bannerShown()) return;
  clearTimeout(banner.hideTimer);
  drop.stop();
  banner.phase = 'leaving';
  if (instant) remove();
  else drop.start(BANNER_ANIM_MS, (progress) => pose(1 - progress), remove);
}

function onTap(): void {
  const { target } = banner;
  // A double click opens once: a second press of the game's phone button would put the phone away again.
  banner.target = null;
  if (banner.phase === 'up') hideBanner();
  if (target) frame.openFrom(target);
}

export function installBanner(): void {
  $('banner').addEventListener('click', onTap);
}
