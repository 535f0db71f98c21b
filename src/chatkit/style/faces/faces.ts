import { matchesOutsideLinks, replaceOutsideLinks } from '../../links';
import { LEADING_BLANKS, pattern } from '../../pattern';
import { type MaybeText, textOf, tidyBlanks } from '../../words';
import { hasEmoji } from './emoji';
import { hasLaugh } from './laughs';
import { faceWords } from './scripts';
import { isExcited } from './tone-words';

/** A Zoi's own plain faces, in their order. */
export type Faces = readonly string[] | null | undefined;

const PLAIN_FACE = pattern()`${[/[:;=][-']?[)(DPp\]]/, /\bxD/]}(?=[\s.,!?]|$)`;
/** Behind an open bracket it is part of a longer face, as in "(^_^;)". */
const FACE_AT = pattern('g')`${LEADING_BLANKS}(?<![(（][^()（）\n]{0,18})${PLAIN_FACE}`;

/** Anything short in brackets, ASCII or fullwidth, with the arms of a shrug. */
const UNI_FACE = pattern('g')`${LEADING_BLANKS}${/(?:¯\\*_)?[(（][^()（）\n]{1,18}[)）](?:_\/¯)?/}`;
const BEYOND_ASCII = /[\u0080-\uFFFF]/;
const DIGIT_OR_RARE_IDEOGRAPH = /[\d\u{20000}-\u{3FFFF}]/u;

const ANY_FACE = [/[:;=x8][-']?[)(dpo/3\]|]/, '<3', 'D:', /\^_\^/, /\(.{1,6}\)/, /[-=]_[-=]/, 'o_O', 'T_T'];
const FACE_ON_ITS_OWN = pattern('i')`(?:^|\s)${ANY_FACE}(?=\s|$)`;

const FACE_SAD = [':(', ":'(", 'D:', '(T_T)', '(;_;)', '(>_<)', ':/'];
const FACE_FLAT = ['-_-', 'o_O', '(._.)', '(=_=)', '(o_o)', '(-_-;)', ':O', '(>.<)', '(^_^;)'];

/** Whether the text already shows a face or an emoji. */
export const hasFace = (text: string): boolean => FACE_ON_ITS_OWN.test(text) || hasEmoji(text);

/** The faces that code may put on this text: never a sad one, and no flat one on a glad text. */
export function facesFor(faces: Faces, text: string): string[] {
  const glad = isExcited(text) || hasLaugh(text);
  return (faces ?? []).filter((face) => !FACE_SAD.includes(face) && !(glad && FACE_FLAT.includes(face)));
}

function isMadeUpFace(group: string): boolean {
  const [, inner = ''] = group.split(/[()（）]/);
  if (!BEYOND_ASCII.test(inner) || DIGIT_OR_RARE_IDEOGRAPH.test(inner) || hasEmoji(inner)) return false;
  return !faceWords(inner);
}

/** The game's font cannot draw a face made of symbols: it gives way to one of the Zoi's own, or goes. */
function uniFaceOut(text: string, keepFace: boolean, faces: Faces): string {
  const fitting = keepFace ? facesFor(faces, text) : [];
  const plain = replaceOutsideLinks(text, UNI_FACE, (group, at) => {
    if (!isMadeUpFace(group)) return group;
    return fitting.length > 0 ? ` ${fitting[(at + text.length) % fitting.length]}` : '';
  });
  return tidyBlanks(plain) || text;
}

/** The text's words and its last face, when it has both. */
function takeFacesOff(text: string): { words: string; face: string } | null {
  const face = matchesOutsideLinks(text, FACE_AT).pop()?.found.trim();
  const words = tidyBlanks(replaceOutsideLinks(text, FACE_AT, ''));
  return face && words ? { words, face } : null;
}

/** A Zoi with a face habit keeps one face a reply, closing the last text that had one; others keep none. */
export function tameFaces(texts: readonly MaybeText[], keepFace = false, faces?: Faces): string[] {
  const drawable = texts.map((text) => uniFaceOut(textOf(text), keepFace, faces));
  const taken = drawable.map(takeFacesOff);
  const keeper = keepFace ? taken.map(Boolean).lastIndexOf(true) : -1;
  return drawable.map((text, at) => {
    const parts = taken[at];
    if (!parts) return text;
    return at === keeper ? `${parts.words} ${parts.face}` : parts.words;
  });
}
