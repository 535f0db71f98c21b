import { cloudOnFreshPage } from '../../status/page';
import { keyKeeper } from '../host';

/** Why no link can be started right now; empty when one can. */
export function hbNote(): string {
  if (cloudOnFreshPage() === 'maint') return 'Down for maintenance. Back soon.';
  return keyKeeper.hbDown() ? 'Nimbla is down right now. Back soon.' : '';
}
