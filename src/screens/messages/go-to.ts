import type { Target } from '../../chrome/frame';
import { goHome, nav, show } from '../../chrome/nav';
import { route, type ScreenName } from '../../chrome/screens';
import { SLIDE_MS } from '../../chrome/tween';
import { services } from '../../core/services';
import { openThread } from './open-thread';
import { scrollThreadTo } from './thread/thread';

const SCROLL_AFTER_SLIDE_MS = 120;
const SCROLL_AFTER_SHOW_MS = 200;

/** Scrolls to the target's message and pulses it, if its chat is still the one on screen. */
export function toMessage(target?: Target | null): void {
  if (!target?.msg) return;
  if (target.app !== 'dms') {
    if (route.screen === 'halcyra') services.HalcyraChat?.scrollToMsg?.(target.msg);
  } else if (route.screen === 'thread' && route.openId === String(target.id)) {
    scrollThreadTo(target.msg);
  }
}

function enter(screen: ScreenName, animate: boolean): void {
  if (animate) nav(screen);
  else {
    route.stack = ['hub'];
    show(screen);
  }
}

function enterThread(id: string, animate: boolean): void {
  if (!animate) route.stack = ['hub', 'list'];
  openThread(id, !animate);
}

/** Shows the target with the screens under it that Back would usually walk out through. */
export function goTo(target: Target, animate: boolean): void {
  if (!animate) goHome();
  if (target.app === 'hub') return;
  if (target.app === 'dms' && target.id) enterThread(String(target.id), animate);
  else enter(target.app === 'backup' ? 'backup' : 'halcyra', animate);
  if (!target.msg || target.app === 'backup') return;
  setTimeout(toMessage, animate ? SLIDE_MS + SCROLL_AFTER_SLIDE_MS : SCROLL_AFTER_SHOW_MS, target);
}

declare module '../../core/services' {
  interface Services {
    HalcyraToMessage: typeof toMessage;
  }
}
