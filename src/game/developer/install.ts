/*
 * Connects the developer tools to the running program. The developer screen gets the game's rows
 * and a drawing function to run when shown, and two timers poll for test scripts and for commands.
 * Inside the game it also publishes a set of screen controls as `__hc` for the scripts, and sends
 * uncaught page errors to the log.
 */
import { askConfirm, hideConfirm } from '../../chrome/dialogs/confirm';
import { hidePicker } from '../../chrome/dialogs/picker';
import { back, nav } from '../../chrome/nav';
import { render, route } from '../../chrome/screens';
import { $ } from '../../core/basics/dom';
import { brief, errorText } from '../../core/basics/text';
import { devOn } from '../../core/build';
import { callAny } from '../../core/command';
import { door } from '../../core/door';
import { IN_GAME } from '../../core/host-env';
import { log } from '../../core/log';
import { publish } from '../../core/services';
import { session } from '../../core/session';
import { sharedCfg } from '../../core/settings';
import { onTimer } from '../../core/timers';
import { view } from '../../core/view';
import { installDeveloperTools } from '../../screens/developer/install';
import { openThread } from '../../screens/messages/open-thread';
import { drawDiag } from '../gamephone/diagnostics/readouts';
import { closePanel, openPanel } from '../gamephone/view/panel';
import { tooYoung } from '../town/world';
import { devLine } from './line';
import { gameRows } from './rows';
import { benchPoll } from './test-bench';

/**
 * Adds the entry to the shared `Services` type, so that `publish` below accepts the name and
 * checks its value.
 */
declare module '../../core/services' {
  interface Services {
    /** What a script of the test bench may do to the screens. */
    __hc: ReturnType<typeof scriptHooks>;
  }
}

const scriptHooks = () => ({
  nav,
  back,
  openThread,
  $,
  sharedCfg,
  Host: door,
  call: callAny,
  askConfirm,
  hideConfirm,
  hidePicker,
  render,
  // These are functions because the values change: a script gets the screen of the moment it asks,
  // not of the moment of publishing.
  screen: () => route.screen,
  ownerId: () => session.ownerId,
  tooYoung,
  devOn,
  openPanel,
  closePanel,
  panelOpen: () => view.panelOpen,
});

function logPageErrors(): void {
  addEventListener('error', ({ message, filename = '', lineno }) =>
    log.error('js', `page error: ${message}`, { at: `${filename.split('/').pop()}:${lineno}` }),
  );
  addEventListener('unhandledrejection', ({ reason }) =>
    log.error('js', `unhandled rejection: ${brief(errorText(reason), 200)}`),
  );
}

/** Only for a developer copy. The bench and the command line run whatever the device's switch says. */
export function installDeveloper(): void {
  installDeveloperTools({ rows: gameRows, onShow: drawDiag });
  onTimer('test bench', benchPoll);
  onTimer('command line', devLine);
  // The timers above run outside the game too, but the script controls and the error log are set
  // up only in it.
  if (!IN_GAME) return;
  publish('__hc', scriptHooks());
  logPageErrors();
}
