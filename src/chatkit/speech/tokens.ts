/** The generation cap of one spoken line. Other languages than English take more tokens for the same words. */
export const callTokens = (language?: string): number => (language ? 170 : 120);
