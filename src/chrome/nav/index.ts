import { closeMenu } from '../../chatkit/thread/menu/menu';
import { settleAll } from '../../chatkit/thread/scroll/scroller';
import { guarded } from '../../core/async';
import { setHidden } from '../../core/basics/dom';
import { dismissDialogs } from '../dialogs/dialog';
import { frame } from '../frame';
import { fitAll } from '../growing-fields';
import { boxGuard, releaseField } from '../keyboard';
import { dotSections } from '../kit/sections';
import { depthOf, render, route, type ScreenName, screens, sectionOf } from '../screens';
import { applyTheme } from '../theme';
import { tour } from '../tour';
import { editableRows, serviceKey, setUpChecks } from './ports';
import { type Slide, settle, slide } from './slide';
import { welcomeAfter } from './welcome';

const WELCOME_AFTER_HUB_MS = 700;
const TRAIL_MAX = 20;

interface Move {
  from: ScreenName;
  to: ScreenName;
  /** False when the screen that shows is shown again. */
  changed: boolean;
  anim?: Slide;
}

function onSection(name: ScreenName, work: (section: HTMLElement) => void): void {
  const section = sectionOf(name);
  if (section) work(section);
}

function clearTheStage({ to }: Move): void {
  closeMenu();
  onSection(to, dotSections);
  dismissDialogs();
  settle();
}

function takeTheScreen({ to }: Move): void {
  route.screen = to;
  // A card that was opened from a conversation keeps it, so that Back returns there.
  if (to !== 'thread' && to !== 'profile') route.openId = null;
}

function bringIn({ from, to, changed, anim }: Move): void {
  const [leaving, coming] = [sectionOf(from), sectionOf(to)];
  if (!coming) return;
  const slides = anim && changed && leaving;
  if (slides) setHidden(coming, false);
  else settle();
  fitAll(coming);
  settleAll();
  if (slides) slide(anim, leaving, coming);
}

/** What showing a screen does once the set-up checks have let it through. Every screen relies on this order. */
const SHOW_STEPS: Record<string, (move: Move) => unknown> = {
  'save the open edits': ({ from }) => onSection(from, editableRows.commitEdits),
  'let the keyboard go': ({ changed }) => changed && releaseField(),
  'check the service key': ({ to }) => serviceKey.keyWatch(to),
  'warn the old screen': ({ from, to, changed }) => changed && screens.get(from)?.onLeave?.(to),
  'warn the new screen': ({ from, to, changed }) => changed && screens.get(to)?.onEnter?.(from),
  'clear the stage': clearTheStage,
  'leave the old screen': ({ from, to, changed }) => changed && screens.get(from)?.onLeft?.(to),
  'take the screen': takeTheScreen,
  'draw it': ({ from, to }) => screens.get(to)?.onShow?.(from),
  'ask for the welcome': ({ to }) => to === 'hub' && welcomeAfter(WELCOME_AFTER_HUB_MS),
  'apply the theme': applyTheme,
  'guard the boxes': ({ to }) => boxGuard(to),
  'open its sheets': ({ to }) => screens.get(to)?.onShown?.(),
  redraw: render,
  // A screen that found nothing to show has moved on by now, and its successor is in already.
  'bring it in': (move) => route.screen === move.to && bringIn(move),
};

/** Makes `to` the current screen and leaves the back stack alone. A screen that nobody defined never opens. */
export function show(to: ScreenName, anim?: Slide): void {
  const move: Move = { from: route.screen, to, changed: to !== route.screen, anim };
  if (!screens.has(to) || (move.changed && (setUpChecks.profileBlocks(to) || setUpChecks.aiBlocks(to))))
    return;
  for (const [name, step] of Object.entries(SHOW_STEPS)) guarded('nav', name, () => step(move));
}

const leaveAsk = (go: () => void): boolean => screens.get(route.screen)?.leaveAsk?.(go) ?? false;

function forward(name: ScreenName): void {
  if (!screens.has(name) || setUpChecks.profileBlocks(name)) return;
  if (name === route.screen || leaveAsk(() => forward(name)) || setUpChecks.aiBlocks(name)) return;
  route.stack.push(route.screen);
  show(name, 'push');
}

/** Goes forward. "you" is the player's own card. */
export function nav(target: ScreenName | 'you'): void {
  if (target === 'you') navToCard('player');
  else forward(target);
}

export function redrawCard(): void {
  screens.get('profile')?.onShow?.('profile');
}

/** Open rows are saved first, or they would land on the next person. */
function takeCard(id: string | null): void {
  onSection('profile', editableRows.commitEdits);
  route.profileId = id;
}

/** From another card it is drawn in place, and Back returns to that card. */
export function navToCard(id: string): void {
  const left = route.profileId;
  if (route.screen !== 'profile') {
    route.profileTrail = [];
    route.profileId = id;
    forward('profile');
  } else if (id !== left) {
    if (left) route.profileTrail = [...route.profileTrail, left].slice(-TRAIL_MAX);
    takeCard(id);
    redrawCard();
  }
}

function backToPreviousCard(): void {
  takeCard(route.profileTrail.pop() ?? null);
  redrawCard();
  render();
}

/** What Back can't show: the screen that shows already, a chat that is gone, and what has lost its AI or its player. */
const isPassedOver = (name: ScreenName): boolean =>
  name === route.screen || (name === 'thread' && route.openId === null) || setUpChecks.lacksAny(name);

function popScreen(): ScreenName {
  let below = route.stack.pop();
  while (below && isPassedOver(below)) below = route.stack.pop();
  return below ?? 'hub';
}

export function back(): void {
  if (tour.back()) return;
  if (route.screen === 'hub' || route.stack.length === 0) frame.backOut();
  else if (route.screen === 'profile' && route.profileTrail.length > 0) backToPreviousCard();
  else if (!leaveAsk(back)) show(popScreen(), 'pop');
}

/** The hub, with nothing left to go back to. */
export function goHome(anim?: Slide): void {
  route.stack.length = 0;
  show('hub', anim);
}

/** The tour's jump, with the stack rebuilt as Back would find it. */
export function tourGo(name: ScreenName): void {
  const otherCard = name === 'profile' && route.profileId !== 'player';
  if (!screens.has(name) || (name === route.screen && !otherCard)) return;
  if (name === 'profile') takeCard('player');
  const wayDown: ScreenName[] = ['hub', 'settings'];
  route.stack = wayDown.slice(0, depthOf(name));
  show(name, depthOf(name) < depthOf(route.screen) ? 'pop' : 'push');
}
