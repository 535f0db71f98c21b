/** A photo code is a small JPEG as text. The photo page on the website makes them. */
import { photoGood } from '../../../world/portraits/photo';

const PHOTO_CODE = /^nimbla-photo:1:([A-Za-z0-9+/]{200,32000}={0,2})$/;
/**
 * The four fixed characters count toward the length, so 196 to 31996 more gives the same 200 to
 * 32000 as in a prefixed code.
 */
const BARE_JPEG = /^(?:data:image\/jpeg;base64,)?(\/9j\/[A-Za-z0-9+/]{196,31996}={0,2})$/;
/**
 * Chooses only the wording of a refusal: a valid code of 300 characters is still accepted.
 */
const CUT_OFF_BELOW = 400;

function photoCodeWhy(text: string): string {
  if (!text) return 'Paste the code first.';
  if (/^https?:\/\//i.test(text))
    return 'That is the link to the photo page, not a code. Open it in your browser, make the code there, tap Copy code, then paste it here.';
  const size = `(${text.length} characters)`;
  if (!/^nimbla-photo:/i.test(text))
    return `That is not a photo code ${size}. On the photo page tap Copy code, then paste it here.`;
  return text.length < CUT_OFF_BELOW
    ? `That code is cut off ${size}. On the photo page tap Copy code and paste all of it.`
    : `Something in that code is not right ${size}. Make it again on the photo page, tap Copy code and paste all of it.`;
}

export function readPhotoCode(pasted: string): { jpeg: string } | { why: string } {
  // Pasting can add line breaks, so whitespace goes before matching and the reported size leaves
  // it out.
  const text = pasted.replace(/\s/g, '');
  const jpeg = (PHOTO_CODE.exec(text) ?? BARE_JPEG.exec(text))?.[1];
  return jpeg && photoGood(jpeg) ? { jpeg } : { why: photoCodeWhy(text) };
}
