import { CLOUD } from '../../../ai/providers/cloud';
import type { Settings } from '../../../core/records/settings-record';

export const ALTAVO = 'nimbla-altavo';
const ALTAVO_TIER = 'altavo-voice';
const USUAL_LABEL = 'Nimbla AI Cloud';

/** The service names a tier by its slug; the settings hold the label. */
export const LINK_TIERS = new Map([
  ['beta', 'Nimbla AI Free'],
  ['cloud', USUAL_LABEL],
  ['cloud-voice', 'Nimbla AI Cloud Plus'],
  [ALTAVO_TIER, 'Nimbla AI Altavo'],
]);

const PAT_PAID = ['cloud', 'cloud-voice', ALTAVO_TIER];

export const linkTierName = (slug: string): string => LINK_TIERS.get(slug) ?? USUAL_LABEL;

/** The slug of a slug or of a label; empty for any other text. */
const patTierOf = (saved: string | undefined): string =>
  [...LINK_TIERS].find((names) => names.includes(saved ?? ''))?.[0] ?? '';

type Cloud = NonNullable<Settings['cloud']>;

/** On a tier without Altavo every text to that model would be refused, so the built-in one takes its place. */
export const patTierFit = (cloud: Cloud): Cloud =>
  cloud.model === ALTAVO && patTierOf(cloud.tier) !== ALTAVO_TIER ? { ...cloud, model: '' } : cloud;

export interface ModelChoice {
  current: string;
  /** What the service listed for the saved key, when it has. */
  listed?: readonly string[];
}

/** The rows of the Model section and which is ticked; null when the tier has no choice. */
export function patModelView(tier: string, { current, listed }: ModelChoice) {
  const slug = patTierOf(tier);
  if (!PAT_PAID.includes(slug)) return null;
  const altavo = slug === ALTAVO_TIER && (listed?.includes(ALTAVO) ?? true);
  return {
    current,
    models: altavo ? [CLOUD.model, ALTAVO] : [CLOUD.model],
    checked: altavo && current === ALTAVO ? ALTAVO : CLOUD.model,
  };
}
