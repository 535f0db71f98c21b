import { el } from '../../../core/basics/dom';
import { LETTER } from '../../../core/basics/text';
import { pattern } from '../../pattern';
import { EMPHASIS_STAR } from '../../words';

/** **bold**, *italic*, or _italic_ with the character that stands before it. */
const BOLD = /\*\*([^*\n]+)\*\*/;
const STARRED = pattern()`${EMPHASIS_STAR}([^*\s][^*\n]*)${EMPHASIS_STAR}`;
const NAME_PART = pattern('u')`${LETTER}|_`;
const UNDERSCORED = pattern('u')`(^|(?!${NAME_PART})[^\\])_([^_\s][^_\n]*)_(?!${NAME_PART})`;
const RICH = pattern('gu')`${[BOLD, STARRED, UNDERSCORED]}`;

function addPlain(parent: Node, text: string): void {
  if (text) parent.appendChild(document.createTextNode(text));
}

function paragraph(text: string, marks: RegExpMatchArray[]): HTMLElement {
  const rich = el('p', 'rich');
  // The game's web view gives each span a line of its own, except in a paragraph with this attribute.
  rich.setAttribute('cohinline', '');
  let done = 0;
  for (const mark of marks) {
    const [whole, bold, starred, lead = '', underscored] = mark;
    const start = mark.index ?? 0;
    addPlain(rich, text.slice(done, start) + lead);
    rich.appendChild(el('span', bold ? 'em-b' : 'em-i', bold ?? starred ?? underscored));
    done = start + whole.length;
  }
  addPlain(rich, text.slice(done));
  return rich;
}

/** The words of a bubble, with the emphasis that was typed in them. Nothing in them can become markup. */
export function richText(words?: string | null): DocumentFragment {
  const text = String(words ?? '');
  const fragment = document.createDocumentFragment();
  const marks = /[*_]/.test(text) ? [...text.matchAll(RICH)] : [];
  if (marks.length > 0) fragment.appendChild(paragraph(text, marks));
  else addPlain(fragment, text);
  return fragment;
}
