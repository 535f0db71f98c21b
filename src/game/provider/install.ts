/*
 * Connects the provider screen to the rest of the program. installProvider defines the screen,
 * wires its buttons, and hooks the warm-up, the limit banner and the service check to events and
 * timers. The controls read the settings or the form at the moment of the tap, so nothing is
 * captured at install time. Leaving the screen goes through leaveAsk, which looks at the form for
 * unsaved changes.
 */
import { onLimit } from '../../ai/failures/limits';
import { cloudCfg } from '../../ai/providers/cloud';
import { isCloud } from '../../ai/providers/providers';
import { onSingleTap, onTap } from '../../chrome/kit/buttons';
import { onTyped } from '../../chrome/kit/fields';
import { nav } from '../../chrome/nav';
import { defineScreen } from '../../chrome/screens';
import { $ } from '../../core/basics/dom';
import { SHIPPING } from '../../core/build';
import { saveLoaded } from '../../core/lifecycle';
import { publish } from '../../core/services';
import { sharedCfg } from '../../core/settings';
import { onTimer } from '../../core/timers';
import { warmUp } from '../../screens/ports';
import { askBeforeLeaving } from '../../screens/provider/leave';
import { chooseOwn, leaveChoice, loadAiForm, saveSettings, useCloud } from './choice';
import { checkCloud, drawLimitBanner } from './cloud/answering';
import { installDeveloperCard } from './cloud/developer-card';
import { sayOfCloud } from './cloud/draw';
import { pickCloudModel } from './cloud/model';
import { warmAtStart, warmCloud } from './cloud/warm';
import {
  boxOf,
  drawTimeoutRow,
  dropTyped,
  formCfg,
  formChanged,
  openKindPicker,
  refuseAddress,
  say,
} from './own/form';
import { chooseModel, loadModels } from './own/model-list';
import { runTest } from './test';

/** By then the loaded save's settings have been read. */
const WARM_AFTER_LOAD_MS = 4000;

/**
 * Declaration merging adds this name to the shared Services interface, and its type follows the
 * signature of warmCloud.
 */
declare module '../../core/services' {
  interface Services {
    HalcyraWarm: typeof warmCloud;
  }
}

const leaveAsk = askBeforeLeaving({
  // While the cloud is in use the form is hidden, so what it still holds is no reason to ask.
  dirty: () => !isCloud(sharedCfg()) && formChanged(),
  save(go) {
    saveSettings(false);
    // A form that could not be saved stays, with its reason under it.
    if (!formChanged()) go();
  },
  discard: dropTyped,
});

function wireControls(): void {
  onTap($('prov-cloud'), useCloud);
  onTap($('prov-own'), chooseOwn);
  onTap($('cloud-pick'), pickCloudModel);
  // The explicit provider makes this a test of the cloud even if the saved settings name another
  // one.
  onTap($('cloud-test-player'), () =>
    runTest({ ...cloudCfg(sharedCfg()), provider: 'cloud' }, sayOfCloud, $('cloud-test-player-title')),
  );
  // This matches the card itself and the elements whose id starts with `pat-go-`. It runs once, so
  // an element added later gets no tap handler.
  for (const pointer of $('scr-ai').querySelectorAll<HTMLElement>('#ai-pat-card, [id^="pat-go-"]')) {
    onTap(pointer, () => nav('patreon'));
  }

  onTap($('ai-kind'), openKindPicker);
  onTyped(boxOf('set-url'), drawTimeoutRow);
  onTap($('model-choose'), chooseModel);
  onTap($('ai-connect'), loadModels);
  // refuseAddress returns true after it has shown its reason, and `||` then skips the test. What
  // is tested is the form as it stands, saved or not.
  onTap($('ai-test'), (button) => refuseAddress() || runTest({ ...formCfg(), provider: 'own' }, say, button));
  onTap($('set-save'), () => saveSettings(false));
  onSingleTap($('set-save-new'), () => saveSettings(true));
}

/** Settings > AI text provider, and the watch over the maker's service. */
export function installProvider(): void {
  defineScreen({ name: 'ai', depth: 2, onShow: loadAiForm, leaveAsk, onLeft: leaveChoice });
  wireControls();
  if (!SHIPPING) installDeveloperCard();

  warmUp.join({ warm: warmCloud });
  publish('HalcyraWarm', warmCloud);
  // The last argument of setTimeout reaches warmCloud as its reason. "load" shows its progress,
  // and does nothing if any warm-up was sent within the last ten minutes.
  saveLoaded.on('warm the service', () => void setTimeout(warmCloud, WARM_AFTER_LOAD_MS, 'load'));
  // The arrow keeps out anything the timer might pass, which warmAtStart would take for the number
  // of looks left.
  onTimer('first warm-up', () => warmAtStart());
  onLimit(drawLimitBanner);
  onTimer('message limit banner', drawLimitBanner);
  onTimer('service check', checkCloud);
}
