import { askConfirm } from '../../chrome/dialogs/confirm';
import { releaseField } from '../../chrome/keyboard';
import { tourGo } from '../../chrome/nav';
import { neighbours } from '../../chrome/neighbours';
import { route } from '../../chrome/screens';
import { tween } from '../../chrome/tween';
import { isHidden } from '../../core/dom';
import { door } from '../../core/door';
import { REMOTE } from '../../core/host-env';
import { sharedCfg } from '../../core/settings';
import { view } from '../../core/view';

const FINISHED = {
  title: 'Tutorial finished',
  msg: 'You can replay it any time from Settings > Replay tutorial.',
};
const SKIPPED = { title: 'Tutorial skipped', msg: 'You can start it again from Settings > Replay tutorial.' };

function isUp(id: string): boolean {
  const layer = document.getElementById(id);
  return layer !== null && !isHidden(layer);
}

const seen = (): boolean => sharedCfg().tourSeen === true;

/** What the guided tour may see and do of the screens. */
export const tourHooks = {
  where: REMOTE ? 'phone' : 'game',
  tween,
  screen: () => route.screen,
  go: tourGo,
  release: releaseField,
  modeClick(group: string, which: string): boolean {
    if (REMOTE || group !== 'ai') return false;
    neighbours.useProvider(which === 'own' ? 'own' : 'cloud');
    return true;
  },
  modeSet: (group: string, mode: string) => REMOTE && group === 'pv' && neighbours.previewProvider(mode),
  online: () => neighbours.gameOnline(),
  ready: () => (REMOTE || view.panelOpen) && !view.lockShown && !isUp('young'),
  busy(): boolean {
    try {
      return isUp('ring') || neighbours.inCall();
    } catch {
      return false;
    }
  },
  seen,
  markSeen(): void {
    if (!seen()) door.cfg.update({ tourSeen: true });
  },
  hasHistory: () => door.chat.historyLength() > 0 || door.threads.list().length > 0,
  finish(quick?: boolean): void {
    if (!quick) tourGo('hub');
  },
  said(how: string): void {
    askConfirm({ ...(how === 'done' ? FINISHED : SKIPPED), yes: 'OK', tone: 'primary', single: true });
  },
};
