/** People of the Parks' save by first name, with their ids as the product keeps them: as text. */
import { CAST } from '../../sandbox/world/saves/park';

export { CAST };

/** Mina Park, who is played. */
export const MINA = String(CAST.played);
/** Her husband. */
export const JUN = String(CAST.spouse);
/** Her best friend. */
export const SORA = String(CAST.bestFriend);
/** A friend of hers, with whom she has no chat yet. */
export const FELIX = String(CAST.ten);
/** Her son, a child. */
export const LIO = String(CAST.child);
/** Her daughter, a teenager. */
export const HANA = String(CAST.teen);
/** Her mother. */
export const GRACE = String(CAST.mother);
/** An id that nobody in town has. */
export const NOBODY = '999';
