/**
 * What other rooms ask of blocking, treatment, good words, calls and texting first, none of which is built yet.
 * Each function gives the answer that its callers take as "nothing there".
 */
export {};
