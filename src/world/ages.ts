/** Life stages, as the game names them, that have no phone. Any other word counts as having one. */
export const NO_PHONE: readonly string[] = ['Infant', 'Toddler', 'Child'];
export const YOUNG_TAG = 'Too young for a phone';

export const ROMANCE_AGES: readonly string[] = ['HighTeen', 'Youth', 'Adult', 'Old', 'Elderly'];
const TEEN_AGES: readonly string[] = ['LowTeen', 'HighTeen'];

/** None of the stages is a teen's, or all are: a teen and an adult never pass together. */
export function sameAgeSide(stages: readonly string[]): boolean {
  const teens = stages.filter((stage) => TEEN_AGES.includes(stage)).length;
  return teens === 0 || teens === stages.length;
}
