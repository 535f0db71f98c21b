/** The brain answers with a value or with a promise of it, as it likes. */
export type Later<T> = T | Promise<T>;
