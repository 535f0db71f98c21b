/*
 * Connects the calls to the rest of the app. `installCalls` installs the screens, subscribes to
 * the replica's events, joins the `calling` port and publishes the `calls` object as a service.
 * From then on a snapshot can redraw the call history and bring up a ring, and a greeting from the
 * game sends the ends that are still owed. `refresh` draws only on the call screen and outside a
 * call, so a snapshot that brings calls does not redraw a live one through it.
 */
import { render, route, type ScreenName, screens } from '../../chrome/screens';
import { publish } from '../../core/services';
import { calling } from '../../screens/ports';
import { replica } from '../replica/record';
import { greeted, snapshotTaken } from '../replica/steps';
import { voice } from '../speech';
import { refreshKey } from '../speech/keys';
import { voiceSettings } from '../speech/ports';
import { resendEnds } from './ends';
import { hangUp } from './hang-up';
import { openCall, showCall } from './open';
import { installCallScreen } from './screen/call';
import { installLog, showLog } from './screen/history';
import { ringShows, showRing } from './screen/ring';
import { call, inCall } from './state';

const drawScreen = (name: ScreenName) => (): void => screens.get(name)?.onShow?.(name);

const refresh = (): void => void (route.screen === 'call' && !inCall() && render());

const calls = {
  ring: showRing,
  show: showCall,
  callContact: (id: string, name?: string) => openCall(id, name),
  // `notTaken` is empty, so a ring answered this way is not brought back when the call fails to
  // start.
  answerRing: (id: string, from: string, name?: string) => openCall(from, name, { id, notTaken() {} }),
  showVoiceProv: drawScreen('voiceprov'),
  profileVoice: () => voiceSettings.profileVoice(),
  keyChanged: () => refreshKey().then(voiceSettings.redrawPage),
  showLog,
  showVoice: drawScreen('call-voice'),
  showPick: drawScreen('call-pick'),
  showMix: drawScreen('call-mix'),
  voiceLeft: () => voice().hush(),
  leave: () => hangUp(),
  live: inCall,
  refresh,
  // The lines are copied into a new array, so a reader's list does not grow with the call.
  _state: () => ({ phase: call.phase, act: call.act, lines: [...call.lines] }),
};

declare module '../../core/services' {
  interface Services {
    HalcyraCall: typeof calls;
  }
}

export function installCalls(): void {
  const { callContact, profileVoice, keyChanged, live } = calls;
  installCallScreen();
  installLog();
  snapshotTaken.on('redraw the call history', ({ snapshot }) => snapshot.calls && refresh());
  greeted.on('end the calls', resendEnds);
  snapshotTaken.on('ring', () => showRing(replica.session.incoming));
  calling.join({
    available: () => true,
    callContact,
    profileVoice,
    keyChanged,
    live,
    // Wider than `live`: a ring that is still waiting for an answer counts too.
    inCall: () => inCall() || ringShows(),
  });
  publish('HalcyraCall', calls);
}
