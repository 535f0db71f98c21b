/** Settings > Voice provider: the maker's voices, or the player's own services. */
import { onTap } from '../../../chrome/kit/buttons';
import { onTyped } from '../../../chrome/kit/fields';
import { drawTick } from '../../../chrome/kit/rows';
import { defineScreen } from '../../../chrome/screens';
import { $, setHidden, setText } from '../../../core/basics/dom';
import { qbGame } from '../../provider/info';
import { keyAdvice, keys, refreshKey } from '../../speech/keys';
import { sttOwn } from '../../speech/listening/clip';
import { pref, setPref, setSpeakPref } from '../../speech/prefs';
import { voiceState } from '../../speech/state';
import { ownMode } from '../own/service';
import {
  loadLists,
  openModels,
  openVoices,
  pickListening,
  pickProvider,
  saveService,
  testConnection,
} from './actions';
import { byNote, drawByok, drawStyleRow, field, flipStyleTags, removeKey } from './form';

/**
 * Runs the settings page where the player chooses between ready-made voices and services of their
 * own. A tap on either side goes to setVpMode, which changes the stored preferences and redraws;
 * the other taps go straight to the form and its actions. The row in the main settings is drawn
 * once at installation, so it is right before the page is first opened, and again with each
 * drawing of the page.
 */
export function drawListen(): void {
  setText($('set-voiceprov-value'), ownMode() ? 'Custom provider' : 'Nimbla Voice');
}

function makersNote(): string {
  // Without the maker's key the note says how to get one, in place of where to find the minutes.
  if (!keys.maker) return `Nimbla Voice needs your Nimbla key. ${keyAdvice('')}`;
  const where = qbGame() ? 'AI text provider, under Usage' : 'Patreon, under Limits';
  return `Nimbla's voices and its speech recognition use your Nimbla key (the phone listens when there is no key). Your voice minutes are in Settings > ${where}.`;
}

/** The tour may have the other side drawn. */
export function drawVoiceProv(own = ownMode()): void {
  const inUse = keys.maker ? 'In use' : 'In use · needs your Nimbla key';
  drawTick($('vp-nimbla'), !own);
  drawTick($('vp-own'), own);
  setText($('vp-nimbla-sub'), own ? 'Ready-made voices, nothing to set up' : inUse);
  setText($('vp-nimbla-box'), makersNote());
  setHidden($('vp-nimbla-box'), own);
  setHidden($('vp-own-box'), !own);
  // Asks ownMode() itself, so the settings row stays true even when `own` was passed in to show
  // the other side.
  drawListen();
}

function drawPage(): void {
  drawByok();
  drawVoiceProv();
}

/** What was stored for Custom provider stays, and is found again on the way back. */
function setVpMode(own: boolean): void {
  // If either preference is 'own' the own side is already in use, so a tap on it leaves a mixed
  // choice, such as own listening with automatic speaking, as it is.
  if (own === ownMode()) return;
  // Going back resets both preferences, as either one left at 'own' would keep ownMode() true. On
  // the way in only 'auto' is replaced, so a player who chose the phone for listening keeps it.
  if (!own) setPref('auto');
  else if (pref() === 'auto') setPref(sttOwn() ? 'own' : 'phone');
  setSpeakPref(own ? 'own' : 'auto');
  voiceState.ttsDown = false;
  byNote('');
  drawPage();
}

export function installVoiceProvider(): void {
  defineScreen({
    name: 'voiceprov',
    depth: 2,
    onShow() {
      byNote('');
      drawPage();
      // The first drawing uses the keys as last known, so the page does not wait; the second
      // corrects it.
      void refreshKey().then(drawPage);
    },
  });
  onTap($('vp-nimbla'), () => setVpMode(false));
  onTap($('vp-own'), () => setVpMode(true));
  onTap($('vp-listen'), pickListening);
  onTap($('vp-provider'), pickProvider);
  onTap($('vp-stt-key-remove'), () => removeKey('stt'));
  onTap($('vp-key-remove'), () => removeKey('tts'));
  onTap($('vp-model-choose'), openModels);
  onTap($('vp-voice-choose'), openVoices);
  onTap($('vp-style'), flipStyleTags);
  onTap($('vp-load'), loadLists);
  onTap($('vp-test'), testConnection);
  onTap($('vp-save'), saveService);
  // Whether style tags work depends on the model, so the row is redrawn as its name is typed.
  onTyped(field('vp-model'), drawStyleRow);
  drawListen();
}
