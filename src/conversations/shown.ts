/** By pair key, how many messages the last drawing of that chat showed: later ones ease in. */
export const shownCount = new Map<string, number>();
