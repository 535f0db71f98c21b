import { isForeign } from './basics/text';
import { cli } from './command';
import { door } from './door';
import { host } from './host-env';
import type { Settings } from './records/settings-record';
import { services } from './services';

export const SETTINGS_SECTION = 'ui/phone/saved';
const SETTINGS_KEY = 'api_config';

/** The shared settings record. Never keep it: another module or the phone may change it between turns. */
export const sharedCfg = (): Readonly<Settings> => door.cfg.get();

/** "Ruza reply in" names another language than English. */
export const repliesAreForeign = ({ replyLang = '' } = sharedCfg()): boolean => isForeign(replyLang);

/** On Automatic, Ruza answer in the player's own language, which is taken to be that of the device. */
export const repliesInEnglish = (): boolean =>
  sharedCfg().replyLang?.trim() ? !repliesAreForeign() : /^en/i.test(navigator.language || 'en');

/** A phone is paired with this game. */
export function phoneLinked(): boolean {
  const link = sharedCfg().phoneLink;
  return Boolean(link?.on && (link.secret || link.token));
}

/** False while the brain, which stores the record, is not there. */
export const canSaveCfg = (): boolean => door.has('chat', 'update');

/** The record for the paths that ask the AI: the brain's, else the stored one, else null. Never rejects. */
export async function loadAiConfig(): Promise<Readonly<Settings> | null> {
  try {
    if (services.HalcyraChat) return sharedCfg();
    const asked = cli('uimod.cfg_load', {
      mod_id: host.wf?.MOD_ID,
      section: SETTINGS_SECTION,
      key: SETTINGS_KEY,
    });
    const stored = await (asked as Promise<{ value?: string; data?: { value?: string } }>).then(
      (answer) => answer.value ?? answer.data?.value,
    );
    return stored ? JSON.parse(stored) : null;
  } catch {
    return null;
  }
}
