import { wholeWords } from '../../pattern';

const EXCITED = wholeWords([
  /omg|yes+|yay|woo+|finally|amazing|best/,
  /no way|so excited|can'?t wait|let'?s go+/,
]);

const HEAVY = wholeWords([
  /sorry|sad|hurt|hate|angry|mad at|cry|crying/,
  /died|death|dead|funeral|sick|hospital/,
  /miss(?:ed|ing)? (?:you|him|her|them)/,
  /breakup|broke up|dump|fired|lost/,
]);

export const isExcited = (text: string): boolean => text.includes('!') || EXCITED.test(text);

/** A reply about grief or anger, on which an added laugh or face would be cruel. */
export const isHeavy = (texts: readonly string[]): boolean => HEAVY.test(texts.join(' '));
