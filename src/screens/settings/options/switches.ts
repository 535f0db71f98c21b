import { drawSwitch, type Setting, wireSwitch } from '../../../chrome/kit/switch';
import { render } from '../../../chrome/screens';
import { door } from '../../../core/door';
import { port } from '../../../core/port';
import { isOn, type Switch } from '../../../core/records/settings-record';
import { sharedCfg } from '../../../core/settings';

export const callAutonomy = port('forgetting the calls', 'game', {
  /** Forgets any ring, and any automatic call on its way. */
  resetCallAutonomy(): void {},
});

const inRecord = (name: Switch): Setting<boolean> => ({
  get: () => isOn(sharedCfg(), name),
  set: (on) => door.cfg.update({ [name]: on }),
});

/** By `data-opt`, the switches that are more than one key of the shared record. */
const SPECIAL: Record<string, Setting<boolean>> = {
  enterSends: { get: () => door.setUp.enterSends(), set: (on) => door.setUp.setEnterSends(on) },
  spell: { get: () => door.setUp.spellOn(), set: (on) => door.setUp.setSpellOn(on) },
  zoiCalls: {
    ...inRecord('zoiCalls'),
    set(on) {
      door.cfg.update({ zoiCalls: on });
      if (isOn(sharedCfg(), 'zoiCalls')) return;
      callAutonomy.resetCallAutonomy();
      render();
    },
  },
};

function eachSwitch(work: (row: HTMLElement, setting: Setting<boolean>) => void): void {
  for (const row of document.querySelectorAll<HTMLElement>('.toggle-row[data-opt]')) {
    const name = row.dataset.opt as Switch;
    work(row, SPECIAL[name] ?? inRecord(name));
  }
}

/** Sets every option switch, on whichever screen it stands, from the settings as they are now. */
export const syncToggles = (): void => eachSwitch((row, setting) => drawSwitch(row, setting.get()));

export const wireSwitches = (): void => eachSwitch(wireSwitch);
