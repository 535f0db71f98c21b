/*
 * Words the link's state and the waiting texts as one line: pairing goes before all else, then the
 * count.
 */
import type { LinkStatus } from '../link/status';

export const isUp = ({ relay, game }: Pick<LinkStatus, 'relay' | 'game'>): boolean => relay && game;

/** The link's line in the status bar; empty when all is well. */
export function linkLine(
  status: Pick<LinkStatus, 'pairing' | 'relay' | 'game'>,
  waiting: number,
  maintenance: boolean,
): string {
  if (status.pairing) return 'Not linked to a game yet · Settings > Game link';
  const count = waiting > 0 ? `${waiting} ${waiting === 1 ? 'text' : 'texts'} waiting` : '';
  if (isUp(status)) return count && `${count} · waiting for their original Zoi and save`;
  const noRelay = maintenance ? 'Phone link down for maintenance' : 'No connection';
  // With the relay up, the game away and 2 waiting, this gives "Game closed · 2 texts waiting".
  return `${status.relay ? 'Game closed' : noRelay} · ${count || 'texts will wait'}`;
}
