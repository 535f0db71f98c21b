/**
 * What other rooms ask of profile cards, memory screens and photos, none of which is built yet.
 * Each function gives the answer that its callers take as "nothing there".
 */
export {};
