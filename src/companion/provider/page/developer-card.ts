/** Another address, key or model for the maker's service. Only a developer copy has this card. */
import { CLOUD } from '../../../ai/providers/cloud';
import { setHint } from '../../../chatkit/thread/composer/hints';
import { onTap } from '../../../chrome/kit/buttons';
import { $, setHidden } from '../../../core/basics/dom';
import { devOn } from '../../../core/build';
import { link } from '../../link';
import { serviceOption } from '../info';
import { keepVoiceKey } from '../key/vault';
import { save } from './changes';
import { boxOf, hintSaved, say } from './form';
import { load } from './load';
import { chooseInto, runTest } from './trials';

/**
 * These two say where the model list is asked for. The model is left out, because picking one is
 * what the list is for.
 */
const connection = () => ({ url: boxOf('pv-curl').value, key: boxOf('pv-ckey').value });
const typed = () => ({ ...connection(), model: boxOf('pv-cmodel').value });

/**
 * What was typed is copied first, so the key is still at hand after the boxes are emptied. A
 * failed save returns before that and leaves the typing in place.
 */
async function saveCloud(reset: boolean): Promise<void> {
  const cloud = typed();
  if (!(await save(() => link.request('provider.cloudSave', { ...cloud, reset })))) return;
  // A reset keeps no key here, even if one was typed. Nothing waits for the vault, so a slow one
  // does not hold up the page.
  if (!reset) void keepVoiceKey(cloud.key.trim());
  for (const id of ['pv-curl', 'pv-ckey', 'pv-cmodel']) boxOf(id).value = '';
  await load();
  // Said after the reload, which may write to the same note line.
  say(reset ? 'Back to the built-in address and model.' : 'Saved.', 'good');
}

export function drawDeveloperCard(): void {
  const saved = serviceOption();
  setHidden($('pv-dev'), !devOn());
  setHidden($('pv-player'), devOn());
  hintSaved('pv-curl', 'pv-ckey', saved, CLOUD.url);
  // The saved model is hinted only when it was set by hand; otherwise an empty box stands for the
  // built-in one.
  setHint(boxOf('pv-cmodel'), saved?.custom ? saved.model : CLOUD.model);
}

export function wireDeveloperCard(): void {
  for (const id of ['pv-cchoose', 'pv-cload'])
    onTap($(id), () => chooseInto('pv-cmodel', { id: 'cloud', ...connection() }));
  onTap($('pv-ctest'), (button) => runTest({ id: 'cloud', ...typed() }, button));
  onTap($('pv-creset'), () => saveCloud(true));
  onTap($('pv-csave'), () => saveCloud(false));
}
