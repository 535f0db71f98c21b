import { log } from '../../../core/log';
import { view } from '../../../core/view';
import { alone, game } from '../state';
import { clickWidget, findWidgets } from './game-ui';
import { schedulePoll } from './poll';

const CLOSE_BUTTON_PATH = '/WBP_Mobile/WBP_Common_CloseButton/BW_Button';

/** The phone slides away, and leaves the window list some time later. */
export function pressClose(press: number): void {
  Object.assign(alone, { state: 'closing', pressAt: Date.now(), presses: press });
  clickWidget(`${game.win}${CLOSE_BUTTON_PATH}`);
}

/** Puts the game's phone away under the opening panel, whose own body hides its exit. */
export function goAlone(): void {
  const { win, rect, xRect } = game;
  if (!view.panelOpen || alone.state || !win || !rect) return;
  Object.assign(alone, { rect, xRect: xRect ?? rect, since: Date.now() });
  log.debug('phone', 'putting the game phone away under Nimbla');
  pressClose(1);
  schedulePoll();
}

/** Takes the game's phone out as a player would. The same button puts a phone that is out away. */
export async function pressHudPhone(): Promise<void> {
  const [button] = await findWidgets({ name: 'BW_Button_SmartPhone', limit: 1 });
  if (button?.ref) clickWidget(button.ref);
  else log.warn('phone', 'could not take the game phone back out', { error: 'no HUD phone button' });
}
