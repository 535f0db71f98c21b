import { hasModel, host as hostOf, isLocalHost, isNimblaAi } from '../../ai/providers/providers';
import { door } from '../../core/door';
import type { SetUp } from '../../core/door/types';
import { isOn, type Settings } from '../../core/records/settings-record';
import { services } from '../../core/services';
import { sharedCfg } from '../../core/settings';

/** A model on the player's own machine needs neither a key nor a name. */
function canAsk(settings: Readonly<Settings>): boolean {
  const url = settings.url?.trim() ?? '';
  if (isNimblaAi({ ...settings, url })) return Boolean(settings.cloud?.key || settings.key);
  if (!url) return false;
  return hasModel(settings) && (Boolean(settings.key?.trim()) || isLocalHost(hostOf(url)));
}

export const setUp: SetUp = {
  // Nobody is sent to pick or link again while the saved keys are on their way back.
  aiReady: () => Boolean(services.HalcyraChat?.keysPending?.()) || canAsk(sharedCfg()),
  aiChosen: () => Boolean(sharedCfg().url),
  enterSends: () => isOn(sharedCfg(), 'enterSends'),
  setEnterSends: (enterSends) => door.cfg.update({ enterSends }),
  spellOn: () => isOn(sharedCfg(), 'spellCheck'),
  setSpellOn: (spellCheck) => door.cfg.update({ spellCheck }),
  settingsRead: () => services.HalcyraChat?.settingsRead?.() !== false,
};
