import { publishNet, publishPace } from '../ai';
import { installStatusBar } from '../chrome/notices/status-bar';
import { gate, startGate } from '../core/gate';
import { log } from '../core/log';
import { startLog } from '../core/log/start';
import { publish } from '../core/services';

declare module '../core/services' {
  interface Services {
    HalcyraLog: typeof log;
  }
}

// The first thing either host loads: the brain's modules use all of these while they start.
startGate();
publish('HalcyraLog', log);
publishNet();
publish('HalcyraGate', gate);
publishPace();
installStatusBar();
startLog();
