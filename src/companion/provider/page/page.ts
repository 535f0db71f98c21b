/** Settings > AI text provider on the phone. It shows and changes the game's provider, and stores nothing. */
import { modelTitle } from '../../../ai/providers/cloud';
import { onSingleTap, onTap } from '../../../chrome/kit/buttons';
import { drawTick } from '../../../chrome/kit/rows';
import { nav } from '../../../chrome/nav';
import { defineScreen } from '../../../chrome/screens';
import { $, setHidden, setText } from '../../../core/basics/dom';
import { QB, SHIPPING } from '../../../core/build';
import type { ProviderOption } from '../../../core/records/provider-info';
import { askBeforeLeaving } from '../../../screens/provider/leave';
import { drawPresetCard, type ShownPreset } from '../../../screens/provider/preset-card';
import {
  activePreset,
  customOption,
  optionInUse,
  optionsOf,
  providers,
  qbGame,
  serviceOption,
} from '../info';
import { deletePreset, leaveChoice, savePreset, setServiceModel, use } from './changes';
import { drawDeveloperCard, wireDeveloperCard } from './developer-card';
import { dirty, discard, drawTimeoutRow, fillForm, formAsSent, openServices } from './form';
import { show } from './load';
import { ownSub, READY_MADE, serviceSub } from './rules';
import { choose, chooseInto, dropOldTest, runTest } from './trials';
import { drawUsage } from './usage-card';

/**
 * The leave question gets the form as these three calls. Its save updates the preset shown instead
 * of adding one, and passes done on to run afterwards.
 */
export const ownForm = { dirty, discard, save: (done?: () => void): void => void savePreset(false, done) };

/**
 * Only the first option marked active counts, so two marked ones still give one active row. The
 * card gets this function itself, not a finished list.
 */
const shownPresets = (): ShownPreset[] =>
  optionsOf('preset').map((preset, _, all) => ({
    ...preset,
    active: preset === all.find(({ active }) => active),
    use: () => use(preset),
    remove: () => deletePreset(preset),
  }));

/** Neither side, until the game has said. */
function sideShown(): 'own' | 'cloud' | null {
  // A preview wins over the real state. Once the game has answered, anything but an active service
  // counts as the own side, even when no option is active at all.
  return providers.forced ?? (providers.info && (serviceOption()?.active ? 'cloud' : 'own'));
}

/**
 * A QB build can word the service line before the game has answered; the others show the short
 * text until then.
 */
function drawSubLines(qb: boolean): void {
  const standing = { place: providers.info?.linkWait, needsKey: serviceOption()?.needsKey, qb };
  const known = providers.info || qb;
  setText(
    $('pv-cloud-sub'),
    known ? serviceSub({ ...standing, inUse: sideShown() === 'cloud' }) : READY_MADE,
  );
  setText($('pv-own-sub'), ownSub(qb));
}

/**
 * Redraws everything from the info last read, so it can run at any time. Filling the form keeps
 * unsaved typing. An old test is dropped here because a redraw is when a change of provider shows.
 */
function draw(): void {
  for (const side of ['own', 'cloud']) {
    drawTick($(`pv-${side}`), side === sideShown());
    setHidden($(`pv-${side}-box`), side !== sideShown());
  }
  // Until the game has answered, the build's own flag decides the wording.
  drawSubLines(providers.info ? qbGame() : QB);
  $('pv-player').classList.toggle('hc-qb', qbGame());
  setText($('pv-cloud-model'), modelTitle(serviceOption()?.model ?? ''));
  setText($('set-provider-value'), optionInUse()?.name ?? '');
  if (!SHIPPING) drawDeveloperCard();
  drawPresetCard($('pv-presets-title'), $('pv-presets'), shownPresets);
  fillForm();
  dropOldTest();
  drawUsage();
}

/** Draws the page as if that side were in use, for the guided tour. Anything else puts the real one back. */
export function previewProvider(mode?: string | null): void {
  // An unknown mode, null or nothing ends the preview. No request is sent, so the game keeps its
  // provider.
  providers.forced = mode === 'own' || mode === 'cloud' ? mode : null;
  draw();
}

/**
 * Sends nothing for an option that is missing or already in use, so tapping the side that is shown
 * is harmless.
 */
const switchTo = (option?: ProviderOption) => option && !option.active && use(option);

/** It is named because the game may use another provider by now, and what is typed here is not for that one. */
const shownProvider = () => ({ id: activePreset()?.id ?? 'own', ...formAsSent() });

/**
 * The form is read at the tap, so the list is asked for with what the boxes hold at that moment.
 */
const chooseOwnModel = () => chooseInto('pv-model', shownProvider());

function wireControls(): void {
  onTap($('pv-own'), () => switchTo(customOption()));
  onTap($('pv-cloud'), () => switchTo(serviceOption()));
  // Does nothing until the game has answered. The pick goes straight to the game, whereas the own
  // model only lands in its box to be saved later.
  onTap($('pv-cloud-pick'), () => providers.info && choose({}, setServiceModel));
  onTap($('pv-cloud-test'), (button) => runTest({ id: 'cloud' }, button));
  if (!QB) onTap($('pat-go-pv'), () => nav('patreon'));

  onTap($('pv-kind'), () => openServices());
  $('pv-url').addEventListener('input', drawTimeoutRow);
  onTap($('pv-choose'), chooseOwnModel);
  onTap($('pv-load'), chooseOwnModel);
  onTap($('pv-test'), (button) => runTest(shownProvider(), button));
  onTap($('pv-save'), () => savePreset(false));
  // Each save here adds a preset, so a quick second tap must not send another one.
  onSingleTap($('pv-save-new'), () => savePreset(true));
}

export function installPage(): void {
  providers.draw = draw;
  defineScreen({
    name: 'provider',
    depth: 2,
    onShow: show,
    leaveAsk: askBeforeLeaving(ownForm),
    onLeft: leaveChoice,
  });
  wireControls();
  if (!SHIPPING) wireDeveloperCard();
  // Nothing has been drawn at this point, and this build needs no answer from the game to word
  // these lines.
  if (QB) drawSubLines(true);
}
