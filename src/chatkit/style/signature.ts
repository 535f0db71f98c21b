import { LEADING_SPACE, LINE_GAP, literal, pattern } from '../pattern';
import { type MaybeText, textOf } from '../words';

const DASHES = /[-–—~]+\s*/;
const EMPHASIS = /[*_]{1,2}\s*/;

function signaturesOf(fullName: string): RegExp[] {
  const words = fullName.split(' ');
  // The first name may have two words.
  const name = words.map((_, last) => literal(words.slice(0, last + 1).join(' '))).reverse();
  const onItsOwnLine = pattern('i')`${LINE_GAP}${DASHES}?${EMPHASIS}?${name}\s*${EMPHASIS}?$`;
  const emphasised = pattern('i')`${LEADING_SPACE}${EMPHASIS}${name}\s*${EMPHASIS}$`;
  const afterADash = pattern('i')`(?<!\s)\s+${DASHES}${name}\s*$`;
  return [onItsOwnLine, emphasised, afterADash];
}

/** Nobody signs a text message, but a model does. A text that is only the name stays. */
export function stripSignature(given: MaybeText, name?: MaybeText): string {
  const text = textOf(given);
  const fullName = textOf(name).trim();
  if (!fullName) return text;
  const unsigned = signaturesOf(fullName).reduce((rest, signature) => rest.replace(signature, ''), text);
  return unsigned.trim() || text;
}
