import type { AiStage } from '../../chatkit/thread/bubbles/delivery';
import { type Badge, justPopped } from '../../chatkit/thread/bubbles/tapbacks';
import type { OwedReply, Receipt, TapbackKind } from '../../core/records/conversation';

/** The line under a text. Only the player's side has a receipt. */
export interface MetaLine {
  words: string;
  remembered: boolean;
  rc?: Receipt;
  stage?: AiStage | '';
  owed?: OwedReply;
}

/** Why a text did not get through. Only one that failed can be sent again. */
export interface Trouble {
  reason: string;
  retry: boolean;
  /** In place of the words that blame the AI. */
  title?: string;
}

export interface TextRow {
  kind: 'text';
  id: string;
  words: string;
  mine: boolean;
  quote?: { id: string; name: string; words: string };
  tapbacks?: (Badge & { popping: boolean })[];
  meta?: MetaLine;
  trouble?: Trouble;
}

export interface ThoughtRow {
  kind: 'thought';
  id: string;
  words: string;
  label: string;
  open: boolean;
}

export interface LineRow {
  kind: 'note' | 'err' | 'divider';
  id: string;
  words: string;
}

/** Everything that one row of a chat shows: two equal records draw the same. */
export type Row = TextRow | ThoughtRow | LineRow;

/** The tapbacks on a text: everybody else's first, `me`'s last. */
export function tapbacksOn(
  id: string,
  rx: Partial<Record<string, TapbackKind>>,
  me: string,
): TextRow['tapbacks'] {
  return Object.entries(rx)
    .flatMap(([who, kind]) => (kind ? { kind, mine: who === me, popping: justPopped(id, who === me) } : []))
    .sort((a, b) => Number(a.mine) - Number(b.mine));
}
