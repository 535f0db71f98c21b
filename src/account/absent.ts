/**
 * What other rooms ask of the account of the maker's AI service, none of which is built yet.
 * Each function gives the answer that its callers take as "nothing there".
 */

/** Asks the service heartbeat to look soon. */
export function hbKick(): void {}
