import { defaultClock } from '../chatkit/thread/rules/clock';
import { backPressed } from '../companion/back-button';
import { setNote } from '../core/dom';
import { door } from '../core/door';
import { REMOTE } from '../core/host-env';
import { clockRead, ownerChange, type Swap, saveLoaded } from '../core/lifecycle';
import { publish, services } from '../core/services';
import { onTimer } from '../core/timers';
import { view } from '../core/view';
import { bootHas, bootStep } from '../game/boot-steps';
import { bootRestart, installCover } from '../game/cover';
import { installLock, lockFill, lockPreview, lockStart } from '../screens/lock';
import { installAppearance } from '../screens/settings/appearance';
import { tourHooks } from '../screens/tour/hooks';
import { askConfirm, installConfirm } from './dialogs/confirm';
import { drawPicker, hidePicker, installPicker, openPicker } from './dialogs/picker';
import { installKeyboard } from './keyboard';
import { enterSends } from './keyboard/composer-size';
import { back, gates, goHome, nav } from './nav';
import { aiBlocks, noAiApply, profileBlocks } from './nav/set-up';
import { neighbours } from './neighbours';
import { render, route, type ScreenName } from './screens';
import { fillLockTop } from './sheet/clock-line';
import { installTheme } from './theme';
import { refreshWallGeometry } from './theme/wallpaper';

declare module '../core/services' {
  interface Services {
    HalcyraAskConfirm: typeof askConfirm;
    HalcyraEnterSends: typeof enterSends;
    // Only in the phone app
    HalcyraNav: typeof nav;
    HalcyraBackPressed: typeof backPressed;
    HalcyraOpenPicker: typeof openPicker;
    HalcyraPickerRedraw: typeof drawPicker;
    HalcyraPickerHide(): void;
    HalcyraPickerNote(text: string): void;
    HalcyraRefreshWallGeo: typeof refreshWallGeometry;
  }
}

function openTile({ dataset: { app } }: HTMLElement): void {
  if (app === 'you') neighbours.openProfile('player');
  else nav(app as ScreenName);
}

function wireControls(): void {
  for (const button of document.querySelectorAll('.back-btn')) button.addEventListener('click', back);
  for (const tile of document.querySelectorAll<HTMLElement>('.hub2-tile')) {
    tile.addEventListener('click', () => openTile(tile));
  }
  document.getElementById('game-x')?.addEventListener('click', () => neighbours.pressCorner());
}

async function raiseLock(swap: Swap): Promise<void> {
  if (swap.locked) swap.lockToken = await lockStart();
}

function returnToHub({ isSwap, locked }: Swap): void {
  if (!isSwap || route.screen === 'hub') return;
  route.profileTrail.length = 0;
  goHome(locked ? undefined : 'pop');
}

function handInSteps(): void {
  ownerChange.on('raise the lock', raiseLock);
  ownerChange.on('name the owner on the lock', ({ lockToken }) => lockToken && lockPreview(lockToken));
  ownerChange.on('return to the hub', returnToHub);
  ownerChange.on('fill the lock', ({ lockToken, to }) => {
    if (lockToken && !door.people.tooYoung(to)) lockFill(lockToken);
  });
  saveLoaded.on('restart the cover', bootRestart);
  saveLoaded.on('mark the save read', () => bootHas('save') && bootStep('done', 'save'));
  saveLoaded.on('redraw', render);
  clockRead.on('redraw the lock clock', () => view.lockShown && fillLockTop());
  onTimer('set-up fade', noAiApply);
  onTimer('lock clock', fillLockTop, () => view.lockShown);
}

function serveThePhoneApp(): void {
  defaultClock();
  publish('HalcyraNav', nav);
  publish('HalcyraBackPressed', backPressed);
  publish('HalcyraOpenPicker', openPicker);
  publish('HalcyraPickerRedraw', drawPicker);
  publish('HalcyraPickerHide', () => hidePicker());
  publish('HalcyraPickerNote', (text) => setNote('pk-note', text));
  publish('HalcyraRefreshWallGeo', refreshWallGeometry);
  void refreshWallGeometry();
  onTimer('wallpaper geometry', refreshWallGeometry);
}

/** Sets up the panel around the screens. */
export function installChrome(): void {
  installKeyboard();
  installConfirm();
  installPicker();
  installTheme();
  installAppearance();
  installLock();
  installCover();
  gates.join({ profileBlocks, aiBlocks });
  wireControls();
  handInSteps();
  publish('HalcyraAskConfirm', askConfirm);
  publish('HalcyraEnterSends', enterSends);
  if (REMOTE) serveThePhoneApp();
  services.HalcyraTour?.init?.(document, tourHooks);
}
