/*
 * Reads AI readiness from the replica, and keeps the two typing switches on the device as '1' or
 * '0'.
 */
import type { SetUp } from '../../core/door/types';
import { device } from '../../core/host-env';
import { anyTaken } from '../replica/apply';
import { replica } from '../replica/record';

const ENTER_SENDS_KEY = 'hc_enter_sends';
/**
 * Stored as "off", so a phone with nothing stored has spelling on.
 */
const SPELL_OFF_KEY = 'hc_spell_off';

const flag = (on: boolean): string => (on ? '1' : '0');

/**
 * Only an explicit false counts as not ready; a value not yet known does not.
 */
const aiReady = (): boolean => replica.aiReady !== false;

export const setUp: SetUp = {
  aiReady,
  aiChosen: aiReady,
  // Off until switched on: a phone's keyboard has no Shift for a new line.
  enterSends: () => device.get(ENTER_SENDS_KEY) === '1',
  setEnterSends: (on) => device.set(ENTER_SENDS_KEY, flag(on)),
  spellOn: () => device.get(SPELL_OFF_KEY) !== '1',
  setSpellOn: (on) => device.set(SPELL_OFF_KEY, flag(!on)),
  settingsRead: anyTaken,
};
