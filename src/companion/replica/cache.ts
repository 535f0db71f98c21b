import { device } from '../../core/host-env';
import { isRecord } from '../../core/text';
import type { KeptParts } from '../link/protocol/snapshot';
import { plainSettings } from './plain-settings';
import { readParts } from './read-snapshot';
import { replica } from './record';

const CACHE_KEY = 'hc_snapshot';

/** Keeps the replica for the next start, when the game may be closed. */
export function writeCache(): void {
  device.setJson(CACHE_KEY, { ...replica, cfg: plainSettings(replica.cfg) });
}

/** Without what was only passing when the copy was made: with the game closed, nothing would end it. */
export function readCache(): Partial<KeptParts> | null {
  const stored = device.getJson(CACHE_KEY);
  if (!isRecord(stored)) return null;
  const parts = readParts(stored, replica);
  const { session, talk } = parts;
  if (session?.incoming && !(session.incoming.at + session.incoming.ms > Date.now())) session.incoming = null;
  if (talk) talk.typing = false;
  return parts;
}
