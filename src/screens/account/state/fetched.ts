import { dropLimits } from './limits';
import { dropPrivacy } from './privacy';
import { dropStrikes } from './strikes';

/** Nothing that was fetched for an old key stays on the page, and no late answer about it is taken. */
export function dropFetched(): void {
  dropLimits();
  dropPrivacy();
  dropStrikes();
}
