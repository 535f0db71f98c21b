import type { Settings } from '../../core/records/settings-record';
import { CLIENT_HOST } from './hosts';

/** The maker's service, as it is reached unless a developer says otherwise. */
export const CLOUD = { name: 'Nimbla AI', url: `https://${CLIENT_HOST}`, model: 'nimbla-chat' };

const MODEL_LABELS = new Map([
  ['nimbla-chat', 'Standard'],
  ['nimbla-altavo', 'Altavo'],
]);

/** The service's connection, whichever provider is in use. */
export const cloudCfg = ({ cloud }: Readonly<Settings>) => ({
  url: cloud?.url || CLOUD.url,
  key: cloud?.key || '',
  model: cloud?.model || CLOUD.model,
});

/** The patch that stores the service's record. While the service is in use, the live connection follows it. */
export const cloudPatch = (cfg: Readonly<Settings>, cloud: Settings['cloud']): Settings =>
  cfg.provider === 'cloud' ? { cloud, ...cloudCfg({ cloud }) } : { cloud };

export const modelTitle = (id: string): string => MODEL_LABELS.get(id) ?? id;

/** The service's list can name models of other providers, which it would not serve to this key. */
export const cloudPickable = (models: readonly string[]): string[] =>
  models.filter((id) => /^nimbla-(?!(events|summary)$)/i.test(id));

/** A key's fingerprint (djb2), by which the phone app knows that its copy is still the game's. */
export function keyTag(key: string | undefined): string {
  if (!key) return '';
  let hash = 5381;
  for (let i = 0; i < key.length; i++) hash = (Math.imul(hash, 33) + key.charCodeAt(i)) | 0;
  return (hash >>> 0).toString(16);
}

/** The words of the message limit's banner; empty without a limit. */
export function limitText(secondsLeft: number | undefined): string {
  if (secondsLeft === undefined) return '';
  const minutes = Math.max(1, Math.ceil(secondsLeft / 60));
  const [hours, rest] = [Math.floor(minutes / 60), minutes % 60];
  const left = [hours && `${hours} h`, rest && `${rest} min`].filter(Boolean).join(' ');
  return `Message limit reached · resets in ${left}`;
}

/** The banner's words for each way in which the service is not at its best. */
export const CLOUD_TROUBLE = {
  maint: 'Nimbla AI is down for maintenance',
  down: 'Nimbla AI is not answering right now',
  slow: 'Nimbla AI is slow right now',
};
