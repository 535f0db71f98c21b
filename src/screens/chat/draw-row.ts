/*
 * Turns one `Row` record into its element. `drawRow` has `drawStill` build the element by the
 * row's kind, then adds what concerns its entrance. A text row is put together from a bubble, a
 * line under it and, if it did not get through, a box with the reason. No state is kept here: taps
 * go back to the caller through `RowTaps`.
 */
import {
  AI_FAILED,
  aiChip,
  dayDivider,
  notDelivered,
  rcText,
  receiptSrc,
  undelivered,
  waitIcon,
} from '../../chatkit/thread/bubbles/delivery';
import { messageMotion } from '../../chatkit/thread/bubbles/motion';
import { quote } from '../../chatkit/thread/bubbles/quote';
import { richText } from '../../chatkit/thread/bubbles/rich';
import { badges } from '../../chatkit/thread/bubbles/tapbacks';
import { icon, image } from '../../chatkit/thread/icon';
import { el } from '../../core/basics/dom';
import type { MetaLine, Row, TextRow, ThoughtRow, Trouble } from './rows';

/** A row outlives the record it was drawn from, so its taps name their message by id. */
export interface RowTaps {
  text(id: string, bubble: HTMLElement): void;
  quote(id: string): void;
  thought(id: string, cloud: HTMLElement): void;
  /**
   * It names no message. It is handed on as a bare function, to `addEventListener` among others,
   * so it must not rely on `this`.
   */
  retry(): void;
}

/**
 * The leading space lets the result be joined to a class list: `flag('open', true)` makes `thought
 * open` out of `thought`. Anything falsy gives an empty string, so a tapback count of 0 or a
 * missing list adds no class.
 */
const flag = (name: string, on: unknown): string => (on ? ` ${name}` : '');

function markIcon(): HTMLElement {
  return Object.assign(icon('mark', 'mark'), { title: 'Remembered' });
}

function receiptIcon(rc: string): HTMLElement {
  // A receipt for which `rcText` has no words still gets a title, 'Sent'.
  const title = notDelivered(rc) ? 'Not delivered' : rcText(rc) || 'Sent';
  return Object.assign(image(receiptSrc(rc), `rc rc-${rc}`), { title });
}

function drawMeta({ words, remembered, rc, stage, owed }: MetaLine, taps: RowTaps): HTMLElement {
  const line = el('div', 'meta');
  line.appendChild(el('span', 'meta-text', words));
  if (remembered) line.appendChild(markIcon());
  // Without a receipt the line ends here, and `stage` and `owed` are not drawn.
  if (!rc) return line;
  const receipt = receiptIcon(rc);
  waitIcon(receipt, owed);
  // The AI chip stands after the receipt only when there is a stage. On a failed text both of them
  // take the tap that sends it again.
  for (const mark of stage ? [receipt, aiChip(stage)] : [receipt]) {
    line.appendChild(mark);
    if (rc !== 'failed') continue;
    mark.classList.add('retry');
    mark.addEventListener('click', taps.retry);
  }
  return line;
}

function drawTrouble({ reason, retry, title = AI_FAILED }: Trouble, taps: RowTaps): HTMLElement {
  if (retry) return undelivered(reason, taps.retry, title);
  const box = undelivered(reason);
  // The reason has a line of its own in the box, which is removed when there is nothing to say in
  // it.
  if (!reason) box.querySelector('.nd-sub')?.remove();
  return box;
}

function drawBubble({ id, words, quote: quoted, tapbacks }: TextRow, taps: RowTaps): HTMLElement {
  const bubble = el('div', 'bubble');
  if (quoted) bubble.appendChild(quote(quoted.name, quoted.words, () => taps.quote(quoted.id)));
  bubble.appendChild(richText(words));
  if (tapbacks?.length) bubble.appendChild(badges(tapbacks, id));
  bubble.addEventListener('click', () => taps.text(id, bubble));
  return bubble;
}

function drawText(row: TextRow, taps: RowTaps): HTMLElement {
  const side = row.mine ? 'me' : 'them';
  const node = el('div', `msg ${side}${flag('has-rx', row.tapbacks?.length)}`);
  node.setAttribute('data-id', row.id);
  node.appendChild(drawBubble(row, taps));
  if (row.meta) node.appendChild(drawMeta(row.meta, taps));
  if (row.trouble) node.appendChild(drawTrouble(row.trouble, taps));
  return node;
}

function drawThought({ id, open, label, words }: ThoughtRow, taps: RowTaps): HTMLElement {
  const cloud = el('div', `thought${flag('open', open)}`);
  cloud.title = 'A private thought';
  cloud.appendChild(icon('thought'));
  cloud.appendChild(el('div', 'thought-label', label));
  cloud.appendChild(el('div', 'thought-text', words));
  cloud.addEventListener('click', () => taps.thought(id, cloud));
  return cloud;
}

function drawStill(row: Row, taps: RowTaps): HTMLElement {
  if (row.kind === 'text') return drawText(row, taps);
  if (row.kind === 'thought') return drawThought(row, taps);
  if (row.kind === 'divider') return dayDivider(row.words);
  // Only 'note' and 'err' are left here. Both get the class `note`, and an error becomes `note
  // err`.
  return el('div', `note${flag('err', row.kind === 'err')}`, row.words);
}

/** A `fresh` message eases in; `scope` tells this chat's entrances from another's. */
export function drawRow(row: Row, fresh: boolean, scope: string, taps: RowTaps): HTMLElement {
  const node = drawStill(row, taps);
  if (fresh && row.kind !== 'divider') node.classList.add('fresh');
  // Called for older texts as well, with `fresh` false, and after the class is set.
  if (row.kind === 'text') messageMotion(node, scope, row.id, row.mine, fresh);
  return node;
}
