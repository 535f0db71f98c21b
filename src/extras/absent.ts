/**
 * What other rooms ask of the tour and the developer tools, none of which is built yet.
 * Each function gives the answer that its callers take as "nothing there".
 */

/** True while the developers' tool for what a Zoi knows builds a prompt. */
export const knowsProbe = (): boolean => false;

/** The developers' line over a chat that says what makes this Zoi's voice. */
export function flavorNote(_chat: 'hc' | 'th', _id: string): void {}
