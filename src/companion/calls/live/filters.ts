/** What is taken out of a streamed reply before it is read. Each filter is fed piece by piece. */
import { stageDirection } from '../../../chatkit/speech/words';
import { oneLine } from '../../../chatkit/words';

/** How far a closing mark is waited for, in characters. */
export const REACH = 600;

const PAIR = /\(([^()]{1,600})\)/g;
const EMOJI = /[\u{1F000}-\u{1FFFF}\u2600-\u27BF]|\uFE0F|\u200D/gu;
const WEB_ADDRESS = /https?:\/\/\S*/gi;
const FACE = /(^|\s)[:;=8][-^']?[)(PpOo3/\\|D]+(?=\s|$)/g;

/** A reply that opens with a quotation mark is a story: only what stands in quotes is said. */
export function quotedOnly(): (piece: string) => string {
  let inside = false;
  const pass = (char: string): string => {
    if (!'"“”'.includes(char)) return inside ? char : '';
    inside = char === '“' || (char === '"' && !inside);
    return inside ? '' : ' ';
  };
  return (piece) => Array.from(piece, pass).join('');
}

/** Drops stage directions. A bracket that is still open waits for the next piece, or for the end. */
export function withoutDirections(): (piece: string, atEnd: boolean) => string {
  let held = '';
  return (piece, atEnd) => {
    const text = held + piece;
    const open = text.lastIndexOf('(');
    const waits = !atEnd && open > text.lastIndexOf(')') && text.length - open < REACH;
    held = waits ? text.slice(open) : '';
    return (waits ? text.slice(0, open) : text).replace(PAIR, (pair, inner) =>
      stageDirection(inner) ? ' ' : pair,
    );
  };
}

/** Without what only the eye can read. */
export const sayable = (sentence: string): string =>
  oneLine(
    sentence
      .replace(EMOJI, ' ')
      .replace(WEB_ADDRESS, ' ')
      .replace(/#(?=\w)/g, '')
      .replace(FACE, '$1 '),
  );
