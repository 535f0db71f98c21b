import type { KeptParts } from '../link/protocol/snapshot';

type Loose = Record<string, unknown>;

const isObject = (value: unknown): value is Loose => typeof value === 'object' && value !== null;

/** Whether the two say the same as JSON. Long chats are compared every few seconds, so no text is built. */
function sameData(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (!isObject(a) || !isObject(b)) return false;
  if (Array.isArray(a) || Array.isArray(b)) {
    if (!Array.isArray(a) || !Array.isArray(b) || a.length !== b.length) return false;
    return a.every((item, index) => sameData(item, b[index]));
  }
  for (const key in a) if (!sameData(a[key], b[key])) return false;
  for (const key in b) if (b[key] !== undefined && a[key] === undefined) return false;
  return true;
}

const timeless = ({ session, ...parts }: KeptParts) => ({
  session: { ...session, clock: { ...session.clock, hour: 0, minute: 0 } },
  ...parts,
});

/** Nothing differs but the hour and the minute of the game clock. */
export const sameButForTheTime = (a: KeptParts, b: KeptParts): boolean => sameData(timeless(a), timeless(b));

/** The two name the same save and the same Zoi. */
export const samePhone = (a: KeptParts['session'], b: KeptParts['session']): boolean =>
  a.saveId === b.saveId && a.ownerId === b.ownerId;
