/*
 * Puts the provider screen in step with the shared settings: which cards show, which side has the
 * tick, and the line under the cloud row. drawProvider sets each of these from the settings it has
 * just read and keeps nothing between calls, so it can be called again after any change.
 * developerCard gives both of its methods empty bodies, so drawProvider calls fillBoxes without
 * asking whether there is a card.
 */
import { cloudCfg, modelTitle } from '../../../ai/providers/cloud';
import { isCloud } from '../../../ai/providers/providers';
import { drawTick } from '../../../chrome/kit/rows';
import { setStatus } from '../../../chrome/kit/states';
import { $, setText } from '../../../core/basics/dom';
import { devOn, QB } from '../../../core/build';
import { port } from '../../../core/port';
import type { Settings } from '../../../core/records/settings-record';
import { sharedCfg } from '../../../core/settings';
import { placeWords } from '../../../screens/provider/words';
import { waitingPlace } from '../rules';

export const developerCard = port('the developer card', 'developer', {
  fillBoxes(): void {},
  forgetModels(): void {},
});

export const sayOfCloud = (words: string, look?: 'good' | 'bad' | 'busy'): void =>
  setStatus($('cloud-status'), words, look);

/**
 * The order of the tests matters. A waiting place wins over everything else, even over a key that
 * is in use. After that, being in use comes before having a key: with `cloud` true and no key the
 * line is "In use · needs a key", and with `cloud` false and a key it only names the AI.
 */
function cloudSubLine(cfg: Readonly<Settings>, cloud: boolean): string {
  const { waiting, position } = waitingPlace(cfg);
  if (waiting) return placeWords(position);
  const { key } = cloudCfg(cfg);
  if (cloud) return key ? 'In use' : 'In use · needs a key';
  if (key) return "Nimbla's own AI.";
  return QB ? "Nimbla's own AI. Needs a key." : "Nimbla's own AI. Link Patreon to use.";
}

/** Which side writes the replies, and its part of the screen. The tour has the other side drawn too. */
export function drawProvider(cloud = isCloud(sharedCfg())): void {
  const cfg = sharedCfg();
  // `cloud-player` and `cloud-dev` exclude each other: with the cloud drawn, devOn() picks one of
  // them. With `cloud` false only `own-box` shows.
  const shown = {
    'own-box': !cloud,
    'ai-pat-card': cloud,
    'qb-key-card': cloud,
    'cloud-player': cloud && !devOn(),
    'cloud-dev': cloud && devOn(),
  };
  // Each edition and each kind of build has only some of these.
  for (const [id, shows] of Object.entries(shown))
    document.getElementById(id)?.classList.toggle('hidden', !shows);
  setText($('prov-title'), cloud ? 'Provider' : 'Who writes the replies');
  drawTick($('prov-cloud'), cloud);
  drawTick($('prov-own'), !cloud);
  setText($('prov-cloud-sub'), cloudSubLine(cfg, cloud));
  if (QB) setText($('prov-own-sub'), 'OpenAI, Gemini, a model on your PC and more');
  // This reads the cloud's own model, so the row keeps its value while the other side writes the
  // replies.
  setText($('cloud-pick-value'), modelTitle(cloudCfg(cfg).model));
  developerCard.fillBoxes();
}
