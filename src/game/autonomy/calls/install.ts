import { render } from '../../../chrome/screens';
import { ownerChange, saveLoaded } from '../../../core/lifecycle';
import { isOn } from '../../../core/records/settings-record';
import { sharedCfg } from '../../../core/settings';
import { onTimer } from '../../../core/timers';
import { syncAutonomy } from '../../../screens/settings/options/autonomy';
import { callAutonomy } from '../../../screens/settings/options/switches';
import { missedOnSwap, stopRinging } from '../../social/rings/ring';
import { callAutoTick, dropRoll } from './roll';

/** A ring that ends this way leaves no note. */
function resetCallAutonomy(): void {
  dropRoll();
  stopRinging();
}

/** The phone app has changed a setting. */
export function callSettingsChanged(): void {
  if (!isOn(sharedCfg(), 'zoiCalls')) {
    resetCallAutonomy();
    render();
  }
  syncAutonomy();
}

export function installCalls(): void {
  callAutonomy.join({ resetCallAutonomy });
  // At a household switch the ring waits for the swap that follows, which books it as missed.
  saveLoaded.on('forget the calls', ({ real }) => (real ? resetCallAutonomy() : dropRoll()));
  ownerChange.on('miss the ringing call', missedOnSwap);
  onTimer('Ruza ring', callAutoTick);
}
