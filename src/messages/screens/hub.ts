/*
 * Registers the hub at depth 0, with no hooks.
 */
import { defineScreen } from '../../chrome/screens';

export function installHub(): void {
  defineScreen({ name: 'hub', depth: 0 });
}
