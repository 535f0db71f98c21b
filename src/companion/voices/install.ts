import { defineScreen, route, type Screen, type ScreenName } from '../../chrome/screens';
import { fresh } from '../../core/async';
import { door } from '../../core/door';
import { publish, services } from '../../core/services';
import { session } from '../../core/session';
import { voice } from '../speech';
import { shippedCatalog } from '../speech/catalogue/presets';
import { refreshKey } from '../speech/keys';
import { voiceSettings } from '../speech/ports';
import { engine, voiceBlock } from '../speech/prefs';
import { ttsReady } from '../speech/speaking/routes';
import { profileVoice, voiceNote } from './choice';
import { designOn, loadVoices, prepareAuto } from './made/voices';
import { stopSample } from './own/samples';
import { ownMode } from './own/service';
import { drawListen, drawVoiceProv, installVoiceProvider } from './provider/page';
import { drawKokoroVoice } from './screens/kokoro';
import { drawMix, openMix } from './screens/mix';
import { drawOwnVoice } from './screens/own';
import { drawQPick, drawQVoice } from './screens/qwen';

function drawVoice(): void {
  if (ownMode()) void drawOwnVoice();
  else if (engine() === 'qwen') drawQVoice();
  else drawKokoroVoice();
}

/** Under a swap the voices are the next Zoi's before the name above them is. */
const sameZoi = () => fresh(() => [session.ownerId, door.people.played()]);

/** What the game keeps of the voices. A service of the player's own is nothing to it. */
function sameVoices() {
  const voices = () => !ownMode() && JSON.stringify([voiceBlock().pick, voiceBlock().presets]);
  return fresh(() => [voices()]);
}

/** `open` reads what the screen edits, which is then the player's. */
function voiceScreen(name: ScreenName, draw: () => void, open?: () => void): Screen {
  let stillTheirs = sameZoi();
  let unchanged = sameVoices();
  function drawAnew(): void {
    stillTheirs = sameZoi();
    unchanged = sameVoices();
    voiceNote('');
    draw();
  }
  return {
    name,
    onEnter: open,
    /** A snapshot must not take a slider or a half-typed name from under the player's finger. */
    redraw() {
      if (!stillTheirs()) {
        open?.();
        drawAnew();
      } else if (!open && !unchanged()) {
        unchanged = sameVoices();
        draw();
      }
    },
    async onShow() {
      const wasReady = ttsReady();
      drawAnew();
      await refreshKey();
      await loadVoices();
      if (route.screen === name && (ttsReady() !== wasReady || designOn())) drawAnew();
    },
    onLeft() {
      stopSample();
      voice().hush();
    },
  };
}

export function installVoices(): void {
  publish('HalcyraVoiceCatalog', services.HalcyraVoiceCatalog ?? shippedCatalog());
  installVoiceProvider();
  defineScreen(voiceScreen('call-voice', drawVoice));
  defineScreen({ ...voiceScreen('call-pick', drawQPick), needs: ['profile'] });
  defineScreen(voiceScreen('call-mix', drawMix, openMix));
  voiceSettings.join({ drawListen, redrawPage: drawVoiceProv, profileVoice, prepareAuto });
}
