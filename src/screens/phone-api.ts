import { frame } from '../chrome/frame';
import { nav } from '../chrome/nav';
import { aiReady, needProfile } from '../chrome/nav/set-up';
import { notify } from '../chrome/notices/banner';
import { render, route, type ScreenName } from '../chrome/screens';
import { applyTheme } from '../chrome/theme';
import { devOn } from '../core/build';
import { session } from '../core/session';
import { view } from '../core/view';
import { setPortrait } from '../world/portraits/avatar';
import { portraitSources } from '../world/portraits/sources';
import { openProfile } from './open-profile';

/** The members of `HalcyraPhone` that both hosts have. */
export const screensApi = {
  aiReady,
  setPortrait: (image: HTMLImageElement, id: string) => setPortrait(image, id, portraitSources(id)),
  open: nav,
  openProfile: () => void (session.ownerId && openProfile(session.ownerId)),
  openYou: () => openProfile('player'),
  needProfile,
  isVisible: (name: ScreenName): boolean => view.panelOpen && route.screen === name,
  refreshHub: () => void (route.screen === 'hub' && render()),
  notify,
  openFrom: (...target: Parameters<typeof frame.openFrom>) => frame.openFrom(...target),
  viewing: () => ({ screen: route.screen, open: route.openId }),
  owner: () => session.ownerId,
  dev: devOn,
  ownerName: () => session.ownerName,
  /** The phone app has changed something, which may be the theme. */
  redraw(): void {
    applyTheme();
    render();
  },
};

/** The members that only one host has. That host adds their types with `declare module`. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the hosts
export interface HostApi {}

declare module '../core/services' {
  interface Services {
    HalcyraPhone: typeof screensApi & Partial<HostApi>;
  }
}
