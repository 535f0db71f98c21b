/*
 * Turns the texts of a talk into rows in two steps. planRows works out everything a text shows as
 * plain data, and drawRow builds the elements from that data alone, with the chat kit supplying
 * shared parts such as quotes, badges and receipts. Taps go back to the caller through RowTaps, by
 * id, so the elements hold no text records.
 */
import type { Message, TapbackKind } from '../../../src/core/conversation';
import type { Services } from '../../../src/core/services';
import { make } from '../../page/dom';
import { now } from '../../world/world';
import { PLAYER } from '../memory/store';
import { globals, town } from '../surroundings';
import { isPlayers, type Text } from './chats';

type Kit = Services['HalcyraChatKit'];

/** Everything that one text shows: two equal records draw the same. */
export interface Row {
  id: string;
  words: string;
  mine: boolean;
  divider: string | null;
  quote: { id: string; name: string; words: string } | null;
  tapbacks: { kind: TapbackKind; mine: boolean }[];
  meta: { words: string; rc: Message['rc']; remembered: boolean } | null;
  /** Why it was not sent, on the newest text that failed. */
  trouble: string | null;
}

export interface RowTaps {
  text(id: string, bubble: HTMLElement): void;
  quote(id: string): void;
  retry(): void;
}

export function planRows(kit: Kit, msgs: Text[], zoiName: string): Row[] {
  const dividerBefore = kit.dayDividers(now(town()));
  // Compared by identity below: the newest text of the player keeps its receipt line even after
  // replies have followed it, and it alone can show trouble.
  const newestMine = msgs.filter(isPlayers).at(-1);
  const why = globals.HalcyraNet?.failWhy() ?? '';
  return msgs.map((text) => {
    const { id, t, rc, time, mem = false } = text;
    const day = dividerBefore(text);
    // A quoted text that is no longer in the list simply gives no quote.
    const quoted = text.replyTo ? kit.find(msgs, text.replyTo) : null;
    // A receipt line appears under a remembered text, the player's newest and the very last. In a
    // chat of ten where the player wrote the eighth, that is the eighth and the tenth.
    const hasMeta = mem || text === newestMine || text === msgs.at(-1);
    return {
      id,
      words: t,
      mine: isPlayers(text),
      divider: day && `${day} · ${kit.clockText(time)}`,
      quote: quoted && { id: quoted.id, name: isPlayers(quoted) ? 'You' : zoiName, words: quoted.t },
      tapbacks: Object.entries(text.rx ?? {}).map(([by, kind]) => ({ kind, mine: by === PLAYER })),
      meta: hasMeta
        ? { words: `${kit.rcText(rc)} ${kit.clockText(time)}`.trim(), rc, remembered: mem }
        : null,
      trouble: text === newestMine && rc === 'failed' ? why && `${why} Tap to try again.` : null,
    };
  });
}

function drawBubble(kit: Kit, { id, words, quote, tapbacks }: Row, taps: RowTaps): HTMLElement {
  const bubble = make('div', { className: 'bubble' }, kit.richText(words));
  if (quote) bubble.prepend(kit.quote(quote.name, quote.words, () => taps.quote(quote.id)));
  // Badges go in only when there are some, so a plain bubble has no empty holder.
  if (tapbacks.length > 0) bubble.append(kit.badges(tapbacks, id));
  bubble.onclick = () => taps.text(id, bubble);
  return bubble;
}

function drawMeta(kit: Kit, { words, rc, remembered }: NonNullable<Row['meta']>): HTMLElement {
  const line = make('div', { className: 'meta' }, make('span', { className: 'meta-text' }, words));
  if (remembered) line.append(make('img', { className: 'mark', src: 'icons/mark.svg', title: 'Remembered' }));
  if (rc) line.append(make('img', { className: `rc rc-${rc}`, src: kit.receiptSrc(rc), alt: '' }));
  return line;
}

/** In the markup of a direct message, so that both chats look alike. */
export function drawRow(kit: Kit, row: Row, fresh: boolean, taps: RowTaps): HTMLElement[] {
  const text = make('div', { className: row.mine ? 'msg me' : 'msg them' }, drawBubble(kit, row, taps));
  text.dataset.id = row.id;
  text.classList.toggle('has-rx', row.tapbacks.length > 0);
  if (row.meta) text.append(drawMeta(kit, row.meta));
  // Compared with null and not by truth: a failed text with no known reason has '' here, and must
  // still get its undelivered line and the way to retry.
  if (row.trouble !== null) text.append(kit.undelivered(row.trouble, taps.retry, kit.AI_FAILED));
  kit.messageMotion(text, 'talk', row.id, row.mine, fresh);
  // The divider is a sibling ahead of the text, so one row may give two elements, and the caller
  // has to place both in this order.
  return row.divider ? [kit.dayDivider(row.divider), text] : [text];
}
