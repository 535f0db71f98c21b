import { isFace, OPENING_STAR } from '../../../ai/reply/actions';
import { el } from '../../../core/basics/dom';
import { LETTER } from '../../../core/basics/text';
import { pattern } from '../../pattern';

/** **bold**, *italic* or _italic_. */
const BOLD = pattern('u')`${OPENING_STAR}\*([^*\n]+)\*\*`;
const STARRED = pattern('u')`${OPENING_STAR}([^*\s][^*\n]*)\*`;
/** Inside a name or a face, as in "^_^", an underscore opens nothing. It does after a blank or an opening mark: "¿_Sí_?". */
const UNDERSCORED = pattern('u')`(?<![^\s\p{Ps}\p{Pi}"'¿¡—])_([^_\s][^_\n]*)_(?!${LETTER}|_)`;
const RICH = pattern('gu')`${[BOLD, STARRED, UNDERSCORED]}`;

/** What stands between the marks of a match. */
const wordsIn = ([, ...forms]: RegExpMatchArray): string => forms.join('');

function addPlain(parent: Node, text: string): void {
  if (text) parent.appendChild(document.createTextNode(text));
}

function paragraph(text: string, marks: RegExpMatchArray[]): HTMLElement {
  const rich = el('p', 'rich');
  // The game's web view gives each span a line of its own, except in a paragraph with this attribute.
  rich.setAttribute('cohinline', '');
  let done = 0;
  for (const mark of marks) {
    const [whole, bold] = mark;
    const start = mark.index ?? 0;
    addPlain(rich, text.slice(done, start));
    rich.appendChild(el('span', bold ? 'em-b' : 'em-i', wordsIn(mark)));
    done = start + whole.length;
  }
  addPlain(rich, text.slice(done));
  return rich;
}

/** The words of a bubble, with the emphasis that was typed in them. Nothing in them can become markup. */
export function richText(words?: string | null): DocumentFragment {
  const text = String(words ?? '');
  const fragment = document.createDocumentFragment();
  const marks = /[*_]/.test(text) ? [...text.matchAll(RICH)].filter((mark) => !isFace(wordsIn(mark))) : [];
  if (marks.length > 0) fragment.appendChild(paragraph(text, marks));
  else addPlain(fragment, text);
  return fragment;
}
