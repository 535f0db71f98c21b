import { plainDigits } from '../../../../core/basics/text';

const NAME_MAX = 40;
const OLDEST = 120;

/** A name goes into prompts and to voices, so it keeps nothing that either could take for markup. */
export const cleanName = (typed: string): string =>
  [...typed]
    .filter((char) => char >= ' ' && !'<>{}[]"\\/|'.includes(char))
    .join('')
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, NAME_MAX);

/** The age as it is stored, which may be empty; null for what is no age. */
export function cleanAge(typed: string): string | null {
  const digits = plainDigits(typed).trim();
  if (!digits) return '';
  const age = Number(digits);
  return /^\d{1,3}$/.test(digits) && age >= 1 && age <= OLDEST ? String(age) : null;
}
